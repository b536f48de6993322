in vec2 spot;
out vec4 color;
uniform sampler2D source;
uniform sampler2D scene;
uniform sampler2D mask;
uniform int hasScene;
uniform int pass;                        // -1 copies, 0 grows a mask, 1 lays the outline over a picture, 2 and 3 blur, 4 is the outline alone
uniform vec2 texel;
uniform vec4 tint;
uniform float dilate;
uniform float blurSize;

float blurred(vec2 way) {
  float sum = texture(source, spot).r * .294;
  sum += (texture(source, spot + way).r + texture(source, spot - way).r) * .235;
  return sum + (texture(source, spot + way * 2.).r + texture(source, spot - way * 2.).r) * .118;
}

void main() {
  if (pass == 0) {
    float most = 0.;
    for (int i = 0; i < 12; i++) {
      float turn = float(i) * .5236;
      most = max(most, texture(mask, spot + vec2(cos(turn), sin(turn)) * texel * dilate).r);
    }
    color = vec4(max(most, texture(mask, spot).r));
  } else if (pass == 1) {
    float line = clamp(texture(source, spot).r * 1.4, 0., 1.) * (1. - texture(mask, spot).r) * tint.a;
    color = hasScene == 1 ? vec4(mix(texture(scene, spot).rgb, tint.rgb, line), 1) : vec4(tint.rgb * line, 1);
  } else if (pass == 2) color = vec4(blurred(vec2(texel.x * blurSize, 0)));
  else if (pass == 3) color = vec4(blurred(vec2(0, texel.y * blurSize)));
  else if (pass == 4) {
    vec2 near = texel * .75;
    float line = texture(source, spot + near).r + texture(source, spot - near).r + texture(source, spot + near * vec2(1, -1)).r + texture(source, spot + near * vec2(-1, 1)).r;
    float inside = texture(mask, spot + near).r + texture(mask, spot - near).r + texture(mask, spot + near * vec2(1, -1)).r + texture(mask, spot + near * vec2(-1, 1)).r;
    color = vec4(tint.rgb, line * .25 * (1. - inside * .25) * tint.a);
  }
  else color = texture(source, spot);
}

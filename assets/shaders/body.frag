in vec3 place;
in vec3 rest;
in vec3 normal;
in vec4 pigment;
in float openness;
flat in vec4 tint;
flat in float brightness;
uniform sampler2D matCap;
uniform float matCapShare;               // 0: none, below 1: under the light, 1: over everything
out vec4 color;

void main() {
  if (hasCrumbled(place, tint.a)) discard;
  vec3 n = normalize(normal);
  // Brush strokes: colour that is a little uneven reads as painted.
  float strokes = clouds(rest.xz * 4. + rest.yx * 2.5) * .5 + clouds(rest.zy * vec2(9., 5.)) * .5;
  vec3 c = pigment.rgb * tint.rgb * (.95 + .1 * strokes);
  vec3 result = lit(c, place, n, pigment.w, openness);
  if (matCapShare > 0.) {
    vec3 toEye = normalize(eye.xyz - place);
    vec3 side = normalize(cross(vec3(0, 1, 0), toEye));
    vec2 ball = vec2(dot(n, side), dot(n, cross(toEye, side))) * .49 + .5;
    result = mix(result, texture(matCap, ball).rgb * tint.rgb + result * .35, matCapShare);
  }
  color = vec4(air(result * brightness, place), 1);
}

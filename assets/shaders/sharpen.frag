out vec4 color;
uniform sampler2D source;                // a band of the picture
uniform int rowShift;                    // from the picture's rows to the band's
uniform int rows;                        // of the picture
uniform float sharpness;

vec3 at(int x, int y) {
  ivec2 texel = clamp(ivec2(gl_FragCoord) + ivec2(x, y), ivec2(0), ivec2(textureSize(source, 0).x, rows) - 1);
  return texelFetch(source, texel + ivec2(0, rowShift), 0).rgb;
}

void main() {
  vec3 around = (at(-1, 0) + at(1, 0) + at(0, -1) + at(0, 1)) * .25;
  color = vec4(mix(around, at(0, 0), sharpness), 1);
}

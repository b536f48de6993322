in vec2 spot;
out vec4 color;
uniform sampler2D source;
uniform vec2 stride;
void main() {
  // Two texels at a time, sampled between them: linear filtering mixes them for free.
  float sum = texture(source, spot).r * .2270270;
  sum += (texture(source, spot + stride * 1.3846154).r + texture(source, spot - stride * 1.3846154).r) * .3162162;
  sum += (texture(source, spot + stride * 3.2307692).r + texture(source, spot - stride * 3.2307692).r) * .0702703;
  color = vec4(sum);
}

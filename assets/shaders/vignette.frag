in vec2 spot;
out vec4 color;
// Darkens the picture towards its corners into a cool shade, so that the eye rests in the middle.
void main() {
  vec2 aside = spot - .5;
  color = vec4(mix(vec3(1), vec3(.56, .64, .84), smoothstep(.15, .5, dot(aside, aside))), 1);
}

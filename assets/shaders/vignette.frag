in vec2 spot;
out vec4 color;
// The eye rests where the light is: towards its corners the picture sinks into a cool shade.
void main() {
  vec2 aside = spot - .5;
  color = vec4(mix(vec3(1), vec3(.56, .64, .84), smoothstep(.15, .5, dot(aside, aside))), 1);
}

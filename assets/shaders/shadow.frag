in vec3 place;
flat in vec4 tint;
out vec4 color;
void main() {
  if (hasCrumbled(place, tint.a)) discard;
  color = vec4(exp(-shadowSteepness * clamp(place.y, 0., 8.)));
}

in vec3 place;
in vec4 pigment;
flat in vec4 tint;
out vec4 color;

void main() {
  // All blades take the light of the ground below, or each would glitter on its own.
  float reach = sunReach(place) * cloudless(place.xz);
  float tone = clouds(place.xz * .35);
  vec3 c = pigment.rgb * tint.rgb * mix(vec3(.86, .93, .92), vec3(1.08, 1.05, .9), tone);
  color = vec4(air(c * mix(shade * 1.08, sunlight, reach), place), 1);
}

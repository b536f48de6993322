in vec3 place;
in vec4 pigment;
flat in vec4 tint;
out vec4 color;
void main() {
  if (hasCrumbled(place, tint.a)) discard;
  vec3 line = pigment.rgb * tint.rgb * .2;
  float far = clamp((length(eye.xyz - place) - 32.) / 50., 0., .55);
  color = vec4(mix(line + vec3(.02, .01, .05), haze.rgb, haze.w * far), 1);
}

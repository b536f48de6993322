layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 details;
layout(location = 3) in vec4 tint;
out vec3 place;
out vec2 spot;
out vec4 hue;
flat out vec4 look;
void main() {
  place = position;
  spot = uv;
  hue = tint;
  look = details;
  gl_Position = project(position);
  // Marks on the ground are drawn a little nearer to the camera, so that the grass does not hide them. A shadow is
  // moved less, so that it stays below the plant that throws it.
  if (details.x >= float(MARK_PICTURE)) gl_Position.z -= (details.x == float(MARK_SHADOW) ? .00002 : .0006) * gl_Position.w;
}

layout(location = 0) in vec3 position;
uniform float level;
out vec3 place;
void main() {
  place = vec3(position.x, level, position.z);
  gl_Position = project(place);
}

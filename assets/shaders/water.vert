uniform vec2 groundSize;
uniform float level;
out vec3 place;
void main() {
  vec2 corner = vec2(gl_VertexID == 1 || gl_VertexID >= 4 ? 1 : 0, gl_VertexID == 2 || gl_VertexID == 3 || gl_VertexID == 5 ? 1 : 0) - .5;
  place = vec3(corner.x * (groundSize.x + 300.), level, corner.y * (groundSize.y + 300.));
  gl_Position = project(place);
}

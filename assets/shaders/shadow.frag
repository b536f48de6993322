in vec3 place;
out vec4 color;
void main() { color = vec4(exp(-shadowSteepness * clamp(place.y, 0., 8.))); }

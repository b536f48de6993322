in vec3 place;
in vec3 rest;
in vec3 normal;
in vec4 pigment;
flat in vec4 tint;
flat in float brightness;
out vec4 color;

// xy: from the middle of the nearest cell of a honeycomb, zw: which cell that is.
vec4 comb(vec2 p) {
  const vec2 cell = vec2(1, 1.732);
  vec2 a = mod(p, cell) - cell * .5, b = mod(p + cell * .5, cell) - cell * .5;
  vec2 nearest = dot(a, a) < dot(b, b) ? a : b;
  return vec4(nearest, floor((p - nearest) * 2. + .5));
}

void main() {
  float rim = pow(max(1. - abs(dot(normalize(normal), normalize(eye.xyz - place))), 0.), 2.2);
  // Projects the ball from its lowest point onto a plane, which keeps the shape of the cells that are drawn on it.
  vec4 cell = comb(rest.xz / (length(rest) + rest.y + .001) * 7.);
  float seam = smoothstep(.43, .49, max(abs(cell.x), dot(abs(cell.xy), vec2(.5, .866))));
  float sweep = smoothstep(.7, 1., sin(place.y * 1.1 - eye.w * 1.6));
  float twinkle = smoothstep(.9, 1., sin(eye.w * .9 + random(cell.zw) * 40.));
  float foot = falloff(.45, .0, place.y);
  float light = .07 + rim * .6 + seam * (.10 + rim * .3 + sweep * .3) + twinkle * .1 + foot * .5;
  // The far side is fainter, or every line would be seen twice.
  light = min(light, 1.) * tint.a * (gl_FrontFacing ? 1. : .35 + foot * .5);
  vec3 c = pigment.rgb * tint.rgb * brightness + vec3(.5) * rim * rim;
  color = vec4(air(c, place) * light, light * .7);
}

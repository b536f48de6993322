// BAKE paints the whole map's colours, without light, into a picture; BAKED looks them up there.
#ifdef BAKE
in vec2 spot;
#else
in vec3 place;
in vec3 normal;
#endif
uniform sampler2D bakedGround;
uniform sampler2D groundMap;             // metres to the edge of path, water, paving, forest
uniform vec2 groundSize;
out vec4 color;

vec4 edges(vec2 p) { return texture(groundMap, p / groundSize + .5); }

#ifdef BAKE
const float fineness = .5;               // finer strokes would fall between the picture's pixels, and leave specks
#else
const float fineness = 1.;
#endif

// Short strokes of a dry brush that lean every way, in loose groups.
float dabs(vec2 p, float scale) {
  scale *= fineness;
  vec2 cell = floor(p * scale);
  float chance = random(cell + 3.7);
  vec2 spot = fract(p * scale) - .5 - (vec2(random(cell), random(cell + 9.1)) - .5) * .6;
  float lean = (chance - .5) * 1.6;
  spot = mat2(cos(lean), -sin(lean), sin(lean), cos(lean)) * spot;
  float width = .045 * falloff(.24, -.1, spot.y) * smoothstep(-.24, -.12, spot.y);
  float group = smoothstep(.42, .62, clouds(p * .55 + 60.)) * fineness;
  return (1. - smoothstep(width * .2, width + .001, abs(spot.x))) * step(.004, width) * step(.3, chance) * group;
}

// Round stones that lie loosely; x: inside, y: how far up towards the light.
vec2 pebble(vec2 p, float scale, float share) {
  vec2 cell = floor(p * scale);
  float size = random(cell + 5.5);
  if (size > share) return vec2(0);
  vec2 spot = fract(p * scale) - .5 - (vec2(random(cell), random(cell + 7.3)) - .5) * .45;
  float turn = random(cell + 1.3) * 6.28;
  spot = mat2(cos(turn), -sin(turn), sin(turn), cos(turn)) * spot * vec2(1, 1.45);
  float radius = .13 + .15 * size / share + (clouds(p * scale * 3.) - .5) * .06;
  return vec2(falloff(radius, radius - .04, length(spot)), clamp(.5 - spot.y / radius * .6, 0., 1.));
}

float toLine(vec2 p, vec2 to) { return length(p - to * clamp(dot(p, to) / dot(to, to), 0., 1.)); }

// Footprints along the lane, of a left and a right foot with three toes; x: pressed in, y: pushed up at the rim.
vec2 tracks(vec2 p) {
  vec2 cell = floor(p / 2.7);
  float chance = random(cell + 2.9);
  if (chance > .36) return vec2(0);
  vec2 middle = (cell + .5) * 2.7 + (vec2(random(cell + 6.1), random(cell + 8.7)) - .5) * .3;
  float here = edges(middle).x;
  vec2 across = vec2(edges(middle + vec2(.5, 0)).x, edges(middle + vec2(0, .5)).x) - here;
  // In the very middle of a lane, the map does not tell which way it runs.
  float slope = length(across);
  if (slope < .42) return vec2(0);
  vec2 ahead = vec2(-across.y, across.x) / slope * (chance < .18 ? 1. : -1.);
  vec2 foot = p - middle;
  foot = vec2(dot(foot, vec2(ahead.y, -ahead.x)), dot(foot, ahead));
  float pace = clamp(floor(foot.y / .78 + .5), -1., 1.);
  foot -= vec2(abs(pace) * .44 - .22, pace * .78);
  foot = vec2(abs(foot.x), foot.y + .12);
  float print = min(length(foot) - .1, min(toLine(foot, vec2(0, .36)), toLine(foot, vec2(.17, .24))) - .075 + foot.y * .08);
  return vec2(falloff(.02, -.02, print), falloff(.07, .02, print));
}

// Old paving. A slab lies there as a whole or is gone, as a border that runs through stones would look printed.
vec4 slabs(vec2 p) {
  vec2 bent = p + (vec2(clouds(p * .8), clouds(p * .8 + 31.)) - .5) * .35;
  vec2 cell = bent / vec2(1.15, .8);
  cell.x += .5 * mod(floor(cell.y), 2.);
  vec2 aside = (fract(cell) - .5) * vec2(1.15, .8);
  float inside = min(.575 - abs(aside.x), .4 - abs(aside.y));
  float tone = random(floor(cell)) * .16 + clouds(p * 3.) * .14;
  vec3 stone = vec3(.66, .64, .62) + tone * vec3(1., .95, .85) - .1;
  float lies = step(edges(p - aside).z, random(floor(cell) + 3.3) * .9 - .5);
  return vec4(mix(vec3(.39, .40, .32), stone, smoothstep(.015, .075, inside)), lies * smoothstep(.0, .02, inside));
}

// The bare earth of lanes and camps.
vec3 trodden(vec2 p, vec4 edge, float broad, float toPath, float island) {
  // Traffic along the lane has drawn its earth out into streaks.
  float streak = clouds(vec2(edge.x * 1.9 + broad * 2., dot(p, vec2(.27, .21)) + 2.));
  vec3 earth = mix(vec3(.775, .635, .43), vec3(.865, .745, .54), smoothstep(.38, .62, mix(streak, clouds(p * .9 + 2.), .45)));
  // Wheels and claws have worn two ruts, which come and go.
  float rut = abs(edge.x + 1.65 + (broad - .5) * .7);
  earth = mix(earth, vec3(.70, .57, .395), falloff(.3, .05, rut) * smoothstep(.36, .5, clouds(p * .3 + 13.)) * .7);
  if (hasDetail()) {
    vec2 stone = pebble(p, 1.5, .26);
    vec2 grit = pebble(p + 3.1, 4.1, .2);
    float below = pebble(p + vec2(.05, .07), 1.5, .26).x;
    vec2 track = tracks(p);
    earth *= 1. + .07 * track.y - .27 * track.x;
    earth = mix(earth, earth * vec3(.62, .58, .62), below * .8);
    earth = mix(earth, mix(vec3(.56, .51, .50), vec3(.80, .75, .69), smoothstep(.35, .6, stone.y)), stone.x);
    earth = mix(earth, vec3(.66, .57, .46) + grit.y * .12, grit.x * .8);
  }
  // Feet keep the middle bright and push the loose earth aside.
  earth *= mix(vec3(.90, .87, .85), vec3(1.07, 1.06, 1.03), falloff(-.2, -1.7, toPath));
  earth *= 1. - .22 * smoothstep(.60, .655, island) * falloff(-.2, -.6, toPath);
  // The turf stands a hand higher than the trodden earth: it throws a small shadow and has a bright lip.
  vec2 towards = normalize(sun.xz) * .14;
  float slope = edges(p + towards).x - edge.x;
  return earth * (1. - smoothstep(-.34, .0, toPath) * vec3(.34, .36, .26) * smoothstep(-.02, .1, slope + .06));
}

vec3 painted(vec2 p) {
  vec4 edge = edges(p);
  float broad = clouds(p * .33), fine = clouds(p * 1.7 + 5.);
  float ragged = (broad - .5) * .8 + (fine - .5) * .55;

  // Noise that is stretched away from the viewer: where two greens meet, the border looks like blades of grass.
  float blades = (clouds(p * vec2(4.6, 1.1) + 40.) - .5) * .2;
  vec3 c = mix(vec3(.325, .56, .26), vec3(.435, .66, .28), smoothstep(.45, .49, broad + blades));
  c = mix(c, vec3(.54, .73, .32), smoothstep(.60, .64, clouds(p * .21 + 20.) + blades));
  c = mix(c, vec3(.285, .51, .255), smoothstep(.61, .65, clouds(p * .17 + 9.) + blades));
  if (hasDetail()) c *= 1. - .2 * dabs(p, 2.3) + .22 * dabs(p + 4.3, 1.9);

  float forest = edge.w > 2.5 ? 0. : falloff(.3, -.5, edge.w + ragged * 1.2 + blades * 5.);
  if (forest > 0.) {
    vec3 moss = mix(vec3(.24, .36, .20), vec3(.33, .43, .22), smoothstep(.45, .55, fine));
    if (hasDetail()) moss *= 1. - .2 * dabs(p, 2.9);
    c = mix(c, moss, forest);
  }

  // The lane's edge wanders, because a lane of even width would look like a road.
  float toPath = edge.x + ragged * .75 + (clouds(p * .19 + 3.) - .5) * 1.9;
  // Grass comes back in the middle of broad places.
  float island = clouds(p * .42 + 70.) + (fine - .5) * .12;
  float path = falloff(.07, -.07, max(toPath + blades * 1.5, island * 6. - 3.95));
  c = mix(c, c * vec3(1.16, 1.12, .95), falloff(.30, .08, toPath) * (1. - path));
  if (path > 0.) c = mix(c, trodden(p, edge, broad, toPath, island), path);

  if (edge.z < 1.5) {
    vec4 paving = slabs(p);
    c = mix(c, paving.rgb, paving.a);
  }

  float shore = edge.y + ragged * .45;
  // A way that leads down into the water has no bank, but the same bed of sand and stones.
  float sand = falloff(.58, .48, shore + blades * 1.5) * max(smoothstep(-.2, .5, edge.x), falloff(-.1, -.45, edge.y));
  vec3 beach = mix(vec3(.90, .80, .56), vec3(.80, .69, .46), smoothstep(.5, .6, fine));
  if (hasDetail() && sand > 0.) {
    vec2 stone = pebble(p + 8., .95, .45);
    beach = mix(beach, mix(vec3(.50, .48, .54), vec3(.66, .64, .66), smoothstep(.35, .6, stone.y)), stone.x);
  }
  return mix(c, beach * mix(vec3(1), vec3(.72, .68, .66), falloff(.2, .05, shore) * smoothstep(-.75, -.4, shore)), sand);
}

void main() {
#ifdef BAKE
  color = vec4(painted((spot - .5) * groundSize), 1);
#else
#ifdef BAKED
  vec3 c = textureLod(bakedGround, place.xz / groundSize + .5, 0.).rgb;
#else
  vec3 c = painted(place.xz);
#endif
  float light = smoothstep(.1, .5, dot(normalize(normal), sun)) * sunReach(place) * cloudless(place.xz);
  color = vec4(air(c * mix(shade * 1.06, sunlight * .98, light), place), 1);
#endif
}

// PARTICLE_..., MARK_... and RIBBON are defined from the enums by QuadKinds.
in vec3 place;
in vec2 spot;
in vec4 hue;                             // premultiplied; opacity 0 adds light
flat in vec4 look;                       // kind; for particles age, chance, 1 when glowing; for marks sizes and filling
uniform sampler2D picture;
uniform vec2 pictureOffset;
out vec4 color;

float within(float distance) { float w = fwidth(distance) + .0001; return clamp(.5 - distance / w, 0., 1.); }

// A ball of smoke: lumpy, lit from above, eaten up from inside as it ages.
vec4 puff(vec2 p, float age, float chance) {
  float lumps = clouds(p * 1.9 + chance * 40.);
  float r = length(p);
  // The last term keeps the lumps inside the quad, whose edges would cut them straight.
  float ball = .92 - r + (lumps - .5) * .55 - .6 * smoothstep(.65, 1., r);
  float gone = smoothstep(.35, 1., age) * 1.05;
  float body = smoothstep(gone, gone + .14, ball * .8 + lumps * .25);
  float light = dot(p, vec2(-.35, .8)) + (lumps - .5) * .9;
  vec3 tone = mix(vec3(.62, .60, .78), vec3(1.), smoothstep(-.28, -.16, light));
  tone = mix(tone, vec3(1.13, 1.1, 1.04), smoothstep(.34, .44, light));
  return vec4(tone, body);
}

vec4 particle(int kind, vec2 p, float age, float chance) {
  float r = length(p);
  if (kind == PARTICLE_GLOW) { float glow = max(1. - r, 0.); return vec4(vec3(1) + vec3(.9, .8, .6) * smoothstep(.45, .9, glow), glow * glow * 1.3); }
  if (kind == PARTICLE_DISC) return vec4(mix(vec3(.72, .70, .86), vec3(1.1), smoothstep(-.5, -.2, p.y - p.x * .4)), within(r - .92));
  if (kind == PARTICLE_PUFF) return puff(p, age, chance);
  if (kind == PARTICLE_SPARK) { float w = (1. - abs(p.y)) * .8; return vec4(vec3(1) + falloff(.55, .0, abs(p.x) / max(w, .01)), falloff(w + .0001, w * .55, abs(p.x)) * step(abs(p.y), 1.)); }
  if (kind == PARTICLE_RING) {
    // A wave: a sharp front that trails off inwards.
    float wake = smoothstep(.62 + .3 * age, .97, r);
    return vec4(vec3(1), within(r - .97) * wake * wake * (1. - age * age));
  }
  if (kind == PARTICLE_STAR) { float star = pow(abs(p.x), .55) + pow(abs(p.y), .55); return vec4(vec3(1) + falloff(.75, .3, star), falloff(1., .88, star)); }
  if (kind == PARTICLE_SHARD) { float edge = max(abs(p.x) * 1.5 + p.y * .55, -p.y * 1.2) - .72; return vec4(mix(vec3(.7, .68, .84), vec3(1.15), step(0., p.x + p.y * .3)), within(edge)); }
  if (kind == PARTICLE_FLAME) {
    // A tongue of fire: round below, torn above; white inside, darker towards the edge and with age.
    float lick = clouds(p * vec2(2.1, 1.3) + vec2(chance * 30., -age * 3.5));
    float body = .86 - length(vec2(p.x * (1.15 + .45 * smoothstep(-.3, 1., p.y)), p.y * .85 + .08)) + (lick - .5) * .85 * smoothstep(-.8, .5, p.y) - age * .35;
    vec3 heat = mix(vec3(1., .62, .5), vec3(1.), smoothstep(.05, .2, body));
    heat = mix(heat, vec3(1.2, 1.75, 3.2), smoothstep(.3 + age * .25, .5 + age * .25, body));
    return vec4(heat, smoothstep(.0, .12, body) * falloff(1., .7, age));
  }
  if (kind == PARTICLE_LEAF) { float leaf = abs(p.x) - .42 * (1. - p.y * p.y); return vec4(mix(vec3(.78), vec3(1.12), step(0., p.x)), within(leaf)); }
  if (kind == PARTICLE_BOLT) {
    // Lightning takes another way several times in its life.
    float along = p.y * 3. + floor(age * 4.) * 7. + chance * 50.;
    float way = mix(random(vec2(floor(along), 1)), random(vec2(floor(along) + 1., 1)), fract(along)) - .5;
    float taper = 1. - p.y * p.y, off = abs(p.x - way * .7 * taper);
    return vec4(vec3(1) + 2. * falloff(.04, .0, off), (falloff(.07, .03, off) + .4 * falloff(.25, .0, off)) * smoothstep(.0, .3, taper) * .72);
  }
  if (kind == PARTICLE_PLUS) {
    vec2 q = abs(p);
    float plus = min(max(q.x - .9, q.y - .32), max(q.x - .32, q.y - .9));
    return vec4(mix(vec3(.3, .5, .4), vec3(1.1), within(plus + .13)), within(plus));
  }
  if (kind == PARTICLE_BUBBLE) return vec4(vec3(1) + falloff(.3, .15, length(p - vec2(-.3, .35))), within(r - .92) * (.45 + .55 * smoothstep(.5, .85, r)));
  if (kind == PARTICLE_SPLAT) {
    // Something spilt: a dark shore, pools of two tones and glints within.
    float shore = r - .84 + (clouds(p * 2.6 + chance * 30.) - .5) * .4;
    float swirl = clouds(p * 3.4 + chance * 9. + eye.w * .25);
    vec3 tone = vec3(mix(.82, 1.05, smoothstep(.46, .52, swirl))) + smoothstep(.68, .72, swirl) * .35;
    return vec4(mix(vec3(.36, .42, .40), tone, within(shore + .05)), within(shore) * falloff(1., .96, r));
  }
  return vec4(1);
}

// A bright seam inside a dark one, which stands out on grass, sand and water alike.
vec4 rimmed(float edge, float inside, float white) {
  float seam = within(-edge - .17);
  vec3 bright = mix(vec3(1. + seam * .2), hue.a / max(hue.rgb, .01), white * within(-edge - .095));
  return vec4(mix(vec3(.3), bright, within(edge + .045)), within(edge) * max(inside, seam));
}

// Marks of danger: a tinted area, brighter in the part that is filled so far, with a bright seam and light running outwards.
vec4 mark(int kind, vec2 p, vec2 size, float angle, float fill) {
  float r = length(p);
  float edge, grown;
  if (kind == MARK_DISC) { edge = r - size.x; grown = r - size.x * fill; }
  else if (kind == MARK_RING) return rimmed(r - size.x, .26 * smoothstep(-.7, .0, r - size.x), 0.);
  else if (kind == MARK_LIGHT) { float near = max(1. - r / size.x, 0.); return vec4(vec3(1), near * near * (3. - 2. * near) * .6); }
  else if (kind == MARK_SECTOR) {
    float side = (abs(atan(p.x, p.y)) - angle) * r;
    edge = max(r - size.x, side);
    grown = max(r - size.x * fill, side);
  } else if (kind == MARK_SHADOW) return vec4(vec3(1), falloff(1., .25, r / size.x) * .55);
  else {
    float far = p.y + size.y;
    float wide = kind == MARK_ARROW ? min(size.x * .62, (size.y * 2. - far) * .8) : size.x;
    if (kind == MARK_ARROW && far > size.y * 2. - size.x * 1.3) wide = (size.y * 2. - far) * .77;
    edge = max(abs(p.x) - wide, max(-far, far - size.y * 2.));
    grown = max(edge, far - size.y * 2. * fill);
  }
  float run = fract((kind == MARK_LANE || kind == MARK_ARROW ? p.y : r) * .55 - eye.w * .7);
  float area = .24 + .24 * smoothstep(-1.1, .0, edge) + .08 * smoothstep(.8, 1., run);
  float front = within(abs(grown + .04) - .035) * .85;
  // Eyes that can't tell red from green hardly see a red mark on grass, so a white line goes with it.
  float red = clamp(1.5 - 2.5 * hue.g / max(hue.a, .01), 0., 1.);
  return rimmed(edge, mix(area, max(area + within(grown) * .28, front), step(.001, fill)), red);
}

void main() {
#ifdef KIND
  const int kind = KIND;
#else
  int kind = int(look.x + .5);
#endif
  vec4 c;
  if (kind == PARTICLE_PICTURE) c = texture(picture, spot * vec2(.5, -.5) + .5 + pictureOffset);
  else if (kind == RIBBON) {
    float along = spot.x - pictureOffset.x;
    c = vec4(vec3(1) + .6 * falloff(.5, .0, abs(spot.y)), falloff(1., .72, abs(spot.y)) * (look.y == 0. ? 1. : .3 + .7 * smoothstep(.35, .55, abs(fract(along * .35) - .5) * 2.)));
  }
  else if (kind >= MARK_PICTURE) c = mark(kind, spot * vec2(look.y, kind == MARK_SECTOR ? look.y : look.z), vec2(look.y, look.z), look.z, look.w);
  else c = particle(kind, spot, look.y, look.z);
  if (c.a < .004) discard;
  vec3 tone = hue.rgb * c.rgb;
  // Smoke, shards and leaves are lit by the sun; everything else keeps its own colours.
  if (kind == PARTICLE_PUFF || kind == PARTICLE_SHARD || kind == PARTICLE_LEAF) tone *= mix(shade * 1.1, sunlight, sunReach(place + vec3(0, .3, 0)));
  // Half of a light is added to what it falls on, and half covers it.
  color = vec4(tone, hue.a * (kind == MARK_LIGHT ? .5 : 1.)) * c.a;
}

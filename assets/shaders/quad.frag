in vec3 place;
in vec2 spot;
in vec4 hue;                             // premultiplied; opacity 0 adds light
flat in vec4 look;                       // kind; for particles age, chance, 1 when glowing; for marks sizes and filling
uniform sampler2D picture;
uniform vec2 pictureOffset;
out vec4 color;

const float softEdge = .06;

float within(float distance) { float w = fwidth(distance) + .0001; return clamp(.5 - distance / w, 0., 1.); }

// A ball of smoke: lumpy, lit from above, eaten up from inside as it ages.
vec4 puff(vec2 p, float age, float chance) {
  float lumps = clouds(p * 1.9 + chance * 40.);
  float ball = .92 - length(p) + (lumps - .5) * .55;
  float gone = smoothstep(.35, 1., age) * 1.05;
  float body = smoothstep(gone, gone + .14, ball * .8 + lumps * .25);
  float light = dot(p, vec2(-.35, .8)) + (lumps - .5) * .9;
  vec3 tone = mix(vec3(.62, .60, .78), vec3(1.), smoothstep(-.28, -.16, light));
  tone = mix(tone, vec3(1.13, 1.1, 1.04), smoothstep(.34, .44, light));
  return vec4(tone, body);
}

vec4 particle(int kind, vec2 p, float age, float chance) {
  float r = length(p);
  float turn = atan(p.y, p.x);
  if (kind == 1) { float glow = max(1. - r, 0.); return vec4(vec3(1) + vec3(.9, .8, .6) * smoothstep(.45, .9, glow), glow * glow * 1.3); }
  if (kind == 2) return vec4(mix(vec3(.72, .70, .86), vec3(1.1), smoothstep(-.5, -.2, p.y - p.x * .4)), within(r - .92));
  if (kind == 3) return puff(p, age, chance);
  if (kind == 4) { float w = (1. - abs(p.y)) * .8; return vec4(vec3(1) + smoothstep(.55, .0, abs(p.x) / max(w, .01)), smoothstep(w, w * .55, abs(p.x)) * step(abs(p.y), 1.)); }
  if (kind == 5) { float wide = .30 * (1. - age) + .02; return vec4(vec3(1), within(abs(r - .95 + wide) - wide)); }
  if (kind == 6) { float star = pow(abs(p.x), .55) + pow(abs(p.y), .55); return vec4(vec3(1) + smoothstep(.75, .3, star), smoothstep(1., .88, star)); }
  if (kind == 7) { float edge = max(abs(p.x) * 1.5 + p.y * .55, -p.y * 1.2) - .72; return vec4(mix(vec3(.7, .68, .84), vec3(1.15), step(0., p.x + p.y * .3)), within(edge)); }
  if (kind == 8) {
    // A tongue of fire: round below, torn above; white inside, darker towards the edge and with age.
    float lick = clouds(p * vec2(2.1, 1.3) + vec2(chance * 30., -age * 3.5));
    float body = .86 - length(vec2(p.x * (1.15 + .45 * smoothstep(-.3, 1., p.y)), p.y * .85 + .08)) + (lick - .5) * .85 * smoothstep(-.8, .5, p.y) - age * .35;
    vec3 heat = mix(vec3(1., .62, .5), vec3(1.), smoothstep(.05, .2, body));
    heat = mix(heat, vec3(1.2, 1.75, 3.2), smoothstep(.3 + age * .25, .5 + age * .25, body));
    return vec4(heat, smoothstep(.0, .12, body) * smoothstep(1., .7, age));
  }
  if (kind == 9) { float leaf = abs(p.x) - .42 * (1. - p.y * p.y); return vec4(mix(vec3(.78), vec3(1.12), step(0., p.x)), within(leaf)); }
  return vec4(1);
}

// Dangers: a tinted area, brighter up to where it has built up, with a bright seam and light running outwards.
vec4 mark(int kind, vec2 p, vec2 size, float angle, float fill) {
  float r = length(p);
  float edge, grown;
  if (kind == 1) { edge = r - size.x; grown = r - size.x * fill; }
  else if (kind == 2) return vec4(vec3(1), within(abs(r - size.x + .06) - .05) + .16 * smoothstep(size.x * .55, size.x, r) * within(r - size.x + .06));
  else if (kind == 3) {
    float side = (abs(atan(p.x, p.y)) - angle) * r;
    edge = max(r - size.x, side);
    grown = max(r - size.x * fill, side);
  } else if (kind == 6) return vec4(vec3(1), smoothstep(1., .25, r / size.x) * .55);
  else {
    float far = p.y + size.y;
    float wide = kind == 5 ? min(size.x * .62, (size.y * 2. - far) * .8) : size.x;
    if (kind == 5 && far > size.y * 2. - size.x * 1.3) wide = (size.y * 2. - far) * .77;
    edge = max(abs(p.x) - wide, max(-far, far - size.y * 2.));
    grown = max(edge, far - size.y * 2. * fill);
  }
  float run = fract((kind >= 4 ? p.y : r) * .55 - eye.w * .7);
  float area = within(edge) * (.20 + .16 * smoothstep(-.9, .0, edge) + .06 * smoothstep(.8, 1., run));
  area += within(grown) * .24 * step(.001, fill);
  float seam = within(abs(edge + .06) - .05);
  float front = within(abs(grown + .03) - .025) * step(.001, fill) * .8;
  return vec4(vec3(1) + seam * .25, max(area, max(seam, front)));
}

void main() {
  int kind = int(look.x + .5);
  vec4 c;
  if (kind == 0) c = texture(picture, spot * vec2(.5, -.5) + .5 + pictureOffset);
  else if (kind == 10) {
    float along = spot.x - pictureOffset.x;
    c = vec4(vec3(1) + .6 * smoothstep(.5, .0, abs(spot.y)), smoothstep(1., .72, abs(spot.y)) * (look.y == 0. ? 1. : .3 + .7 * smoothstep(.35, .55, abs(fract(along * .35) - .5) * 2.)));
  }
  else if (kind >= 20) c = mark(kind - 20, spot * vec2(look.y, kind == 23 ? look.y : look.z), vec2(look.y, look.z), look.z, look.w);
  else c = particle(kind, spot, look.y, look.z);
  if (c.a < .004) discard;
  vec3 tone = hue.rgb * c.rgb;
  // What covers takes part in light and air; what glows keeps its own.
  if (kind == 3 || kind == 7 || kind == 9) tone *= mix(shade * 1.1, sunlight, sunReach(place + vec3(0, .3, 0)));
  color = vec4(tone, hue.a) * c.a;
}

in vec3 place;
uniform sampler2D groundMap;
uniform vec2 groundSize;
uniform vec2 flow;
uniform vec2 shift;
uniform vec4 feet[24];
uniform int walkers;
out vec4 color;

void main() {
  vec2 p = place.xz;
  vec4 edge = texture(groundMap, p / groundSize + .5);
  float t = eye.w;
  // The water's edge lies half a metre inside the top of the bank.
  float shore = -edge.y - .42 + (clouds(p * 1.7 + 5.) - .5) * .1;
  float ford = falloff(1.2, .0, edge.x);
  float depth = smoothstep(.15, 2.2, shore) * (1. - ford);
  vec3 c = mix(vec3(.15, .70, .80), vec3(.07, .42, .68), depth);

  // Two nets of ripples drift through each other; where they meet, light gathers.
  vec2 q = p * vec2(.75, 1.25) - flow * t * .55 - shift;
  float a = clouds(q + sin(t * .5 + p.yx * .7) * .12);
  float b = clouds(q * 1.1 + 17. + vec2(t * .09, -t * .07));
  float net = falloff(.035, .0, abs(a - b)) * smoothstep(.30, .55, a);
  c += net * vec3(.32, .36, .34) * (1. - .45 * depth);
  c = mix(c, c * vec3(.80, .88, .95), smoothstep(.50, .58, clouds(q * .6 + 40.)));

  float reach = sunReach(vec3(p.x, .0, p.y)) * cloudless(p);
  c *= mix(shade * 1.25, sunlight, reach);
  vec3 toEye = normalize(eye.xyz - place);
  c = mix(c, vec3(.72, .88, .95), pow(max(1. - toEye.y, 0.), 4.) * .6);
  vec2 spark = p * 9. - flow * t;
  float twinkle = step(.985, random(floor(spark))) * smoothstep(.5, .8, sin(t * 3. + random(floor(spark) + 2.) * 40.));
  float glint = twinkle * falloff(.5, .25, length(fract(spark) - .5));
  c += glint * reach * .7;

  // The foam along the shore is uneven, because an even rim would look like a kerb.
  float lap = shore - .05 * sin(t * 1.2 + p.x * .8) - .45 * clouds(p * .8 - flow * t * .25) + .13;
  float foam = falloff(.11, .06, lap);
  float ring = fract(shore * 1.1 - t * .16);
  foam = max(foam, smoothstep(.86, .93, ring) * falloff(1.3, .3, shore) * step(.42, clouds(p * 1.9 + t * .1)) * .8);
  for (int i = 0; i < walkers; i++) {
    float away = length(p - feet[i].xy) / feet[i].z;
    foam = max(foam, falloff(.12, .04, abs(away - .55 - .25 * fract(t * .9 + float(i) * .37))) * (1. - fract(t * .9 + float(i) * .37)) * .9);
  }
  c = mix(c, vec3(.96, 1., 1.) * mix(vec3(.72, .78, .95), vec3(1), reach), foam);
  float solid = max(mix(.56, .93, depth), foam) * smoothstep(-.08, .04, shore);
  color = vec4(air(c, place), solid);
}

layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normalAndSway;
layout(location = 2) in vec4 paint;      // colour, other colour, part of the other, openness
layout(location = 3) in vec4 bones;
layout(location = 4) in vec4 weights;
uniform sampler2D instances;
uniform int first;
uniform float grow;                      // ink: how thick the line is at a distance of 1
#ifdef GRASS
uniform vec4 feet[24];                   // x, z, radius
uniform int walkers;
#endif
out vec3 place;
out vec3 rest;
out vec3 normal;
out vec4 pigment;                        // w: finish
out float openness;
flat out vec4 tint;
flat out float brightness;
#ifdef CLOSE_UP
out mat4 shares;                         // of each of the sixteen swatches
flat out int swatches;
#endif

vec4 datum(int i) { return texelFetch(instances, ivec2(i & 1023, i >> 10), 0); }

void main() {
  int at = first + gl_InstanceID * 5;
  vec4 spot = vec4(position, 1);
  vec3 side = normalAndSway.xyz;
  vec4 info = datum(at + 4);
  int skeleton = int(info.z);
  if (SKINNED && skeleton >= 0) {
    vec4 x = vec4(0), y = vec4(0), z = vec4(0);
    for (int i = 0; i < 4; i++) {
      int bone = skeleton + int(bones[i]) * 3;
      x += datum(bone) * weights[i];
      y += datum(bone + 1) * weights[i];
      z += datum(bone + 2) * weights[i];
    }
    spot = vec4(dot(x, spot), dot(y, spot), dot(z, spot), 1);
    side = vec3(dot(x.xyz, side), dot(y.xyz, side), dot(z.xyz, side));
  }
  vec4 x = datum(at), y = datum(at + 1), z = datum(at + 2);
  place = vec3(dot(x, spot), dot(y, spot), dot(z, spot));
  normal = normalize(vec3(dot(x.xyz, side), dot(y.xyz, side), dot(z.xyz, side)));
  float sway = normalAndSway.w;
  if (sway > 0.) {
    float gust = clouds(place.xz * .12 - wind * eye.w * .3);
    float t = eye.w * 2.1 + place.x * .6 + place.z * .5;
    place.xz += wind * sway * (sin(t) * .16 + sin(t * 2.7 + place.z) * .06 + gust * .5);
#ifdef GRASS
    for (int i = 0; i < walkers; i++) {
      vec2 away = place.xz - feet[i].xy;
      float push = 1. - smoothstep(feet[i].z * .35, feet[i].z * 1.25, length(away));
      place.xz += normalize(away + .001) * push * sway * .9;
      place.y -= push * sway * .55;
    }
#endif
  }
  int palette = int(info.w);
  pigment = mix(datum(palette + int(paint.x)), datum(palette + int(paint.y)), paint.z / 255.);
#ifndef GRASS
  // No two plants are of the same green.
  if (sway > 0. && skeleton < 0 && pigment.g > max(pigment.r, pigment.b))
    pigment.rgb *= mix(vec3(.70, .90, 1.08), vec3(1.24, 1.08, .70), random(vec2(x.w, z.w)));
#endif
#ifdef CLOSE_UP
  for (int i = 0; i < 4; i++) {
    vec4 numbers = vec4(0, 1, 2, 3) + float(i * 4);
    shares[i] = mix(vec4(equal(numbers, paint.xxxx)), vec4(equal(numbers, paint.yyyy)), paint.z / 255.);
  }
  swatches = palette;
#endif
  openness = paint.w / 255.;
  rest = position;
  tint = datum(at + 3);
  brightness = info.x;
#ifndef CLOSE_UP
  // Figures with a skeleton are a little brighter, so that they stand out from the land.
  if (skeleton >= 0) brightness *= 1.14;
#endif
#ifdef SHADOW
  vec2 spotOnGround = place.xz - sun.xz / sun.y * max(place.y, 0.);
  gl_Position = vec4((spotOnGround - shadowArea.xy) / shadowArea.z, 1. - clamp(place.y, 0., 8.) / 4., 1);
#else
  float distance = length(eye.xyz - place);
  vec3 grown = place + normal * grow * info.y * min(1. + sway, 1.) * clamp(distance, 6., 40.);
  // Keeps the outline above the ground, or the two would flicker through each other below the feet.
  if (grow > 0. && place.y > -.05) grown.y = max(grown.y, .015);
  gl_Position = project(grown);
#endif
}

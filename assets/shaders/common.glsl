// GpuProgram puts the version before this, and each of ShaderFeatures as a constant: SKINNED, FOG and so on. A software
// renderer runs both sides of every "if", so these constants leave out at compile time what a batch does not need.
uniform vec4 camera[4];        // rows of view and projection
uniform vec4 eye;              // place; w: seconds
uniform vec3 sun;              // towards the light
uniform vec3 sunlight;
uniform vec3 shade;
uniform vec4 haze;             // colour; w: strength
uniform vec2 wind;
uniform vec4 shadowArea;       // middle x, middle z, half an edge, 1 with shadows
uniform sampler2D shadowMap;
uniform vec3 fogArea;          // width and depth around the middle, strength
uniform sampler2D fogMap;
uniform sampler2D cloudMap;
uniform int quality;

const float shadowSteepness = 8.5;

// The lowest quality leaves out pebbles and brush strokes.
bool hasDetail() { return DETAIL && quality > 0; }

vec4 project(vec3 place) {
  vec4 p = mat4(camera[0], camera[1], camera[2], camera[3]) * vec4(place, 1);
  p.z = p.z * 2. - p.w;
  return p;
}

// 0 at the upper edge and above, 1 at the lower one and below. GLSL leaves smoothstep undefined for falling edges.
float falloff(float upper, float lower, float x) { return 1. - smoothstep(lower, upper, x); }

float random(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }

// Soft noise around one half, with about one bump in a unit.
float clouds(vec2 p) { return textureLod(cloudMap, p / 32., 0.).r; }

// A surface that loses its opacity crumbles away in patches instead of turning transparent, so that nothing has to be sorted.
bool hasCrumbled(vec3 p, float opacity) { return CRUMBLING && opacity < 1. && clouds(p.xz * 1.3 + p.y) * .8 + .1 > opacity; }

// How much sun reaches a place: 0 in the shadow, 1 in the light.
float sunReach(vec3 p) {
  if (!SHADOWS || shadowArea.w == 0.) return 1.;
  vec2 spot = (p.xz - sun.xz / sun.y * p.y - shadowArea.xy) / shadowArea.z;
  float covered = texture(shadowMap, spot * .5 + .5).r * exp(shadowSteepness * clamp(p.y, 0., 8.));
  float edge = max(abs(spot.x), abs(spot.y));
  return max(smoothstep(.3, .8, covered), smoothstep(.92, 1., edge));
}

// Shadows of clouds that drift over the land.
float cloudless(vec2 p) { return 1. - .28 * smoothstep(.56, .72, clouds(p * .045 - wind * eye.w * .012)); }

// Distance turns blue, and what the player's team does not see turns dark.
vec3 air(vec3 c, vec3 p) {
  if (FOG && fogArea.z > 0.) {
    float seen = texture(fogMap, p.xz / fogArea.xy + .5).r;
    seen = smoothstep(.0, 1., seen + (clouds(p.xz * .5 + wind * eye.w * .25) - .5) * .5 * seen * (1. - seen) * 4.);
    vec3 night = vec3(dot(c, vec3(.3, .5, .2))) * vec3(.36, .42, .62) * .8 + c * vec3(.20, .24, .30);
    c = mix(c, night, (1. - seen) * fogArea.z);
  }
  c = mix(c, haze.rgb, haze.w * clamp((length(eye.xyz - p) - 34.) / 60., 0., .5));
  return mix(vec3(dot(c, vec3(.3, .55, .15))), c, 1.07);
}

// Two steps of light with a warm seam between them, cool shade that is darker in folds, a rim of sky on top.
vec3 lit(vec3 c, vec3 p, vec3 n, float finish, float open) {
  vec3 view = normalize(eye.xyz - p);
  float facing = dot(n, sun);
  float reach = sunReach(p + n * .09 + sun * .17) * cloudless(p.xz);
  float first = smoothstep(.0, .09, facing) * reach;
  float light = first * .74 + smoothstep(.5, .62, facing) * reach * .26;
  vec3 around = mix(vec3(.50, .47, .52), shade * 1.12, n.y * .5 + .5);
  vec3 folds = mix(vec3(.50, .42, .62), vec3(1), smoothstep(.1, .95, open));
  vec3 result = c * folds * mix(around, sunlight, light);
  result += c * vec3(.34, .10, .02) * first * (1. - first) * 1.6;
  float grazing = 1. - clamp(dot(n, view), 0., 1.);
  float edge = grazing * grazing * grazing * smoothstep(-.1, .7, n.y);
  result += edge * vec3(.55, .72, .85) * (.22 + .2 * light) * open;
  if (finish < 0.) {
    vec3 mirrored = reflect(-view, n);
    result = mix(result, result * .55 + c * mix(vec3(.35, .38, .45), vec3(1.05, 1.2, 1.35), smoothstep(-.1, .5, mirrored.y)) * .6, -finish * .6);
    result += -finish * smoothstep(.88, .93, dot(mirrored, sun)) * reach * vec3(.85, .8, .7);
  }
  return finish > 0. ? mix(result, c * (1.25 + .25 * edge), finish) : result;
}

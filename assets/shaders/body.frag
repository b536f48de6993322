in vec3 place;
in vec3 rest;
in vec3 normal;
in vec4 pigment;
in float openness;
flat in vec4 tint;
flat in float brightness;
uniform sampler2D matCap;
uniform float matCapShare;               // how much of the matcap's picture replaces the lit colour
out vec4 color;

#ifdef CLOSE_UP
in mat4 shares;
flat in int swatches;
uniform sampler2D instances;

vec4 swatch(int i) { i += swatches; return texelFetch(instances, ivec2(i & 1023, i >> 10), 0); }

// The swatch with the largest share, softened over one pixel where the second one takes over.
vec4 crispPigment() {
  int first = 0, second = 0;
  float most = -1., next = -1.;
  for (int i = 0; i < 16; i++) {
    float share = shares[i >> 2][i & 3];
    if (share > most) { second = first; next = most; first = i; most = share; }
    else if (share > next) { second = i; next = share; }
  }
  float lead = (most - next) * (first < second ? 1. : -1.);
  return mix(swatch(second), swatch(first), .5 + .5 * clamp(abs(lead) / max(fwidth(lead), 1e-4), 0., 1.));
}

// Studio lighting that moves with the camera: a warm key light from the upper left, a soft fill light, and a cool rim
// light from behind on the right.
vec3 stageLit(vec3 c, vec3 n, float finish, float open) {
  vec3 view = normalize(eye.xyz - place);
  vec3 right = normalize(cross(view, vec3(0, 1, 0)));
  vec3 key = normalize(view * .8 - right * .62 + vec3(0, .72, 0));
  float facing = dot(n, key);
  float first = smoothstep(.02, .24, facing);
  float light = first * .72 + smoothstep(.55, .85, facing) * .28;
  vec3 fill = mix(vec3(.62, .50, .56), vec3(.60, .62, .80), n.y * .5 + .5);
  vec3 folds = mix(vec3(.72, .54, .62), vec3(1), smoothstep(.0, .8, open));
  vec3 result = c * folds * mix(fill, vec3(1.14, 1.07, .96), light);
  result += c * vec3(.30, .08, .02) * first * (1. - first) * 1.4;
  float edge = 1. - max(dot(n, view), 0.);
  result += smoothstep(.5, .82, edge) * smoothstep(.15, .7, dot(n, right * .9 + vec3(0, .4, 0))) * open * vec3(.26, .46, .62);
  float glint = dot(n, normalize(key + view));
  result += smoothstep(.93, 1., glint) * .06;
  if (finish < 0.) {
    vec3 sky = mix(vec3(.42, .42, .52), vec3(1.1, 1.18, 1.3), smoothstep(-.15, .45, reflect(-view, n).y));
    result = mix(result, result * .55 + c * sky * .55, -finish * .6) - finish * smoothstep(.965, .98, glint) * vec3(.7, .66, .58);
  }
  return finish > 0. ? mix(result, c * (1.2 - .3 * edge), finish) : result;
}
#endif

void main() {
  if (hasCrumbled(place, tint.a)) discard;
  vec3 n = normalize(normal);
  // Brush strokes: colour that is a little uneven reads as painted.
  float strokes = hasDetail() ? clouds(rest.xz * 4. + rest.yx * 2.5) * .5 + clouds(rest.zy * vec2(9., 5.)) * .5 : .5;
#ifdef CLOSE_UP
  vec4 paint = crispPigment();
  vec3 result = stageLit(paint.rgb * tint.rgb * (.97 + .06 * strokes), n, paint.w, openness);
#else
  vec3 result = lit(pigment.rgb * tint.rgb * (.95 + .1 * strokes), place, n, pigment.w, openness);
#endif
  if (MATCAP && matCapShare > 0.) {
    vec3 toEye = normalize(eye.xyz - place);
    vec3 side = normalize(cross(vec3(0, 1, 0), toEye));
    vec2 ball = vec2(dot(n, side), dot(n, cross(toEye, side))) * .49 + .5;
    result = mix(result, texture(matCap, ball).rgb * tint.rgb + result * .35, matCapShare);
  }
  color = vec4(air(result * brightness, place), 1);
}

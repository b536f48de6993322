uniform sampler2D source;                // holds the part that is smoothed, from its lower left corner on
uniform vec2 corner;                     // of that part in the picture
uniform vec2 size;                       // of that part; beyond it are remains of others
out vec4 color;

vec4 texel(int x, int y) { return texelFetch(source, clamp(ivec2(gl_FragCoord.xy - corner) + ivec2(x, y), ivec2(0), ivec2(size) - 1), 0); }

// The colour between texels.
vec4 at(vec2 p) { return textureLod(source, clamp(p, vec2(.5), size - .5) / vec2(textureSize(source, 0)), 0.); }

// The brightness in front of a medium grey, as the picture is transparent where nothing stands.
float bright(vec4 c) { return dot(c, vec4(.3, .59, .11, -.45)) + .45; }

// Blurs along each edge, and nowhere else.
void main() {
  vec2 spot = gl_FragCoord.xy - corner;
  float a = bright(texel(-1, -1)), b = bright(texel(1, -1)), c = bright(texel(-1, 1)), d = bright(texel(1, 1));
  float low = min(min(a, b), min(c, d)), high = max(max(a, b), max(c, d));
  vec2 way = vec2(-((a + b) - (c + d)), (a + c) - (b + d));
  way = clamp(way / (min(abs(way.x), abs(way.y)) + max((a + b + c + d) * .03, .008)), -6., 6.);
  vec4 near = (at(spot - way / 6.) + at(spot + way / 6.)) * .5;
  vec4 wide = near * .5 + (at(spot - way * .5) + at(spot + way * .5)) * .25;
  float light = bright(wide);
  color = high - low < max(.04, high * .1) ? texel(0, 0) : light < low || light > high ? near : wide;
}

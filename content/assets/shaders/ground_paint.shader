// Paints the grass, the roads and the water of a `Ground`, once, from its map of distances.
#include "cover_part.glsl"
#include "ground_map.glsl"
#pragma pass Main test=off write=off

uniform sampler2D _MainTex = white;  // the distance map

uniform vec3 _DarkGrass = vec3(0.36, 0.61, 0.31);
uniform vec3 _LightGrass = vec3(0.61, 0.75, 0.35);
uniform vec3 _ShoreGrass = vec3(0.25, 0.54, 0.3);
uniform vec3 _WornGrass = vec3(0.71, 0.75, 0.35);
uniform vec3 _DarkDirt = vec3(0.82, 0.64, 0.41);
uniform vec3 _LightDirt = vec3(0.89, 0.76, 0.52);
uniform vec3 _DarkPaving = vec3(0.7, 0.66, 0.62);
uniform vec3 _LightPaving = vec3(0.85, 0.79, 0.7);
uniform vec3 _ShallowWater = vec3(0.36, 0.89, 0.83);
uniform vec3 _Water = vec3(0.17, 0.71, 0.83);
uniform vec3 _DeepWater = vec3(0.14, 0.53, 0.8);
uniform vec3 _Foam = vec3(0.94, 1, 1);
uniform float _FoamWidth = 3.0;  // in metres; rocks along the shore hide much of it
uniform float _Ripples = 0.1;    // how much lighter the net on the shallows is; darker if negative

// What sets a land apart. The opacity of each colour says how much of the grass it covers.
uniform vec4 _Patches = vec4(0);  // such as heather, snow or mud
uniform vec4 _Specks = vec4(0);   // petals, leaves or pebbles, in drifts
uniform vec4 _OtherSpecks = vec4(0);
uniform vec4 _Cracks = vec4(0);
uniform float _Seed = 0.0;  // another whole number puts them elsewhere

#ifdef FRAGMENT
// From 0 to 1, and always the same for a point of the grid.
float GetRandom(vec2 gridPoint) {
  uvec2 bits = uvec2(ivec2(gridPoint) + 4096) * uvec2(0x9E3779B1u, 0x85EBCA77u);
  uint mixed = bits.x ^ bits.y;
  mixed = (mixed ^ mixed >> 15) * 0xC2B2AE3Du;
  return float(mixed >> 16) / 65535.0;
}

float GetNoise(vec2 point) {
  vec2 corner = floor(point), blend = smoothstep(0.0, 1.0, fract(point));
  return mix(mix(GetRandom(corner), GetRandom(corner + vec2(1, 0)), blend.x),
             mix(GetRandom(corner + vec2(0, 1)), GetRandom(corner + vec2(1, 1)), blend.x), blend.y);
}

float GetRoughNoise(vec2 point) {
  return 0.6 * GetNoise(point) + 0.28 * GetNoise(2.1 * point + 7.0) + 0.12 * GetNoise(4.7 * point);
}

// One of the irregular tiles of a mosaic.
struct Tile {
  vec2 middle;
  float edgeDistance;  // as a share of the size
  float random;
};

Tile FindTile(vec2 point, float size) {
  Tile tile;
  float nearest = 9.0, second = 9.0;
  for (int i = 0; i < 9; ++i) {
    vec2 cell = floor(point / size) + vec2(i % 3 - 1, i / 3 - 1);
    float random = GetRandom(cell);
    vec2 middle = cell + 0.15 + 0.7 * fract(random * vec2(17, 251));
    float away = distance(middle, point / size);
    second = min(second, max(away, nearest));
    if (away < nearest) tile = Tile(middle * size, 0.0, random);
    nearest = min(nearest, away);
  }
  tile.edgeDistance = second - nearest;
  return tile;
}

// 1 below `from`, and 0 above `to`.
float FadeOut(float from, float to, float value) { return 1.0 - smoothstep(from, to, value); }

// Patches of slightly different greens look like strokes of a broad brush.
vec3 PaintGrass(vec2 point, float inland) {
  Tile stroke = FindTile(point, 2.4);
  float lightness = smoothstep(0.2, 0.8, GetRoughNoise(0.11 * mix(point, stroke.middle, 0.75)));
  vec3 color = mix(_DarkGrass, _LightGrass, lightness) * mix(0.985, 1.015, stroke.random);
  return mix(color, _ShoreGrass, 0.5 * FadeOut(0.0, 9.0, inland));
}

vec3 PaintPatches(vec3 grass, vec2 point) {
  if (_Patches.a == 0.0) return grass;
  float depth = mix(0.2, 0.8, _Patches.a) - GetRoughNoise(0.17 * point + 31.0) + 0.05 * GetNoise(1.9 * point);
  vec3 color = _Patches.rgb * mix(1.0, 0.93, smoothstep(0.08, 0.1, depth));
  return mix(grass, color, 0.25 * smoothstep(-0.1, 0.0, depth) + 0.6 * smoothstep(0.0, 0.015, depth));
}

// At most one in each cell of a grid.
vec3 PaintSpecks(vec3 below, vec2 point, vec4 color, float seed) {
  vec2 scaled = 1.3 * point + seed, cell = floor(scaled);
  float random = GetRandom(cell);
  if (random >= 0.6 * color.a * smoothstep(0.5, 0.85, GetNoise(0.17 * cell + seed))) return below;
  vec2 away = scaled - cell - 0.28 - 0.44 * fract(random * vec2(173, 2511));
  away.x += away.y * (fract(random * 977.0) - 0.5) * 1.4;
  return mix(below, color.rgb, 0.85 * FadeOut(0.13, 0.22, length(away) + 0.08 * fract(random * 331.0)));
}

vec3 PaintCracks(vec3 below, vec2 point) {
  if (_Cracks.a == 0.0) return below;
  float width = smoothstep(0.85 - _Cracks.a, 1.15 - _Cracks.a, GetNoise(0.09 * point + 17.0));
  if (width == 0.0) return below;
  float away = FindTile(point + GetNoise(0.9 * point), 4.6).edgeDistance;
  below *= 1.0 - 0.25 * width * FadeOut(0.04, 0.16, away);
  return mix(below, _Cracks.rgb, FadeOut(-0.02, 0.0, away - 0.06 * width));
}

vec3 PaintDirt(vec3 grass, vec2 point, float road) {
  road += 2.2 * (GetRoughNoise(0.55 * point) - 0.5);
  grass = mix(grass, _WornGrass, 0.55 * FadeOut(0.0, 2.0, road)) * (1.0 - 0.13 * FadeOut(0.05, 0.3, road));
  vec3 dirt = mix(_DarkDirt, _LightDirt, smoothstep(0.3, 0.7, GetRoughNoise(0.3 * point + 4.0)));
  return mix(grass, dirt * (1.0 - 0.1 * smoothstep(-0.6, 0.0, road)), FadeOut(-0.06, 0.06, road));
}

// Each stone is there as a whole or not at all. A few stray ones lie on the dirt roads.
vec3 PaintPaving(vec3 below, vec2 point) {
  Tile stone = FindTile(point, 1.18);
  vec4 distances = textureLod(_MainTex, stone.middle / _GroundSize + 0.5, 0.0);
  bool isStray = ToRoadDistance(distances.g) < -0.6 && stone.random < 0.05;
  if (!isStray && ToRoadDistance(distances.b) > 2.4 * (0.5 - stone.random)) return below;
  vec3 color = mix(_DarkPaving, _LightPaving, fract(7.0 * stone.random));
  color *= mix(0.92, 1.0, smoothstep(0.1, 0.3, stone.edgeDistance));
  return mix(0.82 * below, color, smoothstep(0.07, 0.14, stone.edgeDistance));
}

vec4 PaintWater(vec2 point, float offshore) {
  offshore += min(0.6 * _FoamWidth + 0.5, 1.8) * (GetRoughNoise(0.4 * point) - 0.5);
  vec3 color = mix(_ShallowWater, _Water, smoothstep(_FoamWidth, 3.0 * _FoamWidth + 1.0, offshore));
  color = mix(color, _DeepWater, smoothstep(8.0, 20.0, offshore));
  // A net of light on the shallows.
  Tile ripple = FindTile(point + 1.25 * vec2(GetNoise(0.7 * point), GetNoise(0.7 * point + 9.0)), 2.5);
  color += _Ripples * FadeOut(0.03, 0.1, ripple.edgeDistance) * FadeOut(3.0, 19.0, offshore) *
           smoothstep(0.25, 0.6, GetNoise(0.25 * point));
  return vec4(mix(color, _Foam, FadeOut(-0.1, 0.05, offshore - _FoamWidth)), max(offshore / SURF_WIDTH, 0.01));
}

void main() {
  if (IsBeyondArea()) discard;
  vec2 point = ToGroundPoint(vUv);
  vec4 distances = texture(_MainTex, vUv);
  float inland = ToInlandDistance(distances.r);
  // The land is painted a little beyond the shore, so that its rim and its bank take no colour from the water.
  if (inland < -0.4) {
    outColor = PaintWater(point, -inland);
  } else {
    vec2 shifted = point + 37.0 * _Seed;
    vec3 color = PaintCracks(PaintPatches(PaintGrass(shifted, inland), shifted), shifted);
    color = PaintSpecks(PaintSpecks(color, shifted, _Specks, 0.0), shifted, _OtherSpecks, 40.5);
    outColor = vec4(PaintPaving(PaintDirt(color, point, ToRoadDistance(distances.g)), point), 0);
  }
}
#endif

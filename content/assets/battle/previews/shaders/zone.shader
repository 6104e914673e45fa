// A band of the deployment zone: a bright rim, and chevrons that drift towards the battle. BLOCKED is hatched instead.
#include "flat.glsl"
#pragma keywords BLOCKED
#pragma pass Main blend=premultiplied cull=off write=off

uniform float _CornerSize = 1;    // 10 metres, as a share of the band's depth
uniform float _TopAspect = 1;     // the length of its outer edge, in depths
uniform float _BottomAspect = 1;  // the same for its inner edge

#ifdef FRAGMENT
vec4 Paint() {
  float depth = 10.0 / _CornerSize;
  vec2 size = vec2(mix(_BottomAspect, _TopAspect, vUv.y), 1) * depth;
  vec2 place = (vUv - 0.5) * size;
  vec2 corner = abs(place) - 0.5 * size + 1.2;
  float inside = 1.0 - length(max(corner, 0.0)) - min(max(corner.x, corner.y), 0.0);

#ifdef BLOCKED
  float stripe = Inside(abs(fract((vWorld.x + vWorld.z) / 3.2) - 0.5) - 0.2);
  vec4 paint = Over(vec4(INK, 1) * 0.16, vColor.rgb, 0.2 * stripe);
  paint = Over(paint, vColor.rgb, 0.55 * Inside(inside - 0.2));
#else
  vec4 paint = vec4(vColor.rgb, 1) * (0.3 + 0.38 * exp(-inside * 0.9));
  float across = abs(fract((vUv.x - 0.5) * 9.0 + 0.5) - 0.5) * size.x / 9.0;
  float along = mod(place.y - 0.7 * across + 1.5 * _Time.y, 4.0) - 2.0;
  float chevron = Inside(max(abs(along) - 0.22, across - 0.8));
  paint = Over(paint, vec3(1), 0.55 * chevron * smoothstep(0.6, 2.2, inside) * (1.0 - 0.75 * vUv.y));
  paint = Over(paint, vec3(0.92, 1, 1), Inside(inside - 0.24));
#endif
  return paint * Inside(-inside);
}
#endif

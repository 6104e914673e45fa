// The band between an aim group's shortest and longest range. u is 0 and 1 in the direction of the aim.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

// 7.5 metres, as a share of the band's depth.
uniform float _TopEdgeSize = 0.2;
uniform float _BottomEdgeSize = 0.2;

#ifdef FRAGMENT
vec4 Paint() {
  float inside = 7.5 * min(vUv.y / _BottomEdgeSize, (1.0 - vUv.y) / _TopEdgeSize) - 0.15;
  float ahead = Fall(0.1, 0.45, min(vUv.x, 1.0 - vUv.x));
  vec4 paint = vec4(vColor.rgb, 1) * 0.42 * exp(-0.55 * inside);
  paint = Over(paint * Inside(-inside), INK, 0.4 * Inside(abs(inside - 0.12) - 0.24));
  return Over(paint, mix(vColor.rgb, vec3(1), 0.45), Inside(abs(inside - 0.14) - 0.14)) * mix(0.35, 1.0, ahead);
}
#endif

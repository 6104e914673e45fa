// The band between an aim group's shortest and longest range. u is 0 and 1 in the direction of the aim.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

// 7.5 metres, as a share of the band's depth.
uniform float _TopEdgeSize = 0.2;
uniform float _BottomEdgeSize = 0.2;

#ifdef FRAGMENT
vec4 Paint() {
  float inside = 7.5 * min(vUv.y / _BottomEdgeSize, (1.0 - vUv.y) / _TopEdgeSize) - 0.1;
  float ahead = smoothstep(0.45, 0.1, min(vUv.x, 1.0 - vUv.x));
  vec4 paint = vec4(vColor.rgb, 1) * 0.42 * exp(-0.55 * inside);
  return Over(paint, mix(vColor.rgb, vec3(1), 0.6), Inside(inside - 0.22)) * Inside(-inside) * mix(0.3, 1.0, ahead);
}
#endif

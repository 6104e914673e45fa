// The arc of a shot. u runs across it.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  float across = abs(2.0 * vUv.x - 1.0);
  vec4 paint = vec4(vColor.rgb, 1) * (0.5 + 0.25 * across * across);
  paint = Over(paint, mix(vColor.rgb, vec3(1), 0.4), Inside(0.6 - across));
  return mix(paint, vec4(INK, 1) * 0.45, Inside(0.8 - across)) * Inside(across - 0.95);
}
#endif

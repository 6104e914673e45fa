// The arc of a shot. u runs across it.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  float across = abs(2.0 * vUv.x - 1.0);
  vec4 paint = vec4(vColor.rgb, 1) * (0.42 + 0.3 * across * across);
  return Over(paint, mix(vColor.rgb, vec3(1), 0.5), 0.9 * Inside(0.72 - across)) * Inside(across - 0.94);
}
#endif

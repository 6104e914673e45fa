// A chevron on a quad, which points to the edge where v is 1.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  float across = abs(vUv.x - 0.5);
  return Outlined(max(0.7 * (abs(vUv.y - 0.7 + across) - 0.19), across - 0.42), 0.055);
}
#endif

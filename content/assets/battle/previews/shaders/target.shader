// The pointer above a power's target, on a quad. It points to the edge where v is 1, and is seen through walls.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off test=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  float across = abs(vUv.x - 0.5);
  float sides = 0.89 * across + 0.45 * (vUv.y - 0.84);
  float notch = 0.3 - vUv.y - 0.5 * across;
  return Outlined(max(sides, notch), 0.065);
}
#endif

// The ring below a siege engine that can be selected. Its point, where v is 1, shows the direction of the aim.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  vec2 place = 2.0 * vUv - 1.0;
  float ring = abs(length(place) - 0.82) - 0.035;
  float point = max(0.6 * abs(place.x) + 0.8 * (place.y - 0.98), 0.8 - length(place));
  return Outlined(min(ring, max(point, 0.6 - place.y)), 0.018);
}
#endif

// The turning cross hairs at an aim point, for `DrawFilledCircle`. They are seen through walls.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off test=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  float turn = 0.6 * _Time.y;
  vec2 place = abs(mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * vLocal.xy);
  if (place.x > place.y) place = place.yx;
  float ring = max(abs(length(place) - 0.62) - 0.05, 0.2 - place.x);
  float pointer = max(0.94 * place.x - 0.34 * (place.y - 0.42), place.y - 0.84);
  return Outlined(min(ring, pointer), 0.04);
}
#endif

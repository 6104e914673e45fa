// The glowing ring below a ghost, on a `GroundQuad`.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

uniform vec4 _BlendColor = vec4(1);

#ifdef FRAGMENT
vec4 Paint() {
  float radius = length(vLocal.xz);
  float toRing = abs(radius - 0.8) * length(_ObjectToWorld[0].xyz);
  float glow = 0.6 * exp(-toRing * 5.0) * Fall(0.85, 1.0, radius);
  vec4 paint = vec4(INK, 1) * 0.3 * Fall(0.2, 0.8, radius);
  return Over(paint, _BlendColor.rgb, max(glow, Inside(toRing - 0.1))) * _BlendColor.a;
}
#endif

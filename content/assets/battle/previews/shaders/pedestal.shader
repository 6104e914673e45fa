// The glowing ring below a ghost, on a `GroundQuad`.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

uniform vec4 _BlendColor = vec4(1);

#ifdef FRAGMENT
vec4 Paint() {
  float radius = length(vLocal.xz);
  float toRing = abs(radius - 0.8) * length(_ObjectToWorld[0].xyz);
  float glow = 0.45 * exp(-toRing * 5.0) * smoothstep(1.0, 0.85, radius);
  vec4 paint = vec4(INK, 1) * 0.3 * smoothstep(0.8, 0.2, radius);
  return Over(paint, _BlendColor.rgb, max(glow, Inside(toRing - 0.085))) * _BlendColor.a;
}
#endif

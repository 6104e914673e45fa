// A chain of light between two engines. v runs along it. With CLASP it is the bracket at one end, whose u is 1 towards
// the other engine.
#include "flat.glsl"
#pragma keywords CLASP
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  vec2 place = (vUv - 0.5) * vec2(length(_ObjectToWorld[0].xyz), length(_ObjectToWorld[1].xyz));
#ifdef CLASP
  float bow = abs(length(place + vec2(1.9, 0)) - 2.3) - 0.17;
  return Outlined(max(bow, abs(place.y) - 1.2), 0.06);
#else
  vec2 inLink = vec2(place.x, mod(place.y + 0.5, 1.0) - 0.5);
  float oval = abs(length(vec2(inLink.x, max(abs(inLink.y) - 0.14, 0.0))) - 0.27) - 0.085;
  float bar = length(vec2(inLink.x, max(0.32 - abs(inLink.y), 0.0))) - 0.1;
  vec4 chain = Outlined(min(oval, bar), 0.05);
  return chain + vec4(vColor.rgb, 0.7) * 0.5 * Fall(0.2, 0.87, abs(place.x)) * (1.0 - chain.a);
#endif
}
#endif

// A solid marker whose faces are lit from the upper left of the screen.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off

#ifdef FRAGMENT
vec4 Paint() {
  vec3 seen = (_View * vec4(vWorld, 1)).xyz;
  vec3 normal = normalize(cross(dFdx(seen), dFdy(seen)));
  float light = dot(faceforward(normal, seen, normal).xy, vec2(-0.6, 0.8));
  return vec4(mix(vColor.rgb * (0.85 + 0.35 * light), vec3(1), 0.5 * max(light, 0.0)), 1);
}
#endif

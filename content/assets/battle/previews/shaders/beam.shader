// A column of light, for `DrawCilinder`, with bands that sink down it.
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
vec4 Paint() {
  vec2 toCamera = normalize(_CameraPosition.xz - vWorld.xz);
  float facing = abs(dot(normalize(vWorld.xz - _ObjectToWorld[3].xz), toCamera));
  float bands = 0.85 + 0.15 * sin(2.5 * vWorld.y + 7.0 * _Time.y);
  return vec4(mix(vColor.rgb, vec3(1), 0.6 * facing * facing * facing), 0.8) * sqrt(facing) * bands * (1.0 - 0.6 * vUv.y);
}
#endif

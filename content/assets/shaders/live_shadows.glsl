// Lets a surface receive the shadows of `LiveShadows`. Without them, it costs nothing.
#pragma keywords LIVE_SHADOWS

#ifdef LIVE_SHADOWS
#include "shadow_map.glsl"
VARYING vec3 vShadowPlace;
#endif

#ifdef VERTEX
void PrepareLiveShadow(vec3 position, vec3 normal) {
#ifdef LIVE_SHADOWS
  // Looking from just above the surface keeps it from shading itself.
  vShadowPlace = ToShadowMap(position + normal * 2.5 * _ShadowTexel.y);
#endif
}
#else
// 0 in the shadow and 1 in the sun.
float GetLiveShadow() {
#ifdef LIVE_SHADOWS
  return SampleShadowMap(vShadowPlace, 1.0);
#else
  return 1.0;
#endif
}
#endif

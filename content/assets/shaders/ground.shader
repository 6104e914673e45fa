// Draws the land or the water of a `Ground`. It comes after other solid things, which hide much of it.
#include "ground_map.glsl"
#include "lighting.glsl"
#include "live_shadows.glsl"
#pragma queue 2200
#pragma keywords WATER
#pragma pass Main cull=off

uniform sampler2D _Painting = white;
uniform sampler2D _PaintedShadows = white;  // the share of sunlight in red, and of all light in green

VARYING vec3 vPosition;
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
  vPosition = (_ObjectToWorld * vec4(aPosition, 1)).xyz;
  vUv = aPosition.xz / _GroundSize + 0.5;
  gl_Position = _ViewProjection * vec4(vPosition, 1);
  PrepareLiveShadow(vPosition, vec3(0, 1, 0));
}
#else
// Thin lines of foam that roll towards the shore.
float GetSurf(float offshore) {
  float wave = abs(fract(2.6 * offshore + 0.12 * _Time.x) - 0.5);
  return (1.0 - smoothstep(0.015, 0.05, wave)) * (1.0 - smoothstep(0.4, 0.8, offshore)) * 0.6;
}

void main() {
  vec4 painting = texture(_Painting, vUv);
  vec3 color = painting.rgb;
#ifdef WATER
  color = mix(color, vec3(0.94, 1, 1), GetSurf(painting.a));
#endif
  vec2 shares = texture(_PaintedShadows, vUv).rg;
  vec3 light = (_SkyLight + _SunLight * min(shares.r, GetLiveShadow())) * 0.92 * shares.g;
  outColor = vec4(Finish(color * color * light, GetFog(vPosition)), 1);
}
#endif

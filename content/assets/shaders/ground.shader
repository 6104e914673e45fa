// Draws the land or the water of a `Ground`. It comes after other solid things, which hide much of it.
#include "ground_map.glsl"
#include "lighting.glsl"
#include "live_shadows.glsl"
#include "quality.glsl"
#pragma queue 2200
#pragma keywords WATER CLOUD_SHADOWS
#pragma pass Main cull=off

uniform sampler2D _Painting = white;
uniform sampler2D _PaintedShadows = white;  // the share of sunlight in red, and of all light in green

uniform vec3 _Foam = vec3(0.94, 1, 1);
uniform float _Surf = 0.6;                     // the opacity of the lines of foam
uniform vec3 _Bank = vec3(0.56, 0.44, 0.36);  // the wall of earth between the land and the water
uniform float _LandGlow = 0.0;                 // how much the brightest paint shines by itself
uniform float _WaterGlow = 0.0;                // how much all water does

uniform sampler2D _LightTextureClouds = white;
uniform vec4 _CloudParams;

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
  return (1.0 - smoothstep(0.015, 0.05, wave)) * (1.0 - smoothstep(0.4, 0.8, offshore)) * _Surf;
}

void main() {
  vec4 painting = texture(_Painting, vUv);
  vec3 color = painting.rgb;
#ifdef WATER
#if QUALITY > 1
  color = mix(color, _Foam, GetSurf(painting.a));
#endif
  float glow = _WaterGlow;
#else
  color = mix(color, _Bank, clamp(-8.0 * vPosition.y - 1.0, 0.0, 1.0));
  float glow = _LandGlow * clamp(5.0 * max(color.r, max(color.g, color.b)) - 3.8, 0.0, 1.0);
#endif
  vec2 shares = texture(_PaintedShadows, vUv).rg;
#if defined(CLOUD_SHADOWS) && QUALITY > 3
  shares.r *= 1.0 - texture(_LightTextureClouds, (vPosition.xz - _CloudParams.zw * _Time.x) * _CloudParams.xy).a;
#endif
  vec3 light = (GetAmbientLight(vec3(0, 1, 0)) + _SunLight * min(shares.r, GetLiveShadow())) * 0.84 * shares.g;
  outColor = vec4(Finish(color * color * mix(light, vec3(1.1), glow), GetFog(vPosition)), 1);
}
#endif

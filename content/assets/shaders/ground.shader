// Draws the land or the water of a `Ground`. It comes after other solid things, which hide much of it.
#include "ground_map.glsl"
#include "lighting.glsl"
#include "live_shadows.glsl"
#include "quality.glsl"
#pragma queue 2200
#pragma keywords WATER CLOUD_SHADOWS
#pragma pass Main cull=off

uniform sampler2D _Painting = white;        // only for its distance from the shore
uniform sampler2D _ShadedPainting = white;  // with the share of sunlight as opacity

uniform vec3 _Foam = vec3(0.94, 1, 1);
uniform float _Surf = 0.6;                     // the opacity of the lines of foam
uniform vec3 _Bank = vec3(0.56, 0.44, 0.36);  // the wall of earth between the land and the water
uniform float _LandGlow = 0.0;                 // how much the brightest paint shines by itself
uniform float _WaterGlow = 0.0;                // how much all water does

uniform sampler2D _LightTextureClouds = white;
uniform vec4 _CloudParams;

// The ground covers most of the screen, so each pixel does as little as possible. Its light is the same everywhere, and
// the roots that ToScreenColor takes are taken for the vertices.
VARYING vec2 vUv;
VARYING float vDepth;  // from the camera, for the fog
VARYING float vBank;
flat VARYING vec3 vInSun;
flat VARYING vec3 vInShade;
#if defined(CLOUD_SHADOWS) && QUALITY > 3
#define UNDER_CLOUDS
VARYING vec2 vClouds;
#endif

#ifdef VERTEX
void main() {
  vec3 position = (_ObjectToWorld * vec4(aPosition, 1)).xyz;
  gl_Position = _ViewProjection * vec4(position, 1);
  vUv = aPosition.xz / _GroundSize + 0.5;
  vDepth = gl_Position.w;
  vBank = -8.0 * position.y - 1.0;
#ifdef UNDER_CLOUDS
  vClouds = (position.xz - _CloudParams.zw * _Time.x) * _CloudParams.xy;
#endif
  vec3 ambient = GetAmbientLight(vec3(0, 1, 0));
  vInSun = sqrt(0.84 * (ambient + _SunLight));
  vInShade = sqrt(0.84 * ambient);
  PrepareLiveShadow(position, vec3(0, 1, 0));
}
#else
// Thin lines of foam that roll towards the shore.
float GetSurf(float offshore) {
  float wave = abs(fract(2.6 * offshore + 0.12 * _Time.x) - 0.5);
  return (1.0 - smoothstep(0.015, 0.05, wave)) * (1.0 - smoothstep(0.4, 0.8, offshore)) * _Surf;
}

void main() {
  vec4 painting = texture(_ShadedPainting, vUv);
  vec3 color = painting.rgb;
#ifdef WATER
#if QUALITY > 1
  color = mix(color, _Foam, GetSurf(texture(_Painting, vUv).a));
#endif
  float glow = _WaterGlow;
#else
  color = mix(color, _Bank, clamp(vBank, 0.0, 1.0));
  float glow = _LandGlow * clamp(5.0 * max(color.r, max(color.g, color.b)) - 3.8, 0.0, 1.0);
#endif
  float sunshine = painting.a;
#ifdef UNDER_CLOUDS
  sunshine *= 1.0 - texture(_LightTextureClouds, vClouds).a;
#endif
  vec3 lit = color * mix(mix(vInShade, vInSun, min(sunshine, GetLiveShadow())), vec3(1.05), glow);
  lit -= 0.78 * max(lit - 0.9, 0.0);  // as ToScreenColor compresses bright light
  float fog = clamp((vDepth - _FogRange.x) * _FogRange.y, 0.0, 1.0) * _FogColor.a;
  outColor = vec4(AddAtmosphere(lit, fog), 1);
}
#endif

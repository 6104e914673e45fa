// The light of the 3D world, which `Lighting` sets. A colour is squared, lit, and then passed through Finish.
uniform vec3 _SunDirection;  // towards the sun
uniform vec3 _SunLight;
uniform vec3 _SkyLight;
uniform vec3 _BounceLight;
uniform vec3 _RimLight;
uniform vec4 _FogColor;
uniform vec2 _FogRange;  // where it starts, and 1 divided by its depth
uniform float _Vignette;

// From a `SceneDescription`.
#pragma keywords TINTED_AMBIENT
#ifdef TINTED_AMBIENT
uniform vec3 ZozizAmbientColor, ZozizSSH_Front, ZozizSSH_Back, ZozizSSH_Left, ZozizSSH_Right, ZozizSSH_Up, ZozizSSH_Down;
#endif

vec3 GetAmbientLight(vec3 normal) {
  vec3 light = mix(_BounceLight, _SkyLight, normal.y * 0.5 + 0.5);
#ifdef TINTED_AMBIENT
  mat3 tints = mat3(normal.x > 0.0 ? ZozizSSH_Right : ZozizSSH_Left, normal.y > 0.0 ? ZozizSSH_Up : ZozizSSH_Down,
                    normal.z > 0.0 ? ZozizSSH_Front : ZozizSSH_Back);
  light *= ZozizAmbientColor * (tints * (normal * normal));
#endif
  return light;
}

float GetFog(vec3 position) {
  return clamp((distance(position, _CameraPosition) - _FogRange.x) * _FogRange.y, 0.0, 1.0) * _FogColor.a;
}

// From light to a colour for the screen. Bright light is compressed, so that it keeps its hue.
vec3 ToScreenColor(vec3 light) { return sqrt(light / (1.0 + max(light - 0.8, 0.0) * 0.9)); }

#ifdef FRAGMENT
// Adds the fog and the vignette, which is slightly blue.
vec3 AddAtmosphere(vec3 color, float fog) {
  vec2 fromMiddle = gl_FragCoord.xy * _TargetSize.zw - 0.5;
  return mix(color, _FogColor.rgb, fog) * (1.0 - dot(fromMiddle, fromMiddle) * _Vignette * vec3(1, 0.92, 0.62));
}

vec3 Finish(vec3 light, float fog) { return AddAtmosphere(ToScreenColor(light), fog); }
#endif

// What all shaders for a `ModelRenderer` share: its values, its vertices, and the passes that only write depth.
#include "lighting.glsl"
#include "live_shadows.glsl"
#pragma keywords SKINNED

#ifndef INSTANCED
uniform vec4 _TeamColor = vec4(1);
uniform vec4 _Tint = vec4(1);
uniform vec4 _Flash = vec4(0);
#elif defined(VERTEX)
// Several opaque copies of a model are drawn at once. Each has these three colours, and then its bones.
uniform vec4 _Instances[192];
uniform float _InstanceSize;
#define FIRST_VALUE (gl_InstanceID * int(_InstanceSize))
#define _TeamColor _Instances[FIRST_VALUE]
#define _Tint _Instances[FIRST_VALUE + 1]
#define _Flash _Instances[FIRST_VALUE + 2]
#endif
uniform vec4 _Color = vec4(1);  // a second tint, for materials

#ifdef VERTEX
// A faded model draws its depth first and its colours then, and both have to land on the same pixels.
invariant gl_Position;

#define aOutlineDirection aTangent.xyz
#define aAmbientShare aUv0.x
#define aGlow aUv0.y
#define aMetal aUv0.z
#define aSway aUv0.z  // of scenery

#if defined(INSTANCED)
vec3 ToWorld(vec4 vector) {
  int row = FIRST_VALUE + 3 + 3 * int(aBone);
  return vector * mat3x4(_Instances[row], _Instances[row + 1], _Instances[row + 2]);
}
#elif defined(SKINNED)
uniform vec4 _Bones[48];  // three rows of a matrix for each

vec3 ToWorld(vec4 vector) {
  int row = 3 * int(aBone);
  return vector * mat3x4(_Bones[row], _Bones[row + 1], _Bones[row + 2]);
}
#else
vec3 ToWorld(vec4 vector) { return (_ObjectToWorld * vector).xyz; }
#endif

#ifdef IN_THE_WIND
// Almost a sine, from -1 to 1 with a period of 1.
float GetWave(float phase) {
  float ramp = 2.0 * fract(phase) - 1.0;
  return 4.0 * ramp * (1.0 - abs(ramp));
}

// Gusts cross the land, and all that is loose trembles a little by itself.
vec3 GetPosition() {
  vec3 position = ToWorld(vec4(aPosition, 1));
  float gust = GetWave(0.21 * _Time.x - 0.03 * position.x - 0.018 * position.z);
  float tremble = GetWave(0.65 * _Time.x - 0.17 * position.x + 0.11 * position.z + 0.08 * position.y);
  return position + aSway * (0.65 * gust + 0.35 * tremble) * vec3(0.85, 0.1, 0.5);
}
#else
vec3 GetPosition() { return ToWorld(vec4(aPosition, 1)); }
#endif
vec3 GetNormal() { return normalize(ToWorld(vec4(aNormal, 0))); }

// Squared, so that it can be lit.
vec3 GetPaint() {
  vec3 color = aColor.rgb * mix(vec3(1), _TeamColor.rgb, aColor.a) * _Tint.rgb * _Color.rgb;
  return color * color;
}
// All but strong flashes spare the team's colour, so that an enemy who is tapped or hit doesn't turn blue or pink.
vec4 GetFlash() {
  float spared = 0.9 * aColor.a * (1.0 - smoothstep(0.45, 0.75, _Flash.a));
  return vec4(_Flash.rgb, _Flash.a * (1.0 - spared));
}
#else
// With the flash, and premultiplied by the opacity.
vec4 ToOutput(vec3 color, vec4 flash) {
#ifdef INSTANCED
  return vec4(mix(color, flash.rgb, flash.a), 1);
#else
  return vec4(mix(color, flash.rgb, flash.a), 1) * _Tint.a;
#endif
}
#endif

#if defined(PASS_DEPTH) || defined(PASS_SHADOW) || defined(PASS_GROUNDSHADOW)
#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(GetPosition(), 1); }
#else
void main() { outColor = vec4(0); }
#endif
#endif

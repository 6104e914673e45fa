// What all shaders for a `ModelRenderer` share: its values, its vertices, and the passes that only write depth.
#include "lighting.glsl"
#include "live_shadows.glsl"
#pragma keywords SKINNED

uniform vec4 _TeamColor = vec4(1);
uniform vec4 _Tint = vec4(1);
uniform vec4 _Flash = vec4(0);
uniform vec4 _Color = vec4(1);  // a second tint, for materials

#ifdef VERTEX
// A faded model draws its depth first and its colours then, and both have to land on the same pixels.
invariant gl_Position;

#define aOutlineDirection aTangent.xyz
#define aAmbientShare aUv0.x
#define aGlow aUv0.y
#define aMetal aUv0.z

#ifdef SKINNED
uniform vec4 _Bones[48];  // three rows of a matrix for each

vec3 ToWorld(vec4 vector) {
  int row = 3 * int(aBone);
  return vector * mat3x4(_Bones[row], _Bones[row + 1], _Bones[row + 2]);
}
#else
vec3 ToWorld(vec4 vector) { return (_ObjectToWorld * vector).xyz; }
#endif

vec3 GetPosition() { return ToWorld(vec4(aPosition, 1)); }
vec3 GetNormal() { return normalize(ToWorld(vec4(aNormal, 0))); }

// Squared, so that it can be lit.
vec3 GetPaint() {
  vec3 color = aColor.rgb * mix(vec3(1), _TeamColor.rgb, aColor.a) * _Tint.rgb * _Color.rgb;
  return color * color;
}
#else
// With the flash, and premultiplied by the opacity.
vec4 ToOutput(vec3 color) { return vec4(mix(color, _Flash.rgb, _Flash.a), 1) * _Tint.a; }
#endif

#if defined(PASS_DEPTH) || defined(PASS_SHADOW) || defined(PASS_GROUNDSHADOW)
#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(GetPosition(), 1); }
#else
void main() { outColor = vec4(0); }
#endif
#endif

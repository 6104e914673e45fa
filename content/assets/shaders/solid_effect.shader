// Opaque balls and debris of particle systems. They don't fade, so they should shrink away.
#include "lighting.glsl"
#pragma keywords INSTANCED

uniform vec4 _Color = vec4(1);
// How far it shines by itself instead of being lit. A particle's opacity scales this, so fire can cool into smoke.
uniform float _Glow = 0;

VARYING vec3 vNormal;
VARYING vec3 vToCamera;
VARYING vec4 vColor;
VARYING float vFog;

#ifdef VERTEX
#ifdef INSTANCED
// Each copy has three rows of a matrix into the world, and its colour.
uniform vec4 _Instances[192];
#define FIRST_VALUE (4 * gl_InstanceID)
#define PARTICLE_COLOR _Instances[FIRST_VALUE + 3]

vec3 ToWorld(vec4 vector) {
  return vector * mat3x4(_Instances[FIRST_VALUE], _Instances[FIRST_VALUE + 1], _Instances[FIRST_VALUE + 2]);
}
#else
#define PARTICLE_COLOR aColor

vec3 ToWorld(vec4 vector) { return (_ObjectToWorld * vector).xyz; }
#endif

void main() {
  vec3 world = ToWorld(vec4(aPosition, 1));
  gl_Position = _ViewProjection * vec4(world, 1);
  vNormal = ToWorld(vec4(aNormal, 0));
  vToCamera = _CameraPosition - world;
  vColor = PARTICLE_COLOR * _Color;
  vFog = GetFog(world);
}
#else
void main() {
  vec3 normal = normalize(vNormal);
  float facing = max(dot(normal, normalize(vToCamera)), 0.0);
  vec3 surface = vColor.rgb * vColor.rgb;
  vec3 light = GetAmbientLight(normal) * 1.15 + _SunLight * 0.85 * smoothstep(0.0, 0.85, dot(normal, _SunDirection));
  // Fire is hottest in the middle, and redder at the rim.
  vec3 fire = vColor.rgb * (mix(vec3(1, 0.72, 0.6), vec3(1.05), facing) + vec3(0.1, 0.3, 0.9) * pow(facing, 4.0));
  vec3 color = mix(ToScreenColor(surface * light), min(fire, 1.0), _Glow * vColor.a);
  outColor = vec4(AddAtmosphere(color, vFog), 1);
}
#endif

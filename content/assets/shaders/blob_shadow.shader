// The round shadow below a unit, on a level square from -1 to 1. It is drawn after the ground.
#include "lighting.glsl"
#pragma queue 2400
#pragma pass Main blend=premultiplied write=off

uniform vec4 _ShadowColor = vec4(0.08, 0.19, 0.29, 0.55);
uniform vec4 _Tint = vec4(1);

VARYING vec2 vFromMiddle;

#ifdef VERTEX
void main() {
  vFromMiddle = aPosition.xz;
  vec3 awayFromSun = vec3(-0.4 * _SunDirection.x, 0, -0.4 * _SunDirection.z);
  vec4 position = _ObjectToWorld * vec4(aPosition + awayFromSun, 1);
  gl_Position = _ViewProjection * (position + vec4(0, 0.03, 0, 0));
}
#else
void main() {
  float cover = 1.0 - smoothstep(0.35, 1.0, length(vFromMiddle));
  outColor = vec4(_ShadowColor.rgb, 1) * (_ShadowColor.a * _Tint.a * cover);
}
#endif

// A model that burns away in patches with glowing edges, as `_TransitionFactor` goes from 0 to 1.
#include "model.glsl"
#pragma pass Main cull=off

uniform float _TransitionFactor = 0;
uniform vec4 _EdgeColor = vec4(1, 0.7, 0.2, 1);

VARYING vec3 vPlace;
VARYING vec3 vColor;

#ifdef VERTEX
void main() {
  gl_Position = _ViewProjection * vec4(GetPosition(), 1);
  vec3 normal = GetNormal();
  vPlace = aPosition * 3.0;
  vColor = ToScreenColor(GetPaint() * (GetAmbientLight(normal) + _SunLight * max(dot(normal, _SunDirection), 0.0)));
}
#else
void main() {
  float left = 0.6 + dot(sin(vPlace + 1.7 * sin(1.3 * vPlace.yzx)), vec3(0.13)) - _TransitionFactor;
  if (left < 0.0) discard;
  outColor = ToOutput(mix(_EdgeColor.rgb, vColor, smoothstep(0.04, 0.1, left)), _Flash);
}
#endif

// Two passes that each blur along one axis, with five samples. The file that includes this defines their WEIGHTS, from
// the middle outwards.
#include "cover.glsl"
#pragma pass Vertical test=off write=off
#pragma pass Horizontal test=off write=off

uniform sampler2D _MainTex = white;
uniform float _BlurAmount = 1;  // pixels between two samples

#ifdef FRAGMENT
void main() {
#ifdef PASS_VERTICAL
  vec2 gap = vec2(0, _BlurAmount * _TargetSize.w);
#else
  vec2 gap = vec2(_BlurAmount * _TargetSize.z, 0);
#endif
  outColor = WEIGHTS.x * texture(_MainTex, vUv) +
             WEIGHTS.y * (texture(_MainTex, vUv - gap) + texture(_MainTex, vUv + gap)) +
             WEIGHTS.z * (texture(_MainTex, vUv - 2.0 * gap) + texture(_MainTex, vUv + 2.0 * gap));
}
#endif

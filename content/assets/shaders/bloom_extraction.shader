// Keeps what is bright enough to bloom.
#include "cover.glsl"
#pragma pass Main test=off write=off

uniform sampler2D _MainTex = white;
uniform sampler2D _ColorGradingLUT = white;  // from left to right, how much each brightness blooms
uniform float _BloomIntensity = 0.25;

#ifdef FRAGMENT
void main() {
  vec3 color = texture(_MainTex, vUv).rgb;
  float brightness = dot(color, vec3(0.5, 0.35, 0.15));  // less green than the eye sees, or sunny grass would glow
  outColor = vec4(color * textureLod(_ColorGradingLUT, vec2(brightness, 0.5), 0.0).rgb * _BloomIntensity, 1);
}
#endif

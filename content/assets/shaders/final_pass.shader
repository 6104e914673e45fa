// The last step of `PostProcessing`.
#include "cover.glsl"
#pragma keywords _BLOOM _DISTORT_RT GRADED
#pragma pass Main test=off write=off

uniform sampler2D _MainTex = white;
uniform sampler2D _BloomTexture1;
uniform sampler2D _DistortMask;
uniform sampler2D _ColorGradingLUT;
uniform sampler2D _Vignette = white;
uniform float _VignetteAmount = 0;

#ifdef FRAGMENT
float Grade(float value, int channel) {
  float width = float(textureSize(_ColorGradingLUT, 0).x);
  return textureLod(_ColorGradingLUT, vec2((value * (width - 1.0) + 0.5) / width, 0.5), 0.0)[channel];
}

void main() {
  vec2 uv = vUv;
#ifdef _DISTORT_RT
  uv += (texture(_DistortMask, vUv).rg - 128.0 / 255.0) * 0.1;
#endif
  vec4 color = texture(_MainTex, uv);
#ifdef _BLOOM
  color.rgb += texture(_BloomTexture1, uv).rgb * (1.0 - color.rgb);  // it never burns out what is bright already
#endif
  color.rgb *= mix(vec3(1), texture(_Vignette, vUv).rgb, _VignetteAmount);
#ifdef GRADED
  color.rgb = vec3(Grade(color.r, 0), Grade(color.g, 1), Grade(color.b, 2));
#endif
  outColor = color;
}
#endif

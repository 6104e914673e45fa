// The passes of `Bloom`, which counts on their order. The small pictures hold light, which is a colour squared.
#include "cover.glsl"
#pragma pass Prefilter test=off write=off
#pragma pass PrefilterExponential test=off write=off
#pragma pass PrefilterPower test=off write=off
#pragma pass Steady test=off write=off
#pragma pass SteadyExponential test=off write=off
#pragma pass SteadyPower test=off write=off
#pragma pass Down test=off write=off
#pragma pass DownSteady test=off write=off
#pragma pass Up test=off write=off
#pragma pass UpFine test=off write=off
#pragma pass Combine test=off write=off
#pragma pass CombineFine test=off write=off

uniform sampler2D _MainTex = white;
uniform sampler2D _BaseTex = white;
uniform float _Threshold = 1;
uniform float _Offset = 0;
uniform float _SampleScale = 1;
uniform float _Intensity = 1;
uniform vec4 _HUEShift = vec4(0);
uniform float _Tonemap = 0;

#ifdef FRAGMENT
vec3 Read(vec2 pixels) { return texture(_MainTex, vUv + pixels / vec2(textureSize(_MainTex, 0))).rgb; }
float Peak(vec3 color) { return max(color.r, max(color.g, color.b)); }
vec3 ReadCorners(float reach) {
  return (Read(vec2(-reach)) + Read(vec2(reach)) + Read(vec2(-reach, reach)) + Read(vec2(reach, -reach))) / 4.0;
}

#if defined(PASS_DOWN)
void main() { outColor = vec4(ReadCorners(1.0), 1); }

#elif defined(PASS_DOWNSTEADY)
// Bright samples count less, so that single pixels don't flicker.
void main() {
  vec4 sum = vec4(0);
  for (int i = 0; i < 4; ++i) {
    vec3 light = Read(vec2(i & 1, i >> 1) * 2.0 - 1.0);
    sum += vec4(light, 1) / (1.0 + Peak(light));
  }
  outColor = sum / sum.a;
}

#elif defined(PASS_UP) || defined(PASS_UPFINE) || defined(PASS_COMBINE) || defined(PASS_COMBINEFINE)
void main() {
  vec3 glow = ReadCorners(0.5 * _SampleScale);
#if defined(PASS_UPFINE) || defined(PASS_COMBINEFINE)
  glow = (glow + ReadCorners(_SampleScale) + Read(vec2(0))) / 3.0;
#endif
  vec4 base = texture(_BaseTex, vUv);
#if defined(PASS_UP) || defined(PASS_UPFINE)
  outColor = vec4(base.rgb + glow, 1);
#else
  vec3 light = base.rgb * base.rgb + glow * _Intensity * (1.0 + _HUEShift.rgb / 255.0);
  // Tone mapping keeps the hue of what would burn out to white.
  outColor = vec4(sqrt(light / mix(1.0, max(Peak(light), 1.0), _Tonemap)), base.a);
#endif
}

#else
void main() {
  vec3 color = Read(vec2(_Offset));
#if defined(PASS_STEADY) || defined(PASS_STEADYEXPONENTIAL) || defined(PASS_STEADYPOWER)
  color = min(color, max(Read(_Offset + vec2(1, 0)), Read(_Offset + vec2(0, 1))));  // drops lone bright pixels
#endif
  vec3 light = color * color;
  float excess = max(Peak(light) - _Threshold, 0.0);
#if defined(PASS_PREFILTEREXPONENTIAL) || defined(PASS_STEADYEXPONENTIAL)
  excess = 1.0 - exp(-3.0 * excess);
#elif defined(PASS_PREFILTERPOWER) || defined(PASS_STEADYPOWER)
  excess *= excess;
#endif
  outColor = vec4(light * excess / max(Peak(light), 1e-4), 1);
}
#endif
#endif

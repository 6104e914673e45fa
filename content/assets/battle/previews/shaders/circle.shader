// A radius on the ground, for `DrawFilledCircle`. The polygon is enlarged, so that a true circle fits into it.
#define GROWTH 1.14
#include "flat.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

uniform float _Fill = 0.2;
uniform float _RimWidth = 0.22;  // in metres
uniform float _Dashes = 0;       // how many the rim is broken into
uniform float _Ripples = 0;      // the opacity of the rings that run outwards

#ifdef FRAGMENT
vec4 Paint() {
  float share = length(vLocal.xy);
  float inside = (1.0 - share) * length(_ObjectToWorld[0].xyz);
  vec4 paint = vec4(vColor.rgb, 1) * _Fill * (1.0 + 1.6 * exp(-inside));
  float ripple = fract(share * 1.5 - 0.7 * _Time.y);
  float crest = smoothstep(0.7, 0.97, ripple) * (1.0 - smoothstep(0.97, 1.0, ripple));
  paint = Over(paint, mix(vColor.rgb, vec3(1), 0.5), _Ripples * share * crest);

  float turn = atan(vLocal.y, vLocal.x) / 6.2832 + 0.015 * _Time.y;
  float dash = _Dashes > 0.0 ? Fall(0.3, 0.36, abs(fract(turn * _Dashes) - 0.5)) : 1.0;
  float toRim = abs(inside - 0.5 * _RimWidth) - 0.5 * _RimWidth;
  paint = Over(paint * Inside(-inside), INK, 0.35 * dash * Inside(toRim - 0.4 * _RimWidth));
  return Over(paint, mix(vColor.rgb, vec3(1), 0.45), dash * Inside(toRim));
}
#endif

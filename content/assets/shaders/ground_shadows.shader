// Copies the painting of a `Ground` and adds the shadows of scenery: first the share of sunlight, as its opacity, and
// then the dark at the feet of things, in its colours.
#include "cover_part.glsl"
#include "ground_map.glsl"
#include "shadow_map.glsl"
#pragma pass Sun test=off write=off
#pragma pass Feet test=off write=off blend=multiply

uniform sampler2D _MainTex = white;  // the painting
uniform mat4 _GroundToWorld;
uniform float _WaterLevel;

#ifdef FRAGMENT
// The ground goes on beyond its painting with the colours of the border, and would draw out a shadow there.
float FadeAtBorder(float sunlight) {
  vec2 inside = 0.5 - abs(vUv - 0.5);
  return mix(1.0, sunlight, smoothstep(0.0, 0.02, min(inside.x, inside.y)));
}

void main() {
  if (IsBeyondArea()) discard;
  vec2 point = ToGroundPoint(vUv);
  vec4 painting = texture(_MainTex, vUv);
  float level = painting.a > 0.0 ? _WaterLevel : 0.0;
#ifdef PASS_SUN
  vec3 place = ToShadowMap((_GroundToWorld * vec4(point.x, level + 0.1, point.y, 1)).xyz);
  outColor = vec4(painting.rgb, FadeAtBorder(SampleShadowMap(place, 1.5)));
#else
  vec3 place = ToShadowMap((_GroundToWorld * vec4(point.x, level + 0.4, point.y, 1)).xyz);
  float openness = FadeAtBorder(0.5 * (SampleShadowMap(place, 1.0) + SampleShadowMap(place, 2.4)));
  outColor = vec4(vec3(sqrt(mix(0.5, 1.0, openness))), 1);  // colours are squared before they are lit
#endif
}
#endif

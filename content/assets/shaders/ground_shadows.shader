// Copies the painting of a `Ground` and adds the shadows of scenery: first the share of sunlight, as its opacity, and
// then the dark at the feet of things, in its colours.
#include "ground_map.glsl"
#include "shadow_map.glsl"
#pragma pass Sun test=off write=off
#pragma pass Feet test=off write=off blend=multiply

uniform sampler2D _MainTex = white;  // the painting
uniform mat4 _GroundToWorld;
uniform float _WaterLevel;
uniform vec4 _Area;  // the part that is painted, from its least to its greatest texture coordinates

VARYING vec2 vUv;

#ifdef VERTEX
void main() {
  vUv = mix(_Area.xy, _Area.zw, aUv0.xy);
  gl_Position = vec4(vUv * 2.0 - 1.0, 0, 1);
}
#else
void main() {
  if (any(greaterThan(vUv, _Area.zw))) discard;  // the covering triangle is larger
  vec2 point = ToGroundPoint(vUv);
  vec4 painting = texture(_MainTex, vUv);
  float level = painting.a > 0.0 ? _WaterLevel : 0.0;
#ifdef PASS_SUN
  vec3 place = ToShadowMap((_GroundToWorld * vec4(point.x, level + 0.1, point.y, 1)).xyz);
  outColor = vec4(painting.rgb, SampleShadowMap(place, 1.5));
#else
  vec3 place = ToShadowMap((_GroundToWorld * vec4(point.x, level + 0.4, point.y, 1)).xyz);
  float openness = 0.5 * (SampleShadowMap(place, 1.0) + SampleShadowMap(place, 2.4));
  outColor = vec4(vec3(sqrt(mix(0.5, 1.0, openness))), 1);  // colours are squared before they are lit
#endif
}
#endif

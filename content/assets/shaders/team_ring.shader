// The ring and the shadow below a unit. aUv0.xy counts in radii from its middle, and z is 1 for an enemy.
#include "lighting.glsl"
#pragma queue 2400
#pragma pass Main blend=premultiplied write=off

uniform vec4 _ShadowColor = vec4(0.08, 0.19, 0.29, 0.5);

VARYING vec3 vPlace;
VARYING vec4 vColor;

#ifdef VERTEX
void main() {
  vPlace = aUv0.xyz;
  vColor = aColor;
  // It lies on top of grass and corn, through which units wade.
  vec3 toCamera = normalize(_CameraPosition - aPosition);
  gl_Position = _ViewProjection * vec4(aPosition, 1);
  vec4 above = _ViewProjection * vec4(aPosition + 0.7 * toCamera, 1);
  gl_Position.z = above.z / above.w * gl_Position.w;
}
#else
void main() {
  vec2 place = vPlace.xy;
  // An enemy's is a star of two squares.
  vec2 straight = abs(place);
  float star = min(max(straight.x, straight.y), 0.7071 * (straight.x + straight.y)) * 1.14;
  float radius = mix(length(place), star, vPlace.z);
  float soft = fwidth(radius);
  float ring = 1.0 - smoothstep(0.075 - soft, 0.075 + soft, abs(radius - 0.92));
  vec3 ringColor = mix(vColor.rgb, vec3(1), 0.45 - 0.4 * vPlace.z);

  float shadow = _ShadowColor.a * (1.0 - smoothstep(0.35, 1.05, length(place + 0.3 * _SunDirection.xz)));
  outColor = mix(vec4(_ShadowColor.rgb, 1) * shadow, vec4(ringColor, 1), ring) * vColor.a;
}
#endif

// Reads the picture that a `ShadowMap` has drawn.
uniform sampler2DShadow _ShadowMap;
uniform mat4 _WorldToShadow;
uniform vec2 _ShadowTexel;  // the size of its pixels: as a share of the map, and in metres

vec3 ToShadowMap(vec3 position) { return (_WorldToShadow * vec4(position, 1)).xyz * 0.5 + 0.5; }

// From 0 in the shadow to 1 in the light, as the average of four places that many pixels away.
float SampleShadowMap(vec3 place, float blur) {
  if (any(greaterThan(abs(place - 0.5), vec3(0.5)))) return 1.0;
  vec3 along = vec3(0.92, 0.38, 0) * blur * _ShadowTexel.x;
  vec3 across = vec3(-along.y, along.x, 0);
  return 0.25 * (textureLod(_ShadowMap, place + along, 0.0) + textureLod(_ShadowMap, place - along, 0.0) +
                 textureLod(_ShadowMap, place + across, 0.0) + textureLod(_ShadowMap, place - across, 0.0));
}

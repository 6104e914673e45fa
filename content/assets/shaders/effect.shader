// Transparent and unlit: for sprite particles, lines, trails and immediate drawing.
#pragma queue transparent
#pragma keywords SOFT_EDGES  // fades towards both edges of a ribbon, around a brighter core
#pragma keywords BATCHED     // each vertex has its own _Additive and _DepthOffset, in aUv0.zw
#pragma pass Main blend=premultiplied cull=off write=off

uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex = white;
// At 0 it covers what is behind it, and at 1 it only adds light. Pure light loses its colour over sunny ground.
uniform float _Additive = 0;
// Metres towards the camera, without moving on the screen. It keeps a large sprite from cutting into the ground.
uniform float _DepthOffset = 0;

VARYING vec2 vUv;
VARYING vec4 vColor;
VARYING float vCover;

#ifdef VERTEX
void main() {
  vec4 world = _ObjectToWorld * vec4(aPosition, 1);
  gl_Position = _ViewProjection * world;
#ifdef BATCHED
  float additive = aUv0.z, depthOffset = aUv0.w;
#else
  float additive = _Additive, depthOffset = _DepthOffset;
#endif
  if (depthOffset != 0.0) {
    vec3 forward = transpose(_View)[2].xyz;
    float offset = min(depthOffset, 0.5 * abs((_View * world).z));
    vec4 moved = _ViewProjection * vec4(world.xyz - forward * offset, 1);
    if (moved.w > 0.0) gl_Position.z = moved.z / moved.w * gl_Position.w;
  }
  vUv = aUv0.xy;
  vColor = aColor * _Color;
  vCover = 1.0 - additive;
}
#else
void main() {
  vec4 color = vColor;
#ifdef SOFT_EDGES
  float inside = 1.0 - abs(vUv.y * 2.0 - 1.0);
  color.rgb += 0.35 * color.a * smoothstep(0.5, 1.0, inside);
  color.a *= smoothstep(0.0, 0.6, inside);
#endif
  outColor = texture(_MainTex, vUv) * vec4(color.rgb, vCover) * color.a;
}
#endif

// The vertex stage of shaders that cover a part of their target. The triangle is larger, so they discard what is beyond.
uniform vec4 _Area = vec4(0, 0, 1, 1);  // the part, from its least to its greatest texture coordinates

VARYING vec2 vUv;

#ifdef VERTEX
void main() {
  vUv = mix(_Area.xy, _Area.zw, aUv0.xy);
  gl_Position = vec4(vUv * 2.0 - 1.0, 0, 1);
}
#else
bool IsBeyondArea() { return any(greaterThan(vUv, _Area.zw)); }
#endif

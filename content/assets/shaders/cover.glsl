// The vertex stage of shaders that cover their whole target.
VARYING vec2 vUv;

#ifdef VERTEX
void main() {
  gl_Position = vec4(aPosition, 1);
  vUv = aUv0.xy;
}
#endif

// An opaque surface in the colours of its texture and vertices, without light.
uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex = white;

VARYING vec2 vUv;
VARYING vec4 vColor;

#ifdef VERTEX
void main() {
  gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1);
  vUv = aUv0.xy;
  vColor = aColor * _Color;
}
#else
void main() { outColor = vColor * texture(_MainTex, vUv); }
#endif

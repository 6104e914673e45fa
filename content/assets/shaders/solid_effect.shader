// Opaque balls and debris of particle systems. They don't fade, so they should shrink away.

uniform vec4 _Color = vec4(1);
// How far it shines by itself instead of being lit. A particle's opacity scales this, so fire can cool into smoke.
uniform float _Glow = 0;

VARYING vec3 vNormal;
VARYING vec3 vToCamera;
VARYING vec4 vColor;

#ifdef VERTEX
void main() {
  vec4 world = _ObjectToWorld * vec4(aPosition, 1);
  gl_Position = _ViewProjection * world;
  vNormal = mat3(_ObjectToWorld) * aNormal;
  vToCamera = _CameraPosition - world.xyz;
  vColor = aColor * _Color;
}
#else
void main() {
  vec3 normal = normalize(vNormal);
  float facing = max(dot(normal, normalize(vToCamera)), 0.0);
  vec3 surface = vColor.rgb * vColor.rgb;
  vec3 light = mix(vec3(.3,.26,.28), vec3(.36,.43,.62), normal.y*.5+.5)*1.25 + vec3(.98,.8,.5) * smoothstep(-0.05, 0.6, dot(normal, normalize(vec3(-.7,.66,-.25))));
  // Fire is hottest in the middle, and redder at the rim.
  vec3 fire = surface * mix(vec3(1.0, 0.55, 0.4), vec3(1.25), facing) + vColor.rgb * vec3(0.3, 0.55, 0.5) * pow(facing, 4.0);
  vec3 c = mix(surface * light, fire, _Glow * vColor.a);
  outColor = vec4(sqrt(c/(1.+max(c-.8,0.)*.9)), 1);
}
#endif

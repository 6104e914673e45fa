// The pass Main of scenery. It covers much of the screen, so it is lit for each vertex instead of each pixel.
#define IN_THE_WIND
#include "model.glsl"

#ifdef PASS_MAIN
VARYING vec4 vInSun;  // and the fog
#ifdef LIVE_SHADOWS
VARYING vec3 vInShade;
#endif

#ifdef VERTEX
void main() {
  vec3 position = GetPosition(), normal = GetNormal(), paint = GetPaint();
  gl_Position = _ViewProjection * vec4(position, 1);

  vec3 ambient = GetAmbientLight(normal) * 1.1 * aAmbientShare;
  vec3 sun = _SunLight * smoothstep(-0.05, 0.65, dot(normal, _SunDirection)) * mix(0.5, 1.0, aAmbientShare);
  float facingCamera = max(dot(normal, normalize(_CameraPosition - position)), 0.0);
  vec3 glowing = 1.3 * paint + vec3(0.25, 0.3, 0.08) * pow(aGlow * facingCamera, 4.0);
  float glow = min(2.0 * aGlow, 1.0);
  vec4 flash = GetFlash();
  flash.a *= min(2.4 * flash.a, 1.0);  // many weak ones, as of hits, would keep a besieged castle pink
  vec3 inSun = ToScreenColor(mix(paint * (ambient + sun), glowing, glow));
  vInSun = vec4(mix(inSun, flash.rgb, flash.a), GetFog(position));
#ifdef LIVE_SHADOWS
  vInShade = mix(ToScreenColor(mix(paint * ambient, glowing, glow)), flash.rgb, flash.a);
  PrepareLiveShadow(position, normal);
#endif
}
#else
void main() {
  vec3 color = vInSun.rgb;
#ifdef LIVE_SHADOWS
  color = mix(vInShade, color, GetLiveShadow());
#endif
  outColor = ToOutput(AddAtmosphere(color, vInSun.a), vec4(0));
}
#endif
#endif

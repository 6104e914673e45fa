// The passes Main and Outline of units: a hard edge between sun and shade, a pale rim, and a highlight on metal.
#include "model.glsl"
#include "quality.glsl"

uniform float _OutlineWidth = 1.5;  // in pixels of a target that is 720 high
uniform vec4 _UnitHighlight = vec4(0);  // like _Flash, for materials

#ifdef PASS_MAIN
VARYING vec3 vPaint;
VARYING vec3 vNormal;
VARYING vec3 vToCamera;
VARYING vec4 vSurface;  // the share of ambient light, glow, metal and fog
flat VARYING vec4 vFlash;

#ifdef VERTEX
void main() {
  vec3 position = GetPosition();
  gl_Position = _ViewProjection * vec4(position, 1);
  vPaint = GetPaint();
  vFlash = GetFlash();
  vNormal = GetNormal();
  vToCamera = normalize(_CameraPosition - position);
  vSurface = vec4(mix(0.22, 1.0, aAmbientShare), aGlow, aMetal, GetFog(position));
  PrepareLiveShadow(position, vNormal);
}
#else
void main() {
  float openness = vSurface.x, glow = vSurface.y, metal = vSurface.z;
  vec3 normal = normalize(vNormal);
  float facingSun = dot(normal, _SunDirection);
  float facingCamera = max(dot(normal, vToCamera), 0.0);
  // Full shadows would make the faces under hats dull.
  float sunshine = mix(0.25, 1.0, GetLiveShadow()) * smoothstep(0.0, 0.3, facingSun);

  // What faces the camera gets more ambient light, so that a unit can be read with the sun behind it.
  vec3 ambient = GetAmbientLight(normal) * openness * (1.0 + 0.75 * facingCamera);
  vec3 sun = _SunLight * sunshine * mix(0.62, 1.0, facingSun) * mix(0.45, 1.0, openness);
  vec3 light = vPaint * (ambient + sun);

#if QUALITY > 2
  // Metal mirrors a dark ground, a bright sky and the sun.
  vec3 mirrored = reflect(-vToCamera, normal);
  light *= mix(1.0, mix(0.68, 1.23, smoothstep(-0.35, -0.05, mirrored.y)), metal);
  float highlight = smoothstep(0.84, 0.9, dot(mirrored, _SunDirection));
  light += mix(vec3(1), vPaint, 0.7) * _SunLight * (0.8 * metal * sunshine * highlight);
#endif

#if QUALITY > 1
  float atEdge = smoothstep(0.55, 0.85, 1.0 - facingCamera);
  float awayFromSun = smoothstep(-0.4, 0.5, 0.6 * normal.y - dot(normal.xz, _SunDirection.xz));
  light += _RimLight * (0.7 * vPaint + 0.25) * (atEdge * awayFromSun * openness * openness);
#endif

  // What glows has a hot core.
  float core = facingCamera * facingCamera;
  vec3 glowing = 1.15 * vPaint + (0.54 * sqrt(vPaint) + vec3(0.06, 0.1, 0.03)) * core * core;
  outColor = ToOutput(mix(Finish(mix(light, glowing, glow), vSurface.w), _UnitHighlight.rgb, _UnitHighlight.a), vFlash);
}
#endif
#endif

#ifdef PASS_OUTLINE
flat VARYING vec3 vInk;

#ifdef VERTEX
// The back faces, pushed outwards on the screen. They are pushed away from the camera too, which leaves out the lines
// inside the silhouette that would only clutter it.
void main() {
  vec3 position = GetPosition();
  gl_Position = _ViewProjection * vec4(position, 1);
  vInk = 0.2 * _TeamColor.rgb + vec3(0.05, 0.03, 0.1);
  vec4 behind = _ViewProjection * vec4(mix(position, _CameraPosition, -0.007), 1);
  gl_Position.z = behind.z / behind.w * gl_Position.w;

  vec2 outwards = (_ViewProjection * vec4(ToWorld(vec4(aOutlineDirection, 0)), 0)).xy * _TargetSize.xy;
  float pixels = _OutlineWidth * max(_TargetSize.y / 720.0, 0.6);
  gl_Position.xy += outwards / (length(outwards) + 0.01) * pixels * 2.0 * _TargetSize.zw * gl_Position.w;
#if QUALITY == 0
  gl_Position = vec4(2, 2, 2, 1);
#endif
}
#else
void main() { outColor = ToOutput(vInk, vec4(0)); }
#endif
#endif

// Characters and siege engines.
#include "unit.glsl"
#pragma keywords INSTANCED
#pragma pass Silhouette blend=premultiplied test=behind write=off
#pragma pass Main
#pragma pass Outline cull=front
#pragma pass Shadow manual cull=front

// A unit behind a wall or a gate shows through in its team's colour.
#ifdef PASS_SILHOUETTE
const float CLOSE_UP_DISTANCE = 30.0;

VARYING vec3 vColor;

#ifdef VERTEX
void main() {
  // Some of the paint and the light keep a crowd from merging into one blot.
  vColor = mix(_TeamColor.rgb, sqrt(GetPaint()), 0.3) * (0.7 + 0.35 * dot(GetNormal(), _SunDirection));
  // In a close-up it would only show the soles that sink into a pedestal.
  bool isCloseUp = distance(ToWorld(vec4(0, 0, 0, 1)), _CameraPosition) < CLOSE_UP_DISTANCE;
  gl_Position = isCloseUp ? vec4(2, 2, 2, 1) : _ViewProjection * vec4(GetPosition(), 1);
}
#else
void main() { outColor = 0.6 * vec4(vColor, 1); }
#endif
#endif

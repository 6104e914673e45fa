// What the shaders of previews share. They paint their shapes by distances, so these stay sharp at any zoom. Each
// defines `vec4 Paint()`, which returns a premultiplied colour.
#pragma queue transparent

uniform vec4 _Color = vec4(1);

VARYING vec2 vUv;
VARYING vec3 vLocal;
VARYING vec3 vWorld;
VARYING vec4 vColor;

#ifndef GROWTH
#define GROWTH 1.0
#endif

#ifdef VERTEX
void main() {
  vUv = aUv0.xy;
  vLocal = aPosition * GROWTH;
  vWorld = (_ObjectToWorld * vec4(vLocal, 1)).xyz;
  vColor = aColor * _Color;
  gl_Position = _ViewProjection * vec4(vWorld, 1);
}
#else
const vec3 INK = vec3(0.106, 0.078, 0.188);

// 1 where the distance is negative, with an edge of one pixel.
float Inside(float distance) { return clamp(0.5 - distance / max(fwidth(distance), 1e-5), 0.0, 1.0); }

// From 1 at the first value down to 0 at the second.
float Fall(float from, float to, float value) { return 1.0 - smoothstep(from, to, value); }

vec4 Over(vec4 below, vec3 color, float opacity) { return mix(below, vec4(color, 1), opacity); }

// A shape in the vertices' colour with a pale core, inside a dark outline.
vec4 Outlined(float distance, float outline) {
  vec3 fill = mix(vColor.rgb, vec3(1), 0.45 * Fall(-2.0 * outline, 0.0, distance));
  return Over(vec4(INK, 1) * 0.75 * Inside(distance - outline), fill, Inside(distance));
}

vec4 Paint();

void main() { outColor = Paint() * vColor.a; }
#endif

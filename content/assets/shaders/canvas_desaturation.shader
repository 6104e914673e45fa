// A graphic that can be greyed out.
#include "canvas.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

uniform float _Desaturation = 0.0;

#ifdef FRAGMENT
void main() {
  vec4 color = CanvasColor();
  outColor = vec4(mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Desaturation), color.a);
}
#endif

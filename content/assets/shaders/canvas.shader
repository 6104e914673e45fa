// The default of all graphics. With MASK it draws the shape of a mask into the stencil buffer.
#include "canvas.glsl"
#pragma keywords MASK
#pragma pass Main blend=premultiplied cull=off write=off

#ifdef FRAGMENT
void main() {
#ifdef MASK
  if (CanvasShape().a < 0.5) discard;
  outColor = vec4(0);
#else
  outColor = CanvasColor();
#endif
}
#endif

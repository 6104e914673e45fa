// A graphic that shows the blurred scene behind it, tinted by its colour. `PostProcessing` makes that picture.
#include "canvas.glsl"
#pragma pass Main blend=premultiplied cull=off write=off

uniform sampler2D _FrostedGlassTexture = white;

#ifdef FRAGMENT
void main() { outColor = CanvasColor() * vec4(texture(_FrostedGlassTexture, gl_FragCoord.xy * _TargetSize.zw).rgb, 1); }
#endif

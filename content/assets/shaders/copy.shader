// Copies a texture over the whole target.
#include "cover.glsl"
#pragma pass Main test=off write=off

uniform sampler2D _MainTex = white;

#ifdef FRAGMENT
void main() { outColor = texture(_MainTex, vUv); }
#endif

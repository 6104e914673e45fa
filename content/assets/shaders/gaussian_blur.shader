#define WEIGHTS vec3(0.375, 0.25, 0.0625)
#include "blur.glsl"

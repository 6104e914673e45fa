#define WEIGHTS vec3(0.2)
#include "blur.glsl"

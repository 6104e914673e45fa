// Characters and siege engines.
#include "unit.glsl"
#pragma keywords INSTANCED
#pragma pass Main
#pragma pass Outline cull=front
#pragma pass Shadow manual cull=front

// A unit that can be seen through. Its depth is drawn first, so that only its nearest surface shows.
#include "unit.glsl"
#pragma queue transparent
#pragma pass Depth blend=premultiplied
#pragma pass Main blend=premultiplied write=off
#pragma pass Outline blend=premultiplied cull=front

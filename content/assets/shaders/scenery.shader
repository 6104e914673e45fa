// Buildings, plants and rocks.
#include "scenery.glsl"
#pragma pass Main
#pragma pass Shadow manual cull=front
#pragma pass GroundShadow manual

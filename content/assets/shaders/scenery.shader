// Buildings, plants and rocks. A queue of their own saves switching back and forth between them and units.
#include "scenery.glsl"
#pragma queue 2100
#pragma pass Main
#pragma pass Shadow manual cull=front
#pragma pass GroundShadow manual

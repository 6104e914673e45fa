// Buildings, plants and rocks. They are drawn before units, whose silhouettes show through them.
#include "scenery.glsl"
#pragma queue 1900
#pragma pass Main
#pragma pass Shadow manual cull=front
#pragma pass GroundShadow manual

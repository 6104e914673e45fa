// What the textures of a `Ground` hold. The ranges are those of engine/models/ground.cc.
uniform float _GroundSize;

vec2 ToGroundPoint(vec2 uv) { return (uv - 0.5) * _GroundSize; }

// The distance map has metres from the shore in red, from dirt roads in green and from paving in blue.
float ToInlandDistance(float stored) { return mix(-22.0, 10.0, stored); }
float ToRoadDistance(float stored) { return mix(-4.0, 4.0, stored); }

// The painting has colours, and as opacity the distance from the shore up to this many metres out to sea.
const float SURF_WIDTH = 10.0;

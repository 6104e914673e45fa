#include "engine/effects/random_range.h"

#include "engine/assets/codecs.h"

namespace game {

void Codec<RandomRange>::Read(const YamlNode& node, RandomRange& range, AssetReader& reader) {
  Vector2 limits;
  Codec<Vector2>::Read(node, limits, reader);
  if (limits.x > limits.y) node.FailExpecting("the smaller number first");
  range = {limits.x, limits.y};
}

}  // namespace game

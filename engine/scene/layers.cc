/*
 * Translates between layer names, numbers and bit masks, with one list of names for both
 * directions.
 */
#include "engine/scene/layers.h"

#include <optional>

#include "base/text.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

// A name's position is its index, so the order has to match NamedLayer: Effects is 2.
constexpr std::string_view LAYER_NAMES = "Default UI Effects Portrait Hidden";

}  // namespace

std::string_view GetLayerName(int layer) {
  const std::vector<std::string_view> names = Split(LAYER_NAMES, ' ');
  // The cast makes a negative layer huge, so one comparison covers both ends.
  return static_cast<size_t>(layer) < names.size() ? names[static_cast<size_t>(layer)] : "";
}

void Codec<EngineLayer>::Read(const YamlNode& node, EngineLayer& layer, AssetReader&) {
  const std::optional<int> number = ParseNumber<int>(node.AsText());
  if (number && (*number < 0 || *number > 31)) node.FailExpecting("a layer from 0 to 31");
  layer.Index = number ? *number : static_cast<int>(ReadEnumerator(node, LAYER_NAMES));
}

void Codec<LayerMask>::Read(const YamlNode& node, LayerMask& mask, AssetReader& reader) {
  std::vector<EngineLayer> layers;
  Codec<std::vector<EngineLayer>>::Read(node, layers, reader);
  // A mask starts with all bits set. Layers 0 and 2 give 5.
  mask.Bits = 0;
  for (const EngineLayer layer : layers) mask.Bits |= LayerMask::Only(layer.Index).Bits;
}

}  // namespace game

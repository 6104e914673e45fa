#pragma once

#include <cstdint>
#include <string_view>

#include "engine/assets/fields.h"

namespace game {

/// The layers that have names. An object may be on any layer from 0 to 31. No camera draws the hidden one.
enum NamedLayer { DEFAULT_LAYER, UI_LAYER, EFFECTS_LAYER, PORTRAIT_LAYER, HIDDEN_LAYER };

/// Empty for a layer without a name.
std::string_view GetLayerName(int layer);

/// A field that holds one layer. Templates write its name or its number.
struct EngineLayer {
  std::string_view Name() const { return GetLayerName(Index); }

  int Index = DEFAULT_LAYER;
};

/// A set of layers. Templates write a list.
struct LayerMask {
  static LayerMask Only(int layer) { return {1u << (layer & 31)}; }
  bool Contains(int layer) const { return Bits & Only(layer).Bits; }

  uint32_t Bits = ~0u;
};

template <>
struct Codec<EngineLayer> {
  static void Read(const YamlNode& node, EngineLayer& layer, AssetReader& reader);
};

template <>
struct Codec<LayerMask> {
  static void Read(const YamlNode& node, LayerMask& mask, AssetReader& reader);
};

}  // namespace game

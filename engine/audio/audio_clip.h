#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/file_kind.h"
#include "engine/audio/stored_sound.h"

namespace game {

/// A sound that is ready to play, in one or more variants. Its source is a `.sound` file: see synthesis/recipe.h.
class AudioClip final : public Asset {
 public:
  static Owned<Asset> Load(const AssetFile& file);

  int VariantCount() const { return static_cast<int>(variants_.size()); }
  /// Throws if there is no such variant. It is shared, so that it can still fade out after the clip is unloaded.
  const std::shared_ptr<const StoredSound>& Variant(int index) const {
    return variants_.at(static_cast<size_t>(index));
  }

  int SampleCount(int variant = 0) const { return Variant(variant)->SampleCount(); }

 private:
  std::vector<std::shared_ptr<const StoredSound>> variants_;
};

}  // namespace game

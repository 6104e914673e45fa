// How keys look and what they are called, wherever they appear. styles/keys.yaml has the styles:
//
//     keyStyles: styles/keys.yaml
#pragma once

#include <string>

#include "client/toolkit/displays/library_asset.h"
#include "client/toolkit/object_display.h"
#include "engine/canvas/sprite.h"
#include "engine/localization/term.h"
#include "schemas/reward_keys.pb.h"

namespace game {

class DynamicLocalize;

struct KeyStyle : LibraryEntry<core::KeyType> {
  void Describe(Fields& fields);

  /// Such as "key_alpha_name".
  static Term GetName(core::KeyType type);
  static Term GetShortName(core::KeyType type);
  Term Name() const { return GetName(Id); }
  Term ShortName() const { return GetShortName(Id); }

  Ref<Sprite> Icon;
};

/// The key of that id in the game data. Null, with an error in the log, if there is none.
Shared<core::GachaKey> FindKey(const std::string& id);

class KeyStyleLibrary final : public LibraryAsset<KeyStyle> {
 public:
  void Describe(Fields& fields) override;

  /// Null if there is no picture of such a key.
  Ref<Sprite> GetIcon(core::KeyType type) const;
  /// Says where the key comes from, such as "Arena 2". The label stays as it is if the key's event is gone.
  void SetKeyOriginLabel(const core::GachaKey& key, DynamicLocalize& labelToSet) const;

 private:
  // Those of the first two have the variable {NUM}.
  Term keyOriginPve_, keyOriginPvp_;
  Term keyOriginBonusPve_, keyOriginBonusPvp_;
  Term keyOriginTraining_;
  Term keyOriginFree_;
};

}  // namespace game

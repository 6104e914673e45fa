// How keys look and what they are called, wherever they appear. styles/keys.yaml has the styles:
//
//     keyStyles: styles/keys.yaml
#pragma once

#include <string>

#include "client/toolkit/displays/library_asset.h"
#include "engine/canvas/sprite.h"
#include "engine/localization/term.h"
#include "master_data/localized_string.h"
#include "schemas/reward_keys.pb.h"

namespace game {

class DynamicLocalize;
class TimeLocalizations;

struct KeyStyle : LibraryEntry<core::KeyType> {
  void Describe(Fields& fields);

  /// Such as "key_alpha_name".
  static Term GetName(core::KeyType type);
  static Term GetShortName(core::KeyType type);
  Term Name() const { return GetName(Id); }
  Term ShortName() const { return GetShortName(Id); }

  Ref<Sprite> Icon;
};

/// The term with a duration as its variable {TIME}, such as "Next in {TIME}".
LocalizedString TellTime(const std::string& term, const TimeLocalizations& times, int32_t seconds);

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

/*
 * Turns a key's type and origin into what the player sees: localization terms, an icon and a line
 * on where the key comes from. Names are built from the type alone, while icons and most origin
 * terms come from the library asset.
 */
#include "client/menus/keys/key_styles.h"

#include <optional>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/string_extensions.h"
#include "client/toolkit/text/time_localizations.h"
#include "master_data/campaigns.h"
#include "master_data/reward_keys.h"

namespace game {

void KeyStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
}

// Training gives "key_training_name", to which GetShortName adds "_short". Renaming an enum value
// therefore changes the terms that the translations must contain.
Term KeyStyle::GetName(core::KeyType type) { return {"key_" + ToLowerCase(core::KeyType_Name(type)) + "_name"}; }

Term KeyStyle::GetShortName(core::KeyType type) { return {GetName(type).Key + "_short"}; }

LocalizedString TellTime(const std::string& term, const TimeLocalizations& times, int32_t seconds) {
  const LocalizedString time = times.Translate(std::chrono::seconds(seconds));
  LocalizedString text = {term, {{"TIME", time.Term, true}}};
  // The duration is itself a term with variables. They join those of the outer text, or the
  // placeholders within {TIME} would have no values.
  text.Variables.insert(text.Variables.end(), time.Variables.begin(), time.Variables.end());
  return text;
}

void KeyStyleLibrary::Describe(Fields& fields) {
  LibraryAsset::Describe(fields);
  fields.Add("keyOriginPve", keyOriginPve_);
  fields.Add("keyOriginPvp", keyOriginPvp_);
  fields.Add("keyOriginBonusPve", keyOriginBonusPve_);
  fields.Add("keyOriginBonusPvp", keyOriginBonusPvp_);
  fields.Add("keyOriginTraining", keyOriginTraining_);
  fields.Add("keyOriginFree", keyOriginFree_);
}

Ref<Sprite> KeyStyleLibrary::GetIcon(core::KeyType type) const {
  const KeyStyle* style = GetEntry(type);
  return style ? style->Icon : nullptr;
}

void KeyStyleLibrary::SetKeyOriginLabel(const core::GachaKey& key, DynamicLocalize& labelToSet) const {
  // The type is checked before the event, so a training, free or bonus key is described by its
  // type even if it belongs to an event.
  if (key.type() == core::Training) return labelToSet.SetTerm(keyOriginTraining_.Key);
  if (key.type() == core::Free) return labelToSet.SetTerm(keyOriginFree_.Key);
  if (key.type() == core::Bonus) return labelToSet.SetTerm((IsPvE(key) ? keyOriginBonusPve_ : keyOriginBonusPvp_).Key);
  if (IsEvent(key)) {
    const std::optional<Campaign> event = GetEventCampaign(*GetDocument<core::CampaignLibrary>(), key.event());
    if (event) return labelToSet.SetTerm(event->Title());
    return Log::Warning("[KeyStyleLibrary] couldn't find event data for event index: {}", key.event());
  }
  // Ordinary keys are left: a PvE key of campaign 3 gets keyOriginPve_ with NUM 3, the others get
  // keyOriginPvp_ with the number of their arena.
  labelToSet.SetLocalizedString(
      {(IsPvE(key) ? keyOriginPve_ : keyOriginPvp_).Key, {{"NUM", IsPvE(key) ? key.campaign() : key.arena()}}});
}

}  // namespace game

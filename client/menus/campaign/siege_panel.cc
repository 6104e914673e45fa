/*
 * Shows the siege the player has picked: its name, its level and what it may bring. `Show`
 * remembers the siege and spreads the rewards over several `SiegePrize` displays, each of which
 * hides itself when there is nothing to win. `Attack` then sends the remembered siege as an event,
 * so it stands for whatever was shown last.
 */
#include "client/menus/campaign/siege_panel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "client/content/documents.h"
#include "client/player/keys/player_keys.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/localization/number_format.h"
#include "protocol/wealth.h"
#include "schemas/campaigns.pb.h"
#include "simulation/entities/entity_library.h"

namespace game {

void SiegePrize::Describe(Fields& fields) {
  fields.Add("picture", picture_);
  fields.Add("amount", amount_);
}

void SiegePrize::Show(int32_t least, int32_t most) {
  // The upper end decides: from 0 to 5 is still a prize, from 0 to 0 is none.
  Owner().SetActive(most > 0);
  if (least == most) return amount_->SetVariable("NUM", most);
  // 50 and 100 give "50–100", whereas 50 and 50 have already left as the single number.
  amount_->SetVariable("NUM", fmt::format("{}–{}", FormatNumber(least), FormatNumber(most)));
}

void SiegePrize::Show(const Ref<Sprite>& sprite, float chance) {
  Owner().SetActive(chance > 0);
  picture_->SetSprite(sprite);
  // A certain prize reads as a count of one. Otherwise the chance is rounded to whole percent, so
  // 0.256 becomes 26.
  if (chance >= 1) return amount_->SetLocalizedString({"siege_prize_count", {{"NUM", 1}}});
  amount_->SetLocalizedString({"siege_prize_chance", {{"NUM", std::lround(chance * 100)}}});
}

void SiegePanel::Describe(Fields& fields) {
  fields.Add("name", name_);
  fields.Add("description", description_);
  fields.Add("level", level_);
  fields.Add("gold", gold_);
  fields.Add("gems", gems_);
  fields.Add("units", units_);
  fields.Add("unit", unit_);
  fields.Add("anyUnits", anyUnits_);
  fields.Add("key", key_);
  fields.Add("keyStyles", keyStyles_);
  fields.Add("Attack", &SiegePanel::Attack);
}

void SiegePanel::Show(const ZozizNodeDisplay& siege, const core::RewardData& rewards) {
  siege_ = siege.Data().Zoziz;
  name_->SetTerm(siege.Data().Title());
  description_->SetTerm(siege.Data().Description());
  level_->SetVariable("LEVEL", siege.FortressLevel());
  // Gold and gems each get their own span from the same pair.
  const auto [least, most] = GetWealthRange(rewards);
  gold_->Show(least.Gold, most.Gold);
  gems_->Show(least.Gems, most.Gems);
  ShowUnits(rewards);
  ShowKey(rewards);
}

void SiegePanel::Attack() { SelectObjectEvent<int>{siege_}.Send(Owner()); }

void SiegePanel::ShowUnits(const core::RewardData& rewards) {
  const std::vector<std::string> ids = GetUnitIds(rewards);
  // Without any ids the counts in the rewards mean nothing, and zeros hide the prize.
  units_->Show(ids.empty() ? 0 : rewards.minunitscount(), ids.empty() ? 0 : rewards.maxunitscount());
  const auto blueprints = GetDocument<EntityLibrary>();
  // Only a single possible unit can be shown by its portrait. With several, or with one the
  // library doesn't know, `anyUnits_` stands in.
  const Entity* unit = ids.size() == 1 ? blueprints->Get(ids[0]) : nullptr;
  unit_->Owner().SetActive(unit);
  anyUnits_->SetActive(!unit);
  if (unit) unit_->SetData(Shared<Entity>(blueprints, unit));
}

/// The likeliest. If the table's values don't add up to 1, the rest is the chance of no key.
void SiegePanel::ShowKey(const core::RewardData& rewards) {
  float total = 0;
  const core::RewardData::Entry* likeliest = nullptr;
  for (const core::RewardData::Entry& entry : rewards.srewardkeytable()) {
    // Negative values count as nothing in the sum.
    total += std::max(entry.value(), 0.0f);
    // Of equal values the first in the table wins.
    if (!likeliest || entry.value() > likeliest->value()) likeliest = &entry;
  }
  const Shared<core::GachaKey> key = likeliest ? PlayerKeys::GetKey(likeliest->key()) : nullptr;
  // An empty table or an unknown key hides the prize, by way of the chance of 0.
  if (!key) return key_->Show(nullptr, 0);
  // Values of 3 and 1 add up to 4 and give 0.75. Values of 0.5 and 0.3 make only 0.8, so they are
  // divided by 1 and the chance stays 0.5. This also rules out a division by zero.
  key_->Show(keyStyles_->GetIcon(key->type()), likeliest->value() / std::max(total, 1.0f));
}

}  // namespace game

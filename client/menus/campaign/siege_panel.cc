#include "client/menus/campaign/siege_panel.h"

#include "client/content/documents.h"
#include "client/player/keys/player_keys.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "schemas/campaigns.pb.h"
#include "simulation/entities/entity_library.h"

namespace game {

void SiegePrize::Describe(Fields& fields) {
  fields.Add("picture", picture_);
  fields.Add("amount", amount_);
}

void SiegePrize::Show(int32_t amount, const Ref<Sprite>& sprite) {
  Owner().SetActive(amount > 0);
  if (sprite) picture_->SetSprite(sprite);
  amount_->SetVariable("NUM", amount);
}

void SiegePanel::Describe(Fields& fields) {
  fields.Add("name", name_);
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
  level_->SetVariable("LEVEL", siege.FortressLevel());
  gold_->Show(rewards.maxsoftcurrency());
  gems_->Show(rewards.maxhardcurrency());
  ShowUnits(rewards);

  Shared<core::GachaKey> best;
  for (const std::string& id : GetKeyIds(rewards)) {
    const Shared<core::GachaKey> key = PlayerKeys::GetKey(id);
    if (key && (!best || key->type() > best->type())) best = key;
  }
  key_->Show(best ? 1 : 0, best ? keyStyles_->GetIcon(best->type()) : nullptr);
}

void SiegePanel::Attack() { SelectObjectEvent<int>{siege_}.Send(Owner()); }

void SiegePanel::ShowUnits(const core::RewardData& rewards) {
  const std::vector<std::string> ids = GetUnitIds(rewards);
  units_->Show(ids.empty() ? 0 : rewards.maxunitscount());
  const auto blueprints = GetDocument<EntityLibrary>();
  const Entity* unit = ids.size() == 1 ? blueprints->Get(ids[0]) : nullptr;
  unit_->Owner().SetActive(unit);
  anyUnits_->SetActive(!unit);
  if (unit) unit_->SetData(Shared<Entity>(blueprints, unit));
}

}  // namespace game

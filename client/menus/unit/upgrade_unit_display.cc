#include "client/menus/unit/upgrade_unit_display.h"

#include "client/content/documents.h"
#include "client/player/store/purchase_result.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "client/units/item_displays.h"
#include "client/units/unit_progression_display.h"
#include "engine/animation/animator.h"
#include "engine/text/label.h"
#include "master_data/unit_upgrades.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

std::optional<UnitUpgrade> GetNextUpgrade(const Entity* unit) {
  return GetNextUpgrade(unit, GetLevel(unit), GetDocument<core::GameConfig>()->unitupgrades());
}

int32_t GetGold() { return Services::Get<PlayerDataService>().Data().GetWealth().Gold; }

}  // namespace

void UpgradeUnitDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("title", title_);
  fields.Add("gold", gold_);
  fields.Add("catalyst", catalyst_);
  fields.Add("catalysts", catalysts_);
  fields.Add("reason", reason_);
  fields.Add("Upgrade", &UpgradeUnitDisplay::Upgrade);
}

void UpgradeUnitDisplay::OnDataChanged() {
  const UnitProgress progress = GetUnitProgress(data_.get());
  if (progress.Availabillity != UnitAvailabillity::Owned) return Owner().SetActive(false);
  const auto next = GetNextUpgrade(data_.get());
  Owner().SetActive(next.has_value());
  if (!next) return;

  title_->SetTerm(next->RankUp ? "unitinspector_upgrade_rank" : "unitinspector_upgrade_level");
  ShowNumber(*gold_, next->SoftCurrency);
  catalyst_->Owner().SetActive(next->RankUp != nullptr);
  if (next->RankUp) {
    const auto library = GetDocument<EntityLibrary>();
    catalyst_->SetData({library, library->Get(next->RankUp->scatalysttype())});
    ShowNumbers(*catalysts_, "{}/{}", {progress.CurrentCatalysts, progress.RequiredCatalysts});
  }

  const bool isLocked = !progress.HasEnoughXp() || !progress.HasEnoughCatalysts();
  reason_->Owner().SetActive(isLocked);
  TooltipData& reason = *reason_->ContentData();
  if (!progress.HasEnoughXp()) {
    reason.TooltipTextTerm = {"unitinspector_upgrade_noxp"};
    reason.TextVariables = {{"ARG0", progress.RequiredXp - progress.CurrentXp}};
  } else {
    reason.TooltipTextTerm = {"unitinspector_upgrade_nocatalysts"};
    reason.TextVariables = {{"ARG0", progress.RequiredCatalysts - progress.CurrentCatalysts}};
  }
  ShowState(isLocked, GetGold() >= next->SoftCurrency, progress.HasEnoughCatalysts());
}

void UpgradeUnitDisplay::ShowState(bool isLocked, bool hasGold, bool hasCatalysts) {
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool("IsReady", !Services::Get<PlayerDataService>().IsUpgrading());
  animator->SetBool("Locked", isLocked);
  animator->SetBool("LeftContentActive", hasGold);
  animator->SetBool("RightContentActive", hasCatalysts);
}

void UpgradeUnitDisplay::Upgrade() {
  // While the answer to the last upgrade comes in, the gold may be spent although the unit still has its old level.
  if (Services::Get<PlayerDataService>().IsUpgrading()) return;
  const auto next = GetNextUpgrade(data_.get());
  const UnitProgress progress = GetUnitProgress(data_.get());
  if (!next || !progress.HasEnoughXp() || !progress.HasEnoughCatalysts()) return;
  const int32_t missing = next->SoftCurrency - GetGold();
  if (missing <= 0) return RequestUpgrade();
  SendEvent(INSUFFICIENT_SC_OUTPUT, {{PRODUCT, missing}});
}

void UpgradeUnitDisplay::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (inputEvent != CONTINUE_UPGRADE_INPUT || !data_) return;
  if (eventData->Get(PURCHASE_RESULT_PARAMETER, PurchaseResult::Failed) == PurchaseResult::Success) RequestUpgrade();
}

void UpgradeUnitDisplay::RequestUpgrade() {
  Services::Get<PlayerDataService>().UpgradeUnit(data_.get());
  Redraw();
}

}  // namespace game

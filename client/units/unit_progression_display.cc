#include "client/units/unit_progression_display.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/player/campaigns/cached_data_service.h"
#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "master_data/unit_upgrades.h"
#include "schemas/configuration.pb.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

LocalizedString GetCaption(const UnitProgress& progress) {
  const std::string place = progress.UnlockLocation ? progress.UnlockLocation->ToString() : "";
  switch (progress.Availabillity) {
    case UnitAvailabillity::Unavailable:
      return {"unit_progress_unavailable"};
    case UnitAvailabillity::Locked:
      return {"unit_progress_locked", {{"PLACE", place}}};
    case UnitAvailabillity::InPool:
      return {"unit_progress_in_pool", {{"PLACE", place}}};
    case UnitAvailabillity::Owned:
      break;
  }
  if (progress.IsAtMaxLevel()) return {"unit_progress_highest"};
  if (!progress.HasEnoughXp()) {
    return {progress.IsRankUp ? "unit_progress_missing_for_rank" : "unit_progress_missing",
            {{"NUM", progress.RequiredXp - progress.CurrentXp}}};
  }
  if (!progress.HasEnoughCatalysts()) {
    return {"unit_progress_missing_catalysts", {{"NUM", progress.RequiredCatalysts - progress.CurrentCatalysts}}};
  }
  return {progress.IsRankUp ? "unit_progress_ready_for_rank" : "unit_progress_ready"};
}

}  // namespace

UnitProgress GetUnitProgress(const Entity* unit) {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  UnitProgress progress;
  progress.Availabillity = GetUnitAvailabillity(unit);
  progress.UnlockLocation = Services::Get<CachedDataService>().GetUnitUnlockLocation(unit->UID());
  progress.CurrentLevel = GetLevel(unit);
  progress.MaxLevel = GetMaxLevel(unit);
  const Shared<dtos::inventory::Unit> owned = player.GetUnit(unit->UID());
  if (!owned) return progress;

  progress.CurrentXp = owned->xp();
  const auto config = GetDocument<core::GameConfig>();
  const std::optional<UnitUpgrade> next = GetNextUpgrade(unit, progress.CurrentLevel, config->unitupgrades());
  if (!next) return progress;
  progress.RequiredXp = next->Xp;
  if (next->RankUp) {
    const Shared<dtos::inventory::Unit> catalyst = player.GetUnit(next->RankUp->scatalysttype());
    progress.IsRankUp = true;
    progress.CurrentCatalysts = catalyst ? catalyst->xp() : 0;
    progress.RequiredCatalysts = next->RankUp->scatalystcount();
  }
  return progress;
}

void UnitProgressionDisplay::Describe(Fields& fields) {
  fields.Add("caption", caption_);
  fields.Add("bar", bar_);
}

void UnitProgressionDisplay::SetProgress(UnitProgress progress) {
  progress_ = progress;
  Redraw();
}

void UnitProgressionDisplay::SetCurrentXp(int32_t xp) {
  progress_.CurrentXp = xp;
  Redraw();
}

void UnitProgressionDisplay::Redraw() {
  const bool isOwned = progress_.Availabillity == UnitAvailabillity::Owned;
  if (caption_) caption_->SetLocalizedString(GetCaption(progress_));
  if (bar_) {
    bar_->Owner().SetActive(isOwned && progress_.RequiredXp > 0);
    bar_->SetProgress(static_cast<float>(progress_.CurrentXp), static_cast<float>(progress_.RequiredXp));
  }
  const Ref<Animator> animator = GetComponent<Animator>();
  if (!animator) return;
  animator->SetBool("IsUnlockable", progress_.Availabillity != UnitAvailabillity::Unavailable);
  animator->SetBool("IsInPool", progress_.Availabillity == UnitAvailabillity::InPool);
  animator->SetBool("IsInInventory", isOwned);
  animator->SetBool("IsAtMaxLevel", progress_.IsAtMaxLevel());
  animator->SetBool("HasEnoughXp", isOwned && progress_.HasEnoughXp());
  animator->SetBool("HasEnoughCatalysts", progress_.HasEnoughCatalysts());
  animator->SetBool("IsRankUp", progress_.IsRankUp);
}

void UnitProgressionDisplayController::OnDataChanged() {
  if (!data_) return;
  GetComponentInChildren<UnitProgressionDisplay>(Inactive::Include)->SetProgress(GetUnitProgress(data_.get()));
}

}  // namespace game

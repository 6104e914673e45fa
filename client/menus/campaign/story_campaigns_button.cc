#include "client/menus/campaign/story_campaigns_button.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"

namespace game {

void StoryCampaignsButton::Describe(Fields& fields) { fields.Add("campaignProgressText", campaignProgressText_); }

void StoryCampaignsButton::OnStart() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const int32_t id = player.Data().OnGoingCampaign() ? player.Data().OnGoingCampaign()->id() : -1;
  campaignProgressText_->Owner().SetActive(id >= 1);
  campaignProgressText_->SetVariable("NUM", id);
  if (const Ref<Animator> animator = GetComponentInChildren<Animator>()) {
    animator->SetBool(LockableButton::ANIM_LOCKED_KEY, !player.IsPveUnlocked());
    animator->SetBool(AnimatedButton::ANIM_READY_KEY, true);
  }
}

std::optional<ButtonValidator::Error> StoryCampaignsButton::GetValidationError() {
  if (Services::Get<PlayerDataService>().Data().HasArmyWithUnits()) return std::nullopt;
  return Error{"popup_noplayablearmies_pve_title", "popup_noplayablearmies_pve_message", ""};
}

}  // namespace game

#include "client/developer/cheats/campaign_bypass.h"

#include <utility>

#include "client/connection/network_manager_service.h"
#include "client/menus/campaign/base_zoziz_select_screen.h"
#include "schemas/protocol/debug.pb.h"

namespace game {

std::string DebugScreenCheatCampaignBypassProgress::ElementName() const {
  return fmt::format("Campaign Bypass Progress {}", OnOrOff(isActive_));
}

void DebugScreenCheatCampaignBypassProgress::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  IDataInteractor::RegisterDataChannel(std::move(dataChannel));
  FollowProgress(!isActive_);
}

void DebugScreenCheatCampaignBypassProgress::Activate(SceneObject&) {
  isActive_ = !isActive_;
  FollowProgress(!isActive_);
  dtos::inventory::DebugBypassProgress request;
  request.set_enable(isActive_);
  ServerConnection().SendMsg(msgtypes::DebugBypassProgress, request);
}

void DebugScreenCheatCampaignBypassProgress::DeActivate() { FollowProgress(true); }

void DebugScreenCheatCampaignBypassProgress::FollowProgress(bool follows) {
  dataChannel_->Set(BaseZozizSelectScreen::FOLLOW_CAMPAIGN_PROGRESS, follows);
}

}  // namespace game

#pragma once

#include "client/developer/menu/debug_element.h"
#include "client/flow/screen_parts.h"

namespace game {

/// Lets the maps offer every siege. A win out of turn pays like a repeated one, and the progress stays as it is.
class DebugScreenCheatCampaignBypassProgress final : public IDebugElement, public IDataInteractor {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 1; }
  bool IsActivated() const override { return isActive_; }

  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override;
  void Activate(SceneObject& parent) override;
  void DeActivate() override;

 private:
  void FollowProgress(bool follows);

  bool isActive_ = false;
};

}  // namespace game

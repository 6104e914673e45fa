// The popups that the reveal opens between two rewards. They stand below the screen, and open only when it asks.
#pragma once

#include <functional>
#include <string>

#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/toolkit/popups/popup_trigger.h"

namespace game {

class RewardPopupTrigger : public PopupTrigger, public GachaRewardScreen::IUnitRewardHook {
 public:
  bool IsValid() const override { return PopupTrigger::IsValid(); }
  void Trigger(std::function<void()> completionHandler) final;

 protected:
  void OnBecameInactive() override { completionHandler_(); }

 private:
  void OnFrame() final {}

  std::function<void()> completionHandler_;
};

/// For the first unit of a house.
///
///     HouseUnlockedPopupTrigger: {}
class HouseUnlockedPopupTrigger final : public RewardPopupTrigger {
 public:
  bool IsValid() const override;

 private:
  std::string EventName() const override { return "HouseUnlocked"; }
  EventData GetEventData() override;
};

/// For the first catalyst.
///
///     TutorialBehaviourFirstCatalyst: {}
class TutorialBehaviourFirstCatalyst final : public RewardPopupTrigger {
 public:
  bool IsValid() const override { return RewardPopupTrigger::IsValid() && IsFirstCatalyst; }

 private:
  std::string EventName() const override { return "FirstCatalyst"; }
  EventData GetEventData() override;
};

}  // namespace game

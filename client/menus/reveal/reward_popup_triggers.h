// The popups that the reveal opens between two rewards. They stand below the screen, and open only when it asks.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/tutorial/tutorial_step.h"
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

/// For the first unit of a house, if the player can now fill a whole army with units of the listed houses. It opens
/// only while its step of the tutorial is on the screen, and completes that.
///
///     TutorialBehaviourArmyCombination: {canCreateArmyFromHouses: [Will, Entropy]}
class TutorialBehaviourArmyCombination final : public RewardPopupTrigger, public ITutorialStepActivity {
 public:
  static constexpr DataKey<std::vector<core::House>> DATA_HOUSES{"ArmyCombinationHouses"};

  void Describe(Fields& fields) override;
  bool IsValid() const override;
  void Activate(TutorialStep& step) override { step_ = &step; }
  void Deactivate() override { step_ = nullptr; }

 private:
  std::string EventName() const override { return "ArmyCombination"; }
  EventData GetEventData() override;
  void OnBecameInactive() override;
  bool CanCreateNewArmyCombination() const;

  std::vector<core::House> canCreateArmyFromHouses_;
  Ref<TutorialStep> step_;
};

/// On a screen where nothing waits for a key: reveals what the player has got without seeing it, because the game or
/// the connection ended too early.
///
///     UnseenRewardTrigger: {}
class UnseenRewardTrigger final : public PopupTrigger {
  std::string EventName() const override { return "Gacha"; }
  EventData GetEventData() override;
  bool IsValid() const override;
};

/// For a new unit that isn't played like others.
///
///     ShowRewardedUnitHelp: {}
class ShowRewardedUnitHelp final : public RewardPopupTrigger {
 public:
  bool IsValid() const override;

 private:
  std::string EventName() const override { return "ShowUnitHelp"; }
  EventData GetEventData() override;
};

}  // namespace game

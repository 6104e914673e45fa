// The popups that the reveal opens between two rewards. They stand below the screen, and open only when it asks.
#pragma once

#include <functional>
#include <string>
#include <vector>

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

/// One that opens until the player has closed it once. The step of the tutorial beside it remembers that. No launcher
/// starts the step, because a victory can end a chapter, and then only steps that lead to the main menu may start.
class ExplainingPopupTrigger : public RewardPopupTrigger {
 public:
  bool IsValid() const override;

 protected:
  void OnBecameInactive() override;
};

/// For the first catalyst.
///
///     TutorialStep: {stepID: first_catalyst_explained}
///     TutorialBehaviourFirstCatalyst: {}
class TutorialBehaviourFirstCatalyst final : public ExplainingPopupTrigger {
 public:
  bool IsValid() const override;

 private:
  std::string EventName() const override { return "FirstCatalyst"; }
  EventData GetEventData() override;
};

/// For the first unit of one of the listed houses, if the player can now fill a whole army with their units.
///
///     TutorialStep: {stepID: army_combination_explained}
///     TutorialBehaviourArmyCombination: {canCreateArmyFromHouses: [Rage, Spirit]}
class TutorialBehaviourArmyCombination final : public ExplainingPopupTrigger {
 public:
  static constexpr DataKey<std::vector<core::House>> DATA_HOUSES{"ArmyCombinationHouses"};

  void Describe(Fields& fields) override;
  bool IsValid() const override;

 private:
  std::string EventName() const override { return "ArmyCombination"; }
  EventData GetEventData() override;
  bool CanCreateNewArmyCombination() const;

  std::vector<core::House> canCreateArmyFromHouses_;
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

// What has to hold before a step of the tutorial starts. The settings are shown with their defaults. Where `~` is
// mentioned, it means that something doesn't matter.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/tutorial/tutorial_step.h"
#include "engine/assets/optional_value.h"

namespace game {

/// About the active army, and all units that the player owns. The first three can be true, false or `~`.
///
///     TutorialRequirementArmyStatus:
///       {hasAllUnitsAssigned: ~, completeArmy: false, hasUpgradeableUnits: ~, leastCompleteArmies: 0}
class TutorialRequirementArmyStatus final : public SceneComponent, public ITutorialRequirement {
 public:
  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  OptionalValueBool hasAllUnitsAssigned_;  // catalysts don't count
  OptionalValueBool completeArmy_{.IsActive = true};
  OptionalValueBool hasUpgradeableUnits_;
  int leastCompleteArmies_ = 0;  // the others count too
};

/// That this campaign is open, or a later one.
///
///     TutorialRequirementCampaignUnlocked: {campaignIndex: 0}
class TutorialRequirementCampaignUnlocked final : public SceneComponent, public ITutorialRequirement {
 public:
  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  int32_t campaignIndex_ = 0;
};

///     TutorialRequirementChapterStatus:
///       requiredTutorialChapterStates: [{chapterID: upgrade, isDone: true}]
class TutorialRequirementChapterStatus final : public SceneComponent, public ITutorialRequirement {
 public:
  struct RequiredChapterState {
    void Describe(Fields& fields);

    std::string ChapterID;
    bool IsDone = false;
  };

  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  std::vector<RequiredChapterState> requiredTutorialChapterStates_;
};

/// That timed events are open to the player, and that one runs. Each can be true or `~`.
///
///     TutorialRequirementEventsStatus: {eventsAreUnlocked: true, hasOngoingEvent: true}
class TutorialRequirementEventsStatus final : public SceneComponent, public ITutorialRequirement {
 public:
  struct Condition {
    bool IsRequired = true;
  };

  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  Condition eventsAreUnlocked_;
  Condition hasOngoingEvent_;
};

/// How many forges hold a key of that state.
///
///     TutorialRequirementForgeKeys:
///       {requiredKeyState: Any, comparisonType: Equals, comparisonCount: 0, includeFreeKeyForge: false}
class TutorialRequirementForgeKeys final : public SceneComponent, public ITutorialRequirement {
 public:
  enum class KeyState { Any, ReadyToCraft, Crafting, Ready };
  friend constexpr const char* EnumNames(KeyState) { return "Any ReadyToCraft Crafting Ready"; }
  enum class ComparisonType { Equals, LessThan, MoreThan };
  friend constexpr const char* EnumNames(ComparisonType) { return "Equals LessThan MoreThan"; }

  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  KeyState requiredKeyState_ = KeyState::Any;
  ComparisonType comparisonType_ = ComparisonType::Equals;
  int comparisonCount_ = 0;
  bool includeFreeKeyForge_ = false;
};

/// That the player is being led back to the main menu.
///
///     TutorialRequirementReturnToMain: {}
class TutorialRequirementReturnToMain final : public SceneComponent, public ITutorialRequirement {
 public:
  bool IsRequirementMet() override;
};

/// Whether a siege of the story is won.
///
///     TutorialRequirementZozizStatus: {campaignIndex: 0, difficultyIndex: 0, zozizIndex: 0, zozizDone: true}
class TutorialRequirementZozizStatus final : public SceneComponent, public ITutorialRequirement {
 public:
  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  int32_t campaignIndex_ = 0;
  int32_t difficultyIndex_ = 0;
  int32_t zozizIndex_ = 0;
  bool zozizDone_ = true;
};

/// About the unit that the screen's layer shows.
///
///     TutorialRequirementUnitStatus: {hasUpgradeAvailable: true}
class TutorialRequirementUnitStatus final : public SceneComponent, public ITutorialRequirement, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  bool hasUpgradeAvailable_ = true;
};

}  // namespace game

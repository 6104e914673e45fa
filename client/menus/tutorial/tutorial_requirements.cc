/*
 * Answers whether each kind of tutorial requirement holds at the moment it is asked. A
 * TutorialStep goes through the requirements on and below its object and stops at the first that
 * says no, so one failing answer is enough to hold the step back. The classes keep only their
 * settings, which Describe ties to the keys in the scene file. The facts are fetched anew on each
 * call from the player's data, the game's documents, the services or the screen's data, so the
 * same requirement can answer differently a moment later.
 */
#include "client/menus/tutorial/tutorial_requirements.h"

#include <algorithm>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "client/player/events/events_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/player/units/unit_lookups.h"
#include "client/units/unit_data_key.h"
#include "engine/core/clock.h"
#include "protocol/campaign_progress.h"
#include "protocol/countdowns.h"
#include "schemas/configuration.pb.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

LocalPlayerData& Player() { return Services::Get<PlayerDataService>().Data(); }

// Expects a unit that isn't null; both callers sort out missing ones first.
bool HasUpgrade(const Entity* unit) {
  return IsUpgradeAvailable(unit, GetDocument<core::GameConfig>()->unitupgrades());
}

/// Whether an option is off, or has that value.
bool Accepts(const OptionalValueBool& option, bool value) { return !option.IsActive || option.Value == value; }

}  // namespace

// Reads `true` as required and `~` as not required. `false` is an error in the asset, because a
// Condition has no way to ask for the opposite.
template <>
struct Codec<TutorialRequirementEventsStatus::Condition> {
  static void Read(const YamlNode& node, TutorialRequirementEventsStatus::Condition& condition, AssetReader&) {
    condition.IsRequired = !node.IsNull();
    // The null check comes first, so that `~` is never read as a bool.
    if (condition.IsRequired && !node.AsBool()) node.FailExpecting("true, or ~ if it doesn't matter");
  }
};

void TutorialRequirementArmyStatus::Describe(Fields& fields) {
  fields.Add("hasAllUnitsAssigned", hasAllUnitsAssigned_);
  fields.Add("completeArmy", completeArmy_);
  fields.Add("hasUpgradeableUnits", hasUpgradeableUnits_);
  fields.Add("leastCompleteArmies", leastCompleteArmies_);
}

// Every setting has to agree. Without an active army the answer is no, even if all settings are
// `~`.
bool TutorialRequirementArmyStatus::IsRequirementMet() {
  const auto army = Player().ActiveArmy();
  if (!army) {
    Log::Warning("[TutorialRequirementArmyStatus]::IsRequirementMet didn't get the required data");
    return false;
  }
  std::vector<const Entity*> units;
  for (const auto& unit : Player().Units()) {
    const Entity* blueprint = GetDocument<EntityLibrary>()->Get(unit->id());
    // An owned unit that the library doesn't know is left out, so it can neither fail
    // hasAllUnitsAssigned nor satisfy hasUpgradeableUnits.
    if (blueprint) units.push_back(blueprint);
  }
  const auto isAssigned = [&](const Entity* unit) { return IsCatalyst(unit) || army->Contains(unit->UID()); };
  // With no units at all, "all assigned" counts as true and "any upgradeable" as false. The last
  // condition looks at all armies: with completeArmy false and leastCompleteArmies 1, the active
  // army has to be incomplete while another one is complete.
  return Accepts(hasAllUnitsAssigned_, std::ranges::all_of(units, isAssigned)) &&
         Accepts(completeArmy_, army->IsComplete()) &&
         Accepts(hasUpgradeableUnits_, std::ranges::any_of(units, HasUpgrade)) &&
         std::ranges::count_if(Player().Armies(), &PlayerArmy::IsComplete) >= leastCompleteArmies_;
}

void TutorialRequirementCampaignUnlocked::Describe(Fields& fields) { fields.Add("campaignIndex", campaignIndex_); }

bool TutorialRequirementCampaignUnlocked::IsRequirementMet() {
  // With campaignIndex 1 this holds once the highest open campaign is 1, and still does when it is
  // 3.
  return GetHighestUnlockedCampaignId(Player().CampaignProgress()) >= campaignIndex_;
}

void TutorialRequirementChapterStatus::RequiredChapterState::Describe(Fields& fields) {
  fields.Add("chapterID", ChapterID);
  fields.Add("isDone", IsDone);
}

void TutorialRequirementChapterStatus::Describe(Fields& fields) {
  fields.Add("requiredTutorialChapterStates", requiredTutorialChapterStates_);
}

// Each listed chapter has to match its isDone exactly, so `isDone: false` holds only until that
// chapter is done. An empty list holds.
bool TutorialRequirementChapterStatus::IsRequirementMet() {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  return std::ranges::all_of(requiredTutorialChapterStates_, [&](const RequiredChapterState& required) {
    return tutorial.IsChapterDone(required.ChapterID) == required.IsDone;
  });
}

void TutorialRequirementEventsStatus::Describe(Fields& fields) {
  fields.Add("eventsAreUnlocked", eventsAreUnlocked_);
  fields.Add("hasOngoingEvent", hasOngoingEvent_);
}

// A condition set to `~` is passed over; with both at `~` the answer is yes.
bool TutorialRequirementEventsStatus::IsRequirementMet() {
  if (eventsAreUnlocked_.IsRequired && !Services::Get<PlayerDataService>().IsEventsUnlocked()) return false;
  if (!hasOngoingEvent_.IsRequired) return true;
  const auto event = Services::Get<EventsService>().GetDisplayedEvent();
  // An event may be displayed while in another state, so its presence alone isn't enough.
  return event && event->State == EventState::OnGoing;
}

void TutorialRequirementForgeKeys::Describe(Fields& fields) {
  fields.Add("requiredKeyState", requiredKeyState_);
  fields.Add("comparisonType", comparisonType_);
  fields.Add("comparisonCount", comparisonCount_);
  fields.Add("includeFreeKeyForge", includeFreeKeyForge_);
}

// Counts the forges that fit the settings, then compares that count with comparisonCount.
bool TutorialRequirementForgeKeys::IsRequirementMet() {
  const auto fits = [&](const Shared<Received<dtos::inventory::Forge>>& forge) {
    // An empty forge never counts, not even for KeyState::Any, which therefore means any forge
    // with a key in it.
    if (forge->Message.keyid().empty()) return false;
    if (forge->Message.type() == dtos::inventory::Free && !includeFreeKeyForge_) return false;
    switch (requiredKeyState_) {
      case KeyState::ReadyToCraft:
        return IsReadyToCraft(forge->Message);
      case KeyState::Crafting:
        // Crafting and Ready depend on the clock as well as on the forge, so the count can change
        // with time alone.
        return IsCrafting(*forge, Time().UtcNow());
      case KeyState::Ready:
        return IsReadyToUse(*forge, Time().UtcNow());
      default:
        return true;
    }
  };
  const auto count = std::ranges::count_if(Player().Forges(), fits);
  // The count is on the left: MoreThan with 0 needs at least one fitting forge, and LessThan with
  // 2 fails at two. Equals is the default case.
  switch (comparisonType_) {
    case ComparisonType::LessThan:
      return count < comparisonCount_;
    case ComparisonType::MoreThan:
      return count > comparisonCount_;
    default:
      return count == comparisonCount_;
  }
}

bool TutorialRequirementReturnToMain::IsRequirementMet() {
  return Services::Get<TutorialService>().IsReturningToMainMenu();
}

void TutorialRequirementZozizStatus::Describe(Fields& fields) {
  fields.Add("campaignIndex", campaignIndex_);
  fields.Add("difficultyIndex", difficultyIndex_);
  fields.Add("zozizIndex", zozizIndex_);
  fields.Add("zozizDone", zozizDone_);
}

bool TutorialRequirementZozizStatus::IsRequirementMet() {
  const auto& progress = Player().CampaignProgress();
  // Compares rather than just asks, so `zozizDone: false` holds as long as the siege isn't won.
  return IsZozizCompleted(progress, campaignIndex_, difficultyIndex_, zozizIndex_) == zozizDone_;
}

void TutorialRequirementUnitStatus::Describe(Fields& fields) {
  fields.Add("hasUpgradeAvailable", hasUpgradeAvailable_);
}

// Without a unit in the screen's data this is false, even when hasUpgradeAvailable is false.
bool TutorialRequirementUnitStatus::IsRequirementMet() {
  const Shared<Entity> unit = FindData(UNIT_DATA);
  return unit && HasUpgrade(unit.get()) == hasUpgradeAvailable_;
}

}  // namespace game

#pragma once

#include "client/flow/flow_behaviour.h"
#include "client/toolkit/buttons/button_validator.h"
#include "schemas/client/flow/matches.pb.h"

// What decides whether the player may look for a ranked match.

namespace game {

class DynamicLocalize;

/// The main menu's way to ranked matches. It shows the number of the player's arena as {NUM}. Until the player can play
/// there, it sets the bool "Locked" of its animator, and a click says why.
///
///     PvpButton: {pvpProgressText: Arena}
class PvpButton final : public ButtonValidator {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  std::string DefaultOutput() const override { return "Versus"; }
  std::optional<Error> GetValidationError() override;
  void Show();

  Ref<DynamicLocalize> pvpProgressText_;
};

/// At each input, sends "PlayRanked", or one of the other two events with the terms for a popup.
class RankedEntryFlowBehaviour final : public FlowBehaviourOf<::RankedEntryFlowBehaviour> {
 public:
  static constexpr const char* RANKED_MATCH_EVENTNAME = "PlayRanked";
  static constexpr const char* INCOMPLETE_ARMY_EVENTNAME = "IncompleteArmy";
  static constexpr const char* MAINTENANCE_EVENTNAME = "Maintenance";

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
};

}  // namespace game

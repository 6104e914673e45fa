#pragma once

#include <optional>
#include <string>

#include "server/event_progress.h"
#include "server/testers.h"

namespace game::server {

/// The siege that a request is about: the story's, or that of an event. The time when the request came decides what it
/// still counts for.
class PlayedSiege {
 public:
  /// Throws `Refusal` if there is no such siege, or if its event hasn't started.
  PlayedSiege(GameServer& server, const std::string& uid);
  PlayedSiege(const core::CampaignLibrary& library, const EventCalendar& events, const std::string& uid, UtcTime time);

  /// Whether an honest player may know the siege. For an event it is enough that events are unlocked: a win that was
  /// kept on the device can come after the event, or in a later run, in which the player hasn't got as far.
  bool IsUnlocked(const Account& account) const;
  /// Whether a win counts.
  bool IsNext(const Account& account) const;

  /// Whether the account is a tester's who may play it nevertheless. A win then counts as another one.
  bool IsOpenToTester(const Account& account) const { return !isOver_ && BypassesProgress(account); }

  /// Moves on to the next siege if this was the one, and returns what this win pays.
  const core::RewardData& RecordWin(Account& account) const;
  /// Goes back to the first siege of the difficulty, unless that is closed. Earlier wins still count.
  void Restart(Account& account) const;

  void AnswerProgress(Request& request) const;

 private:
  /// Of the siege's difficulty.
  dtos::inventory::Progress GetProgress(const Account& account) const;
  SiegeProgress* EditProgress(Account& account) const;
  Campaign GetCampaign() const;

  const core::CampaignLibrary* library_;
  CampaignIndex index_;
  std::optional<EventRun> run_;  // only of an event
  bool isOver_ = false;          // the run
};

}  // namespace game::server

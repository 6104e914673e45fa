// The timed events. Wins are recorded by the validation.
#include <string>
#include <utility>
#include <vector>

#include "server/event_progress.h"
#include "server/game_server.h"
#include "server/played_siege.h"

namespace game::server {
namespace {

void ResetEvent(Request& request, const dtos::inventory::ResetEvent& reset) {
  const PlayedSiege siege(request.Server(), reset.zozizid());
  Require(siege.IsUnlocked(request.Player()), "The player hasn't unlocked that siege");
  siege.Restart(request.Player());
  siege.AnswerProgress(request);
}

std::vector<std::string> GetRunningIds(const GameServer& server) {
  std::vector<std::string> ids;
  for (const EventRun& run : server.Events()->GetRunning(server.Now())) ids.push_back(run.Id);
  return ids;
}

}  // namespace

void AddEvents(Features& features, GameServer& server) {
  features.OnLogin.push_back(AnswerEventProgress);
  features.OnTick.push_back([&server, running = GetRunningIds(server)]() mutable {
    std::vector<std::string> now = GetRunningIds(server);
    if (std::exchange(running, std::move(now)) != running) server.TellEveryone(AnswerEventProgress);
  });
  features.Handle(msgtypes::ResetEvent, ResetEvent);
}

}  // namespace game::server

// The timed events. Wins are recorded by the validation.
#include <memory>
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

/// Tells those who are online when an event starts or ends.
class EventNews {
 public:
  explicit EventNews(GameServer& server) : server_(server), running_(GetRunningIds()) {}

  void Tick() {
    std::vector<std::string> running = GetRunningIds();
    if (std::exchange(running_, running) != running) waiting_ = server_.OnlinePlayers();
    for (int i = 0; i < PLAYERS_PER_TICK && !waiting_.empty(); ++i) {
      const std::string player = std::move(waiting_.back());
      waiting_.pop_back();
      const Account account = Transaction(server_.Db()).GetAccount(player);
      server_.Push(player, msgtypes::EventProgress, GetEventProgress(account, server_));
    }
  }

 private:
  static constexpr int PLAYERS_PER_TICK = 20;  // their accounts have to be read

  std::vector<std::string> GetRunningIds() const {
    std::vector<std::string> ids;
    for (const EventRun& run : server_.Events()->GetRunning(server_.Now())) ids.push_back(run.Id);
    return ids;
  }

  GameServer& server_;
  std::vector<std::string> running_;
  std::vector<std::string> waiting_;
};

}  // namespace

void AddEvents(Features& features, GameServer& server) {
  features.OnLogin.push_back(AnswerEventProgress);
  features.OnTick.push_back([news = std::make_shared<EventNews>(server)] { news->Tick(); });
  features.Handle(msgtypes::ResetEvent, ResetEvent);
}

}  // namespace game::server

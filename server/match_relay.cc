#include "server/match_relay.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "server/messages.h"

namespace game::server {
namespace {

/// For everything but frames: timeouts, closed connections, and matches that haven't started.
constexpr std::chrono::milliseconds HOUSEKEEPING_INTERVAL(20);

}  // namespace

MatchRelay::MatchRelay(const RelaySettings& settings, const BattleData& data, Clock clock)
    : settings_(settings), data_(data), clock_(std::move(clock)), pool_(settings.Limits, clock_, this) {}

void MatchRelay::Open(std::shared_ptr<RankedMatch> match) {
  const std::lock_guard lock(openedMutex_);
  opened_.push_back(std::move(match));
}

UtcTime::duration MatchRelay::Tick() {
  const UtcTime now = clock_();
  if (now >= nextPoolTick_) {
    nextPoolTick_ = now + HOUSEKEEPING_INTERVAL;
    TakeOpenedMatches();
    pool_.Tick();
  }
  UtcTime next = nextPoolTick_;
  for (auto& [id, room] : rooms_) next = std::min(next, room.Tick(now));
  std::erase_if(rooms_, [](const auto& entry) { return entry.second.IsClosed(); });
  return next - clock_();
}

void MatchRelay::TakeOpenedMatches() {
  std::vector<std::shared_ptr<RankedMatch>> opened;
  {
    const std::lock_guard lock(openedMutex_);
    opened.swap(opened_);
  }
  const UtcTime now = clock_();
  for (const std::shared_ptr<RankedMatch>& match : opened) {
    // A player can be in only one match, so the new one removes them from any older one.
    for (const Seat& seat : match->Ticket().seats()) {
      for (auto& [id, room] : rooms_) room.Remove(seat.player().playerid(), now);
    }
    rooms_.try_emplace(match->Ticket().id(), match, data_, settings_, now);
  }
}

MatchRoom* MatchRelay::FindRoom(const std::string& matchId) {
  const auto found = rooms_.find(matchId);
  return found == rooms_.end() ? nullptr : &found->second;
}

void MatchRelay::OnMessage(Connection& connection, ClientMessage message) {
  const auto member = members_.find(&connection);
  if (member == members_.end()) {
    Require(message.Type == msgtypes::MultiplayerLogin, "A message came before the relay login");
    return LogIn(connection, message.Body);
  }
  MatchRoom* room = FindRoom(member->second.MatchId);
  if (!room) return;
  const size_t seat = member->second.Seat;
  switch (message.Type) {
    case msgtypes::MultiplayerClientReady:
      return room->OnReady(seat, clock_());
    case msgtypes::MultiplayerInput:
      return room->OnInput(seat, ParseUntrusted<core::MultiplayerInput>(message.Body));
    case msgtypes::MultiplayerMatchEnd:
      return room->OnMatchEnd(seat);
    default:
      throw Refusal("The relay doesn't serve this kind of message");
  }
}

void MatchRelay::LogIn(Connection& connection, const std::string& body) {
  TakeOpenedMatches();
  const auto login = ParseUntrusted<dtos::multiplayer::Login>(body);
  MatchRoom* room = FindRoom(login.matchid());
  try {
    Require(room, "There is no such match");
    const size_t seat = room->LogIn(connection, login, clock_());
    // A connection may outlive its match, so without this a player could collect them until the relay is full.
    for (const auto& [older, member] : members_) {
      if (member.PlayerId == login.playerid()) older->Close();
    }
    members_[&connection] = {login.matchid(), seat, login.playerid()};
  } catch (const Refusal& refusal) {
    Log::Warning("[MatchRelay] Refused a login from {}: {}", connection.PeerAddress(), refusal.what());
    dtos::multiplayer::LoginFailed failure;
    if (!room) failure.set_reason(dtos::multiplayer::LoginFailed::MATCH_NOT_FOUND);
    connection.Send(msgtypes::MultiplayerLoginFailed, failure);
    connection.Close();
  }
}

void MatchRelay::OnRemoved(Connection& connection) {
  const auto member = members_.extract(&connection);
  if (!member) return;
  if (MatchRoom* room = FindRoom(member.mapped().MatchId))
    room->OnDisconnected(member.mapped().Seat, connection, clock_());
}

}  // namespace game::server

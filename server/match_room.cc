#include "server/match_room.h"

#include <algorithm>

#include "protocol/relayed_match.h"
#include "server/crypto.h"
#include "server/messages.h"
#include "server/referee.h"
#include "simulation/entities/any_utils.h"
#include "simulation/math/stored_fixed.h"

namespace game::server {
namespace {

namespace multiplayer = dtos::multiplayer;

// A client discards the list of players if it arrives before the step that reads it has begun, so it is repeated.
constexpr std::chrono::seconds ANNOUNCEMENT_INTERVAL(1);
// A history can be large, so logging in over and over mustn't keep the relay busy. Clients wait longer than this
// before they reconnect.
constexpr std::chrono::seconds HISTORY_INTERVAL(2);
// When the relay was held up for less than this, it sends the overdue frames at once.
constexpr std::chrono::seconds STANDSTILL(1);

UtcTime::duration ToDuration(Fixed seconds) {
  return std::chrono::round<UtcTime::duration>(std::chrono::duration<double>(static_cast<double>(seconds)));
}

/// The input with at most `room` commands, and only those that the match would read.
core::MultiplayerInput KeepValidCommands(const core::MultiplayerInput& input, bool isBot, int32_t room) {
  core::MultiplayerInput kept;
  kept.set_frame(input.frame());
  kept.mutable_input()->set_playernumber(input.input().playernumber());
  for (const google::protobuf::Any& command : input.input().scommands()) {
    if (kept.input().scommands_size() == room) break;
    if (ReadCommand(command) && (!isBot || IsAllowedForBots(command))) *kept.mutable_input()->add_scommands() = command;
  }
  return kept;
}

}  // namespace

MatchRoom::MatchRoom(std::shared_ptr<RankedMatch> match, const BattleData& data, const RelaySettings& settings,
                     UtcTime now)
    : match_(std::move(match)),
      data_(data),
      settings_(settings),
      frameDuration_(ToDuration(ToFixed(data.Data().game.sframeduration()))),
      openedAt_(now),
      occupants_(static_cast<size_t>(Ticket().seats_size())) {
  if (match_->HasStarted()) Resume(now);
}

// ---- What players send

size_t MatchRoom::LogIn(Connection& connection, const multiplayer::Login& login, UtcTime now) {
  const auto& seats = Ticket().seats();
  // Comparing digests keeps the time that it takes from revealing the id.
  const auto found = std::ranges::find(seats, Digest(login.sessionid()), &Seat::sessiondigest);
  const auto index = static_cast<size_t>(found - seats.begin());
  Require(found != seats.end() && !occupants_[index].HasLeft && !isClosed_, "The session isn't in the match");
  const Seat& seat = *found;
  Require(login.playerid() == seat.player().playerid(), "The session is somebody else's");
  const core::ZozizPlayer claimed = ParseUntrusted<core::MultiplayerRegister>(login.registerdata()).player();
  CheckPlayer(claimed, seat);

  Occupant& occupant = occupants_[index];
  if (!occupant.Player) {
    occupant.Player = seat.player();
    *occupant.Player->mutable_army() = claimed.army();
  }
  if (occupant.Link) occupant.Link->Drop("the player has logged in to the relay again");
  MarkAbsent(index, now);
  occupant.Link = &connection;
  occupant.IsReady = occupant.IsReceiving = false;
  connection.MarkLoggedIn();
  connection.Send(msgtypes::MultiplayerLoggedIn, multiplayer::LoggedIn());
  return index;
}

void MatchRoom::OnReady(size_t seat, UtcTime now) {
  occupants_[seat].IsReady = true;
  if (!startedAt_ && std::ranges::all_of(occupants_, &Occupant::IsReady)) Start(now);
}

void MatchRoom::OnInput(size_t seat, const core::MultiplayerInput& input) {
  const int32_t number = input.input().playernumber();
  if (number < 0 || number >= std::ssize(players_) || occupants_[seat].HasEnded) return;
  const core::ZozizPlayer& player = players_[static_cast<size_t>(number)];
  if (!player.isbot() && player.playerid() != occupants_[seat].Player->playerid()) return;

  // A late input goes into the next frame. No client can be further ahead than the input delay.
  const int32_t delay = std::max(0, data_.Data().game.inputframedelay());
  PendingFrame& frame = pending_[std::clamp(input.frame(), nextFrame_, nextFrame_ + delay)];
  int32_t& commandCount = frame.CommandCounts[number];
  const core::MultiplayerInput kept =
      KeepValidCommands(input, player.isbot(), PlayerInputProcessor::MAX_COMMANDS_PER_FRAME - commandCount);
  std::string bytes = ProtoUtils::ToBytes(kept);
  const size_t size = bytes.size();
  InputAllowance& allowance = allowances_[static_cast<size_t>(number)];
  if (kept.input().scommands().empty() || size > std::min(allowance.Now, allowance.InMatch)) return;
  if (!frame.Inputs.try_emplace({number, input.frame()}, std::move(bytes)).second) return;
  commandCount += kept.input().scommands_size();
  allowance.Now -= size;
  allowance.InMatch -= size;
}

void MatchRoom::OnMatchEnd(size_t seat) {
  if (startedAt_) occupants_[seat].HasEnded = true;
}

void MatchRoom::OnDisconnected(size_t seat, const Connection& connection, UtcTime now) {
  Occupant& occupant = occupants_[seat];
  if (occupant.Link != &connection) return;
  occupant.Link = nullptr;
  occupant.IsReady = occupant.IsReceiving = false;
  if (!startedAt_) occupant.HasLeft = true;  // a match that hasn't begun waits for nobody
  MarkAbsent(seat, now);
}

void MatchRoom::Remove(const std::string& playerId, UtcTime now) {
  for (size_t seat = 0; seat < occupants_.size(); ++seat) {
    if (Ticket().seats(static_cast<int>(seat)).player().playerid() != playerId) continue;
    occupants_[seat].HasLeft = true;
    if (occupants_[seat].Link) occupants_[seat].Link->Close();
    MarkAbsent(seat, now);
  }
}

// ---- The course of the match

UtcTime MatchRoom::Tick(UtcTime now) {
  if (isClosed_) return UtcTime::max();
  if (!startedAt_) {
    TickBeforeStart(now);
    return UtcTime::max();
  }
  // Nobody could act while the relay stood still, so the match goes on where it stopped.
  const UtcTime::duration delay = now - (*startedAt_ + nextFrame_ * frameDuration_);
  if (delay > STANDSTILL) *startedAt_ += delay;
  if (!IsAnybodyPlaying(now) || now - *startedAt_ > ToDuration(GameModel::MAX_DURATION)) {
    Close();
    return UtcTime::max();
  }
  SendHistories(now);
  while (*startedAt_ + nextFrame_ * frameDuration_ <= now) SendFrame();
  return *startedAt_ + nextFrame_ * frameDuration_;
}

void MatchRoom::Resume(UtcTime now) {
  const RankedMatch::History history = match_->GetHistory();
  dtos::multiplayer::MatchStart frames;
  ProtoUtils::Parse(history.Frames, &frames);
  nextFrame_ = frames.msgs_size();
  startedAt_ = now - nextFrame_ * frameDuration_;
  players_ = history.Players;
  allowances_.resize(players_.size());
  for (size_t seat = 0; seat < occupants_.size(); ++seat) {
    const std::string& playerId = Ticket().seats(static_cast<int>(seat)).player().playerid();
    occupants_[seat].Player = *std::ranges::find(players_, playerId, &core::ZozizPlayer::playerid);
    occupants_[seat].AbsentSince = now;
  }
}

void MatchRoom::TickBeforeStart(UtcTime now) {
  const bool areAllIn = std::ranges::all_of(occupants_, [](const Occupant& each) { return each.Player.has_value(); });
  if (areAllIn && !completeAt_) completeAt_ = now;
  // Whoever comes at the last moment mustn't use up the time that the others need to get ready.
  const bool isLate = now - completeAt_.value_or(openedAt_) >= settings_.StartTimeout;
  for (size_t seat = 0; seat < occupants_.size(); ++seat) {
    const Occupant& occupant = occupants_[seat];
    // Nobody can get ready before all are in.
    const bool isMissing = isLate && !(areAllIn ? occupant.IsReady : occupant.Player.has_value());
    if (occupant.HasLeft || isMissing) match_->AddAbsentee(Ticket().seats(static_cast<int>(seat)).player().playerid());
  }
  if (!match_->GetAbsentees().empty()) return Close();
  if (areAllIn && (!announcedAt_ || now - *announcedAt_ >= ANNOUNCEMENT_INTERVAL)) AnnouncePlayers(now);
}

void MatchRoom::AnnouncePlayers(UtcTime now) {
  announcedAt_ = now;
  multiplayer::PlayersConnected connected;
  for (const Occupant& occupant : occupants_) {
    core::MultiplayerRegister registration;
    *registration.mutable_player() = *occupant.Player;
    connected.add_registerdata(ProtoUtils::ToBytes(registration));
  }
  for (const Occupant& occupant : occupants_) {
    if (occupant.Link && !occupant.IsReady) occupant.Link->Send(msgtypes::MultiplayerPlayersConnected, connected);
  }
}

void MatchRoom::Start(UtcTime now) {
  std::vector<core::ZozizPlayer> joined;
  for (const Occupant& occupant : occupants_) joined.push_back(*occupant.Player);
  players_ = AddBots(data_, Ticket().battleid(), Ticket().variation(), GetMatchSeed(Ticket().id()), std::move(joined));
  std::ranges::sort(players_, {}, &core::ZozizPlayer::playerid);
  allowances_.resize(players_.size());
  match_->Start(players_, data_.Version());
  startedAt_ = now;
  SendHistories(now);
  SendFrame();
}

// The relay doesn't know which frames reached the player before the connection broke, so it sends them all.
void MatchRoom::SendHistories(UtcTime now) {
  for (size_t seat = 0; seat < occupants_.size(); ++seat) {
    Occupant& occupant = occupants_[seat];
    if (!occupant.IsReady || occupant.IsReceiving || now < occupant.NextHistoryAt) continue;
    const std::string frame = MakeFrame(MakePayload(msgtypes::MultiplayerMatchStart, match_->GetHistory().Frames));
    occupant.Link->AllowUnsent(frame.size());
    occupant.Link->SendFrames(frame);
    occupant.IsReceiving = true;
    occupant.NextHistoryAt = now + HISTORY_INTERVAL;
    if (std::exchange(occupant.AbsentSince, std::nullopt)) SendStatus(seat, true);
  }
}

void MatchRoom::SendFrame() {
  multiplayer::MultiplayerFrame frame;
  frame.set_frame(nextFrame_);
  if (auto pending = pending_.extract(nextFrame_)) {
    for (auto& [key, bytes] : pending.mapped().Inputs) frame.add_input(std::move(bytes));
  }
  ++nextFrame_;
  for (InputAllowance& each : allowances_) each.Now = std::min(INPUT_RESERVE, each.Now + INPUT_PER_FRAME);
  match_->AddFrame(frame);
  const std::string bytes = ToFrame(msgtypes::MultiplayerFrame, frame);
  for (const Occupant& occupant : occupants_) {
    if (occupant.IsReceiving && !occupant.HasEnded) occupant.Link->SendFrames(bytes);
  }
}

void MatchRoom::MarkAbsent(size_t seat, UtcTime now) {
  Occupant& occupant = occupants_[seat];
  if (!startedAt_ || occupant.HasEnded || occupant.AbsentSince) return;
  occupant.AbsentSince = now;
  SendStatus(seat, false);
}

void MatchRoom::SendStatus(size_t seat, bool isOnline) {
  multiplayer::MultiplayerStatusChange change;  // without the session id, which would let the opponent take the seat
  change.set_online(isOnline);
  for (size_t other = 0; other < occupants_.size(); ++other) {
    const Occupant& occupant = occupants_[other];
    if (other != seat && occupant.Link && !occupant.HasEnded) {
      occupant.Link->Send(msgtypes::MultiplayerStatusChange, change);
    }
  }
}

bool MatchRoom::IsAnybodyPlaying(UtcTime now) const {
  return std::ranges::any_of(occupants_, [&](const Occupant& each) {
    return !each.HasEnded && !each.HasLeft && (!each.AbsentSince || now - *each.AbsentSince < settings_.AbsenceTimeout);
  });
}

void MatchRoom::Close() {
  isClosed_ = true;
  multiplayer::MatchStartTimeout timeout;
  timeout.set_reason(multiplayer::MatchStartTimeout::PLAYERS_NOT_PRESENT);
  for (const Occupant& occupant : occupants_) {
    // A client that has ended the match closes its connection itself, as it goes on to the result.
    if (occupant.HasEnded || !occupant.Link) continue;
    if (!startedAt_) occupant.Link->Send(msgtypes::MultiplayerMatchStartTimeout, timeout);
    occupant.Link->Close();
  }
  match_->Close();
}

}  // namespace game::server

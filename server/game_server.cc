#include "server/game_server.h"

#include <exception>
#include <utility>

#include "base/log.h"
#include "base/scope_exit.h"
#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "server/crypto.h"
#include "server/inventory.h"
#include "server/public_profile.h"
#include "server/testers.h"

namespace game::server {
namespace {

using dtos::account::Notification;

constexpr std::chrono::minutes LAST_MAINTENANCE_NOTICE(5);
constexpr std::pair<std::chrono::minutes, Notification::NotificationType> MAINTENANCE_NOTICES[] = {
    {LAST_MAINTENANCE_NOTICE, Notification::NOTIFICATION_MAINTENANCE_5_MIN},
    {std::chrono::minutes(15), Notification::NOTIFICATION_MAINTENANCE_15_MIN},
    {std::chrono::minutes(30), Notification::NOTIFICATION_MAINTENANCE_30_MIN},
    {std::chrono::minutes(60), Notification::NOTIFICATION_MAINTENANCE_60_MIN}};

/// Sends the answers, and after them the acknowledgement.
void Acknowledge(Connection& connection, const std::string& answers, uint32_t messageId) {
  dtos::listener::Ack ack;
  ack.set_id(static_cast<int32_t>(messageId));
  connection.SendFrames(answers + ToFrame(msgtypes::Ack, ack));
}

void Disconnect(Connection& connection, dtos::listener::DisconnectReason reason) {
  dtos::listener::DisconnectPlayer notice;
  notice.set_reason(reason);
  connection.Send(msgtypes::DisconnectPlayer, notice);
  connection.Close();
}

std::string MakeServiceError(const std::string& text) {
  dtos::listener::ServiceError error;
  error.set_msg(text);
  return ToFrame(msgtypes::ServiceError, error);
}

std::string MakeLoginFailure(dtos::account::LoginFailed::Reason reason) {
  dtos::account::LoginFailed failure;
  failure.set_reason(reason);
  return ToFrame(msgtypes::LoginFailed, failure);
}

/// Whether message id `a` was given after `b`. Ids wrap around at 16 bits.
bool IsLaterId(uint32_t a, uint32_t b) { return static_cast<int16_t>(a - b) > 0; }

}  // namespace

GameServer::GameServer(Dependencies dependencies)
    : dependencies_(std::move(dependencies)),
      random_(dependencies_.RandomBits),
      tokens_(Db(), random_),
      matches_(*this),
      events_(std::make_shared<EventCalendar>(Data().scheduledEvents, Data().campaigns)),
      pool_(Settings().Limits, dependencies_.SteadyNow, this),
      registrations_(Settings().MaxRegistrationsPerHour, std::chrono::hours(1)),
      today_(std::chrono::floor<std::chrono::days>(Now())) {
  Transaction::CreateTables(Db());
  AddFeatures(features_, *this);
}

void GameServer::Tick() {
  pool_.Tick();
  if (maintenanceStart_) AnnounceMaintenance();
  try {
    matches_.Tick();
    BeginDay();
    for (const auto& tick : features_.OnTick) tick();
    TellNews();
  } catch (const std::exception& error) {
    Log::Error("[GameServer] {}", error.what());
  }
}

void GameServer::BeginDay() {
  const auto today = std::chrono::floor<std::chrono::days>(Now());
  if (std::exchange(today_, today) == today) return;
  TellEveryone([this](Request& request) {
    for (const auto& push : features_.OnMidnight) push(request);
  });
}

void GameServer::TellEveryone(std::function<void(Request&)> news) {
  Announcement& announcement = announcements_.emplace_back(std::move(news));
  for (const auto& [playerId, session] : players_) announcement.Players.push_back(playerId);
}

void GameServer::Tell(const std::string& playerId, std::function<void(Request&)> news) {
  announcements_.emplace_back(std::move(news)).Players.push_back(playerId);
}

void GameServer::TellNews() {
  constexpr int PLAYERS_PER_TICK = 10;
  for (int i = 0; i < PLAYERS_PER_TICK && !announcements_.empty(); ++i) {
    Announcement& next = announcements_.front();
    if (next.Players.empty()) {
      announcements_.pop_front();
      continue;
    }
    const Session* session = FindSession(next.Players.back());
    next.Players.pop_back();
    if (!session) continue;
    Request request(*this, Db(), session->Player);
    next.News(request);
    request.Changes().Commit();
    session->Link->SendFrames(request.answers_);
    Send(request.pushes_);
  }
}

std::optional<std::string> GameServer::GetPublicProfile(const std::string& address, const std::string& playerId) {
  const ScopeExit count([&, start = SteadyNow()] { pool_.CountWork(address, start); });
  try {
    return MakePublicProfile(Db(), Data(), playerId);
  } catch (const std::exception& error) {
    Log::Error("[GameServer] {}", error.what());
    return std::nullopt;
  }
}

void GameServer::EditAccount(const std::string& playerId, const std::function<void(Account&)>& edit) {
  Transaction transaction(Db());
  edit(transaction.GetAccount(playerId));
  transaction.Commit();
}

// ---- Sessions

GameServer::Session* GameServer::FindSession(const std::string& playerId) const {
  const auto found = players_.find(playerId);
  return found != players_.end() && found->second->Link->IsOpen() ? found->second : nullptr;
}

uint64_t GameServer::GetSessionNumber(const std::string& playerId) const {
  const Session* session = FindSession(playerId);
  return session ? session->Number : 0;
}

void GameServer::Push(const std::string& playerId, msgtypes::MsgType type, const google::protobuf::Message& body) {
  if (Db().IsInTransaction()) throw std::logic_error("[GameServer] A push must wait for the commit");
  Send({{playerId, ToFrame(type, body)}});
}

void GameServer::Send(const Request::Pushes& pushes) {
  for (const auto& [playerId, frame] : pushes) {
    if (const Session* session = FindSession(playerId)) session->Link->SendFrames(frame);
  }
}

void GameServer::OnMessage(Connection& connection, ClientMessage message) {
  Session& session = sessions_[&connection];
  session.Link = &connection;
  if (session.Number != 0) return Serve(session, std::move(message));
  if (maintenanceStart_ && SteadyNow() >= *maintenanceStart_) {
    return Disconnect(connection, dtos::listener::MAINTENANCE);
  }
  if (message.Type == msgtypes::Register) return Register(session, message);
  Require(message.Type == msgtypes::Login, "A request came before the login");
  LogIn(session, message);
}

void GameServer::OnRemoved(Connection& connection) {
  const auto found = sessions_.find(&connection);
  if (found == sessions_.end()) return;
  Session& session = found->second;
  session.Stop.request_stop();
  const auto player = players_.find(session.Player.PlayerId);
  if (player != players_.end() && player->second == &session) players_.erase(player);
  sessions_.erase(found);
}

// ---- Registration and login

void GameServer::Register(Session& session, const ClientMessage& message) {
  Require(!std::exchange(session.HasRegistered, true), "A connection can register only one account");
  const auto registration = ParseUntrusted<dtos::account::Register>(message.Body);
  if (!registrations_.Use(session.Link->PeerAddress(), SteadyNow())) {
    return Acknowledge(*session.Link, ToFrame(msgtypes::RegisterFailed, dtos::account::RegisterFailed()), message.Id);
  }
  // Players are numbered in the order of their ids. Digits come before "bot_", so a bot always has the second side.
  const std::string playerId = random_.Text(20, "0123456789");
  Request request(*this, Db(), {playerId, "", session.Link->PeerAddress()});
  request.Changes().CreateAccount(playerId).set_name(registration.name());
  for (const auto& fill : features_.OnRegister) fill(request);

  dtos::account::Registered registered;
  registered.set_player(playerId);
  registered.set_authid(tokens_.Issue(playerId));
  request.Changes().Commit();
  Log::Info("[GameServer] Player {} registered", playerId);
  Acknowledge(*session.Link, ToFrame(msgtypes::Registered, registered), message.Id);
}

bool GameServer::IsOvertaken(const Session& session, const std::string& token) {
  const std::optional<std::string> playerId = tokens_.Use(token);
  const Session* current = playerId ? FindSession(*playerId) : nullptr;
  return current && current->Player.Token == token && current->Link->OpenedAt() > session.Link->OpenedAt();
}

void GameServer::LogIn(Session& session, const ClientMessage& message) {
  const auto login = ParseUntrusted<dtos::account::Login>(message.Body);
  if (IsOvertaken(session, login.authtoken())) return session.Link->Drop("its device has a newer connection");
  session.NewestId = message.Id;
  const std::string answers = AnswerLogin(session, login);
  if (const std::string& playerId = session.Player.PlayerId; !playerId.empty()) {
    if (Session* older = FindSession(playerId)) Disconnect(*older->Link, dtos::listener::DUPLICATE_PLAYER);
    players_[playerId] = &session;
    session.Number = ++loginCount_;
    session.Link->MarkLoggedIn();
    Log::Info("[GameServer] Player {} logged in from {}", playerId, session.Player.Address);
  }
  Acknowledge(*session.Link, answers, message.Id);
}

std::string GameServer::AnswerLogin(Session& session, const dtos::account::Login& login) {
  const std::string& token = login.authtoken();
  const std::optional<std::string> playerId = tokens_.Use(token);
  if (!playerId) return MakeLoginFailure(dtos::account::LoginFailed::AUTHTOKEN_REVOKED);
  Request request(*this, Db(), {*playerId, token, session.Link->PeerAddress()});
  const Account& account = request.Player();
  if (HasTag(account, BANNED_TAG)) return MakeLoginFailure(dtos::account::LoginFailed::PLAYERBANNED);
  UpdateTesterTag(request, login.testerkey());
  ForgetRequestsOfEarlierRuns(token, session.NewestId);
  for (const auto& give : features_.BeforeLogin) give(request);

  dtos::account::LoggedIn loggedIn;
  loggedIn.set_configurationversion(ConfigurationVersion());
  loggedIn.set_assetsroot(Settings().AssetsRoot);
  loggedIn.set_profileurl(Settings().ProfileUrl);
  loggedIn.set_playerid(account.id());
  loggedIn.set_username(account.name());
  loggedIn.set_timesnamechanged(account.timesnamechanged());
  *loggedIn.mutable_tags() = account.tags();
  loggedIn.set_servertime(ToEpochSeconds(Now()));
  request.Answer(msgtypes::LoggedIn, loggedIn);
  for (const auto& push : features_.OnLogin) push(request);
  request.Changes().Commit();
  Send(request.pushes_);
  session.Player = request.From();
  return request.answers_ + maintenanceNotice_;
}

// A client's message ids keep rising across reconnects, but start from zero when the app restarts. A login id that
// hasn't risen therefore means a restart, after which a new request may have the id and the body of the stored one.
void GameServer::ForgetRequestsOfEarlierRuns(const std::string& token, uint16_t loginId) {
  const std::optional<AnsweredRequest> last = tokens_.GetLastRequest(token);
  if (last && !IsLaterId(loginId, last->newestid())) tokens_.ForgetLastRequest(token);
}

// ---- Requests

void GameServer::Serve(Session& session, ClientMessage message) {
  if (IsLaterId(message.Id, session.NewestId)) session.NewestId = message.Id;
  AnsweredRequest record;
  record.set_id(message.Id);
  record.set_newestid(session.NewestId);
  record.set_digest(ToText(message.Type) + Digest(message.Body));
  const auto found = features_.Handlers.find(message.Type);
  // A client has one unacknowledged request at a time, which it sends again right after the next login.
  if (!std::exchange(session.HasAsked, true)) {
    const std::optional<AnsweredRequest> last = tokens_.GetLastRequest(session.Player.Token);
    if (last && last->id() == record.id() && last->digest() == record.digest()) {
      return Run(session, std::move(record), 0, [&](Request& request) {
        // They may be hours old. Countdowns have run on since, and others may have changed something.
        request.answers_ = last->answers();
        for (const auto& push : features_.OnLogin) push(request);
      });
    }
  }
  Run(session, std::move(record), message.Body.size(), [&](Request& request) {
    if (found == features_.Handlers.end()) throw Refusal("The server doesn't serve " + ToText(message.Type));
    Require(message.Body.size() <= found->second.MaxSize, "The message is too large");
    found->second.Run(request, std::move(message.Body));
  });
}

void GameServer::Run(Session& session, AnsweredRequest record, size_t size, const Request::Continuation& step) {
  Request::Pushes pushes;
  try {
    Request request(*this, Db(), session.Player);
    step(request);
    if (request.deferred_) return Defer(session, std::move(record), size, std::move(request.deferred_));
    record.set_answers(std::move(request.answers_));
    // What has changed nothing needn't be stored: it can be answered anew.
    if (request.Changes().Save()) tokens_.SetLastRequest(session.Player.Token, record);
    request.Changes().Commit();
    pushes = std::move(request.pushes_);
  } catch (const DatabaseError& error) {
    // Without an acknowledgement, the client reconnects and tries again.
    return session.Link->Drop(error.what());
  } catch (const Refusal& refusal) {
    // A refusal changes nothing, so it needn't be stored: the same request would get it again.
    // An honest client ends its session after the first one. A line for each of thousands a second would fill the disk.
    if (!std::exchange(session.WasRefused, true)) {
      Log::Warning("[GameServer] Refused a request of player {}: {}", session.Player.PlayerId, refusal.what());
    }
    record.set_answers(MakeServiceError(refusal.what()));
  } catch (const std::exception& error) {
    Log::Error("[GameServer] A request of player {} failed: {}", session.Player.PlayerId, error.what());
    record.set_answers(MakeServiceError("The request failed"));
  }
  Acknowledge(*session.Link, record.answers(), record.id());
  Send(pushes);
}

void GameServer::Defer(Session& session, AnsweredRequest record, size_t size, Request::SlowWork work) {
  session.Link->Pause(size);
  session.Work = std::make_shared<Request::SlowWork>(std::move(work));
  const auto finish = [this, playerId = session.Player.PlayerId, number = session.Number, record = std::move(record),
                       size](const Request::Continuation& continuation) {
    Session* current = FindSession(playerId);
    if (!current || current->Number != number) return;
    current->Work.reset();
    Run(*current, record, size, continuation);
    if (!current->Work) current->Link->Resume();
  };
  Executor().Run(session.Player.Address, [finish, weak = std::weak_ptr(session.Work), stop = session.Stop.get_token()] {
    Request::Continuation continuation;
    try {
      if (const auto slowWork = weak.lock()) continuation = (*slowWork)(stop);
    } catch (...) {
      continuation = [error = std::current_exception()](Request&) { std::rethrow_exception(error); };
    }
    return [finish, continuation = std::move(continuation)] { finish(continuation); };
  });
}

// ---- Maintenance

void GameServer::ScheduleMaintenance(UtcTime start) {
  maintenanceStart_ = SteadyNow() + (start - Now());  // somebody may set the system's clock before it, or during it
  AnnounceMaintenance();
}

bool GameServer::IsMaintenanceNear() const {
  return maintenanceStart_ && *maintenanceStart_ - SteadyNow() <= LAST_MAINTENANCE_NOTICE;
}

void GameServer::AnnounceMaintenance() {
  const UtcTime::duration timeLeft = *maintenanceStart_ - SteadyNow();
  if (timeLeft <= UtcTime::duration::zero()) {
    dependencies_.Content.StartMaintenance();
    for (Connection& connection : pool_.Connections()) Disconnect(connection, dtos::listener::MAINTENANCE);
    return;
  }
  for (const auto& [lead, type] : MAINTENANCE_NOTICES) {
    if (timeLeft > lead) continue;
    Notification notice;
    notice.set_type(type);
    const std::string frame = ToFrame(msgtypes::Notification, notice);
    if (std::exchange(maintenanceNotice_, frame) == frame) return;
    for (const auto& [playerId, session] : players_) session->Link->SendFrames(frame);
    return;
  }
}

}  // namespace game::server

// Speaks the protocol of the game server or the relay over any link, one step at a time, as a test tells it to.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "protocol/armies.h"
#include "protocol/frames.h"
#include "protocol/link.h"
#include "protocol/message_kinds.h"
#include "protocol/network_message.h"
#include "schemas/input.pb.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "schemas/protocol/matchmaking.pb.h"
#include "simulation/entities/any_utils.h"

namespace game::server {

using Kinds = std::vector<msgtypes::MsgType>;

inline std::string MakeClientFrame(uint16_t id, msgtypes::MsgType type, std::string_view body) {
  return MakeFrame(std::string{static_cast<char>(id & 0xFF), static_cast<char>(id >> 8)} + MakePayload(type, body));
}

class TestClient final : private ILinkListener {
 public:
  /// Lets the network run until the condition holds. Returns false if it gives up.
  using Wait = std::function<bool(const std::function<bool()>& isDone)>;

  explicit TestClient(Wait wait) : wait_(std::move(wait)) {}
  TestClient(const TestClient&) = delete;
  TestClient& operator=(const TestClient&) = delete;

  std::string Token;
  std::string PlayerId;
  uint16_t NextId = 0;
  /// Since the last `Ask` began, without acknowledgements and relayed frames.
  Kinds Received;
  /// All relayed frames so far. The first one of each number counts.
  std::map<int32_t, dtos::multiplayer::MultiplayerFrame> Frames;
  std::function<void(const NetworkMessage&)> OnMessage;

  // ---- The link

  void Connect(std::unique_ptr<ILink> link) {
    link_ = std::move(link);
    reader_.Clear();
    link_->Listen(this);
  }
  void Disconnect() { link_.reset(); }
  bool IsConnected() const { return link_ != nullptr; }
  void Write(std::string_view bytes) {
    if (link_) link_->Write(bytes);
  }

  // ---- Messages

  /// Sends with the next id, without waiting.
  void Send(msgtypes::MsgType type, const google::protobuf::Message& body) {
    SendBytes(type, ProtoUtils::ToBytes(body));
  }
  void SendBytes(msgtypes::MsgType type, std::string_view body) {
    const uint16_t id = NextId++;
    Sent sent{id, MakeClientFrame(id, type, body)};
    if (type != msgtypes::Register && type != msgtypes::Login && type != msgtypes::Ping) request_ = sent;
    Transmit(sent);
  }

  /// Waits for the acknowledgement of what was sent last, or for the link to close. Returns `Received`.
  Kinds AwaitAck() {
    WaitFor([&] { return isAcknowledged_ || !link_; });
    return Received;
  }
  bool IsAcknowledged() const { return isAcknowledged_; }

  /// Sends a request, and returns the kinds of the messages that came before its acknowledgement.
  Kinds Ask(msgtypes::MsgType type, const google::protobuf::Message& body) {
    Received.clear();
    Send(type, body);
    return AwaitAck();
  }
  /// The same for the latest request, under its old id.
  Kinds AskAgain() {
    Received.clear();
    Transmit(request_);
    return AwaitAck();
  }

  /// Waits until `Received` has the kind, and takes it out.
  void Await(msgtypes::MsgType type) {
    WaitFor([&] { return Has(type); });
    std::erase(Received, type);
  }
  bool Has(msgtypes::MsgType type) const { return std::ranges::count(Received, type) > 0; }
  void WaitFor(const std::function<bool()>& isDone) {
    if (!wait_(isDone)) throw std::runtime_error("[TestClient] Waited in vain");
  }

  /// The latest message of that class.
  template <class Body>
  Body Last() const {
    const auto found = latest_.find(Body::descriptor());
    if (found == latest_.end()) throw std::runtime_error("[TestClient] No " + Body::descriptor()->name() + " has come");
    return found->second.template As<Body>();
  }

  // ---- Common steps

  /// Registers first if there is no token. Returns what came in answer to the login.
  Kinds LogIn(const std::string& name = "red lion") {
    if (Token.empty()) {
      dtos::account::Register registration;
      registration.set_name(name);
      Ask(msgtypes::Register, registration);
    }
    dtos::account::Login login;
    login.set_authtoken(Token);
    return Ask(msgtypes::Login, login);
  }

  std::string ConfigurationVersion() const { return Last<dtos::account::LoggedIn>().configurationversion(); }

  /// Level 0 if the player doesn't own it.
  dtos::inventory::Unit GetUnit(const std::string& id) const {
    const auto units = Last<dtos::inventory::Units>();
    const auto found = std::ranges::find(units.units(), id, &dtos::inventory::Unit::id);
    return found != units.units().end() ? *found : dtos::inventory::Unit();
  }

  /// The player with their first army, as they go into a match.
  core::ZozizPlayer AsPlayer() const {
    core::ZozizPlayer player;
    player.set_playerid(PlayerId);
    *player.mutable_army() = MakePlayableArmy(Last<dtos::inventory::Armies>().armies(0),
                                              [&](const std::string& id) { return GetUnit(id).level(); });
    return player;
  }

  /// For the match that was found last.
  dtos::multiplayer::Login MakeRelayLogin(const core::ZozizPlayer& player) const {
    const auto found = Last<dtos::matchmake::PvPMatchData>();
    core::MultiplayerRegister registration;
    *registration.mutable_player() = player;
    dtos::multiplayer::Login login;
    login.set_matchid(found.matchid());
    login.set_sessionid(found.sessionid());
    login.set_playerid(PlayerId);
    login.set_registerdata(ProtoUtils::ToBytes(registration));
    return login;
  }

 private:
  struct Sent {
    uint16_t Id = 0;
    std::string Frame;
  };

  void Transmit(const Sent& sent) {
    awaitedId_ = sent.Id;
    isAcknowledged_ = false;
    Write(sent.Frame);
  }

  void OnBytes(std::string_view bytes) override {
    reader_.Append(bytes);
    while (const std::optional<std::string> payload = reader_.Next()) Take(NetworkMessage::Deserialize(*payload, {}));
  }
  void OnClosed() override { link_.reset(); }

  void Take(NetworkMessage message) {
    if (OnMessage) OnMessage(message);
    if (message.msgType == msgtypes::Ack) {
      if (message.As<dtos::listener::Ack>().id() == awaitedId_) isAcknowledged_ = true;
      return;
    }
    if (message.msgType == msgtypes::MultiplayerFrame) {
      const auto& frame = message.As<dtos::multiplayer::MultiplayerFrame>();
      Frames.try_emplace(frame.frame(), frame);
      return;
    }
    if (message.msgType == msgtypes::MultiplayerMatchStart) {
      for (const auto& frame : message.As<dtos::multiplayer::MatchStart>().msgs())
        Frames.try_emplace(frame.frame(), frame);
    }
    if (message.msgType == msgtypes::Registered) Token = message.As<dtos::account::Registered>().authid();
    if (message.msgType == msgtypes::LoggedIn) PlayerId = message.As<dtos::account::LoggedIn>().playerid();
    Received.push_back(message.msgType);
    const google::protobuf::Descriptor* type = message.data->GetDescriptor();
    latest_.insert_or_assign(type, std::move(message));
  }

  Wait wait_;
  std::unique_ptr<ILink> link_;
  FrameReader reader_;
  Sent request_;
  uint16_t awaitedId_ = 0;
  bool isAcknowledged_ = false;
  std::map<const google::protobuf::Descriptor*, NetworkMessage> latest_;
};

}  // namespace game::server

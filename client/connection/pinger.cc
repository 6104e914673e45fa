#include "client/connection/pinger.h"

#include "client/connection/network_connection.h"
#include "engine/app/app.h"
#include "engine/app/routine_runner.h"
#include "schemas/protocol/connection.pb.h"

namespace game {

Pinger::Pinger(NetworkConnection& connection) : networkConnection_(connection) {
  App::Current().PauseChanged.Subscribe<&Pinger::OnApplicationPause>(this);
  connection.Subscribe<&Pinger::PingPongReceived>(msgtypes::Pong, this);
  connection.ConnectionOpened.Subscribe<&Pinger::StartPinging>(this);
  connection.ConnectionDisconnected.Subscribe<&Pinger::NetworkDisconnected>(this);
}

void Pinger::StartPinging() {
  if (networkConnection_.State() != ConnectionState::eConnected) return;
  StopPinging();
  pingRoutine_ = RoutineRunner::Run(PingLoop());
}

Routine Pinger::PingLoop() {
  while (true) {
    const double start = Time().RealTime();
    SendPing();
    while (awaitedId_ != IDLE_PING_ID && Time().RealTime() - start <= PING_TIMEOUT) co_await NextFrame();
    if (std::exchange(awaitedId_, IDLE_PING_ID) != IDLE_PING_ID) latestRTT_ = LOST;
    co_await RealSeconds(start + PING_INTERVAL - Time().RealTime());
  }
}

void Pinger::SendPing() {
  awaitedId_ = nextPingId_++;
  sentAt_ = Time().UtcNow();
  dtos::listener::Ping ping;
  ping.set_id(awaitedId_);
  networkConnection_.SendMsg(msgtypes::Ping, ping);
}

void Pinger::PingPongReceived(const NetworkMessage& pongMessage) {
  if (awaitedId_ == IDLE_PING_ID || pongMessage.As<dtos::listener::Pong>().id() != awaitedId_) return;
  latestRTT_ = pongMessage.msgReceived - sentAt_;
  awaitedId_ = IDLE_PING_ID;
}

void Pinger::NetworkDisconnected() {
  StopPinging();
  nextPingId_ = 1;
}

void Pinger::OnApplicationPause(bool paused) { paused ? StopPinging() : StartPinging(); }

}  // namespace game

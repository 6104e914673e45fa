#include "client/connection/tls_connection.h"

#include <fmt/format.h>

#include <exception>
#include <optional>
#include <utility>

#include "client/connection/log_time.h"
#include "engine/core/clock.h"

namespace game {
namespace {

/// Beyond this many bytes, messages stay in the owner's queues, where they survive a break.
constexpr size_t MAX_UNSENT_BYTES = 64 << 10;

}  // namespace

TLSConnection::TLSConnection(ILinkOpener& links, std::string server, uint16_t port, uint16_t backupPort)
    : links_(links), server_(std::move(server)), port_(port), backupPort_(backupPort) {}

void TLSConnection::Connect() {
  Trace(LogType::Log, fmt::format("Connecting client to  {}:{}", server_, port_));
  attempt_ = links_.Open(server_, port_);
  attempt_->Trace = [this](std::string_view text) { Trace(LogType::Log, text); };
  attemptDeadline_ = Time().RealTime() + OPEN_TIMEOUT;
  Trace(LogType::Log, "Connection started, waiting for callback.");
}

void TLSConnection::Update() {
  if (attempt_ && attempt_->Outcome == LinkAttempt::Result::Pending && Time().RealTime() > attemptDeadline_) {
    attempt_->Outcome = LinkAttempt::Result::Failed;
    attempt_->ErrorText = "Timed out";
  }
  if (attempt_ && attempt_->Outcome != LinkAttempt::Result::Pending) FinishAttempt(*std::exchange(attempt_, nullptr));
  if (link_) ReadFrames();
}

void TLSConnection::FinishAttempt(LinkAttempt& attempt) {
  switch (attempt.Outcome) {
    case LinkAttempt::Result::Opened:
      link_ = std::move(attempt.Link);
      link_->Listen(this);
      Trace(LogType::Log, "Authentication successfull, starting read.");
      return OnConnectionOpened();
    case LinkAttempt::Result::HandshakeFailed:
    case LinkAttempt::Result::WrongServerKey:
      return OnHandshakeFailed(attempt);
    default:
      return OnConnectFailed(attempt);
  }
}

void TLSConnection::OnConnectFailed(const LinkAttempt& attempt) {
  const std::string problem = fmt::format("Problem connecting to host {}:{} {}", server_, port_, attempt.ErrorText);
  if (!std::exchange(retryConnWithBackupPort_, true)) {
    Trace(LogType::Error, problem + " Trying backup port...");
    port_ = backupPort_;
    return Connect();
  }
  Trace(LogType::Error, problem);
  if (attempt.Outcome == LinkAttempt::Result::Refused) {
    Trace(LogType::Error, "Connection refused");
    return OnConnectionOpenFailed(ServerMaintenanceError::DefaultInstance);
  }
  const bool isUnreachable = attempt.Outcome == LinkAttempt::Result::NetworkUnreachable;
  Trace(LogType::Error, isUnreachable ? "Network unreachable" : "Unknown error");
  Trace(LogType::Error, "Connection opening failed.");
  OnConnectionOpenFailed(ConnectionError::DefaultInstance);
}

void TLSConnection::OnHandshakeFailed(const LinkAttempt& attempt) {
  if (attempt.Outcome == LinkAttempt::Result::WrongServerKey) {
    Log::Error("[TLSConnection ({})] Certificate validation fails", GetLogTime());
  }
  Trace(LogType::Error, "AuthenticateAsClientCallback error: " + attempt.ErrorText);
  Disconnected("AuthenticateAsClientCallback error: Unable to write to the stream");
  OnConnectionOpenFailed(ConnectionError::DefaultInstance);
}

void TLSConnection::ReadFrames() {
  try {
    while (const std::optional<std::string> payload = reader_.Next()) OnMsgReceived(*payload, Time().UtcNow());
  } catch (const std::exception& error) {
    Trace(LogType::Error, fmt::format("Exception while reading {}", error.what()));
    return Disconnected(fmt::format("ReadCallBack failed on exception: {}", error.what()));
  }
  if (link_ && isClosedByServer_) {
    Trace(LogType::Error, "Server disconnected while reading");
    Disconnected("ReadCallBack failed: Server disconnected while reading");
  }
}

bool TLSConnection::CanWrite() const { return link_ && !isClosedByServer_ && link_->Unsent() < MAX_UNSENT_BYTES; }

bool TLSConnection::Write(std::string_view payload) {
  if (!link_ || isClosedByServer_) {
    Trace(LogType::Error, "Can't write to the stream. Check CanWrite before calling Write()");
    return false;
  }
  link_->Write(MakeFrame(payload));
  return true;
}

void TLSConnection::Disconnect() {
  if (link_) Trace(LogType::Log, "Closing Stream...");
  attempt_.reset();
  link_.reset();
  reader_.Clear();
}

void TLSConnection::Abort() {
  if (link_) link_->Abort();
  Disconnect();
}

void TLSConnection::Disconnected(std::string_view reason) {
  Abort();
  OnConnectionDisconnected(LogPrefix().append(reason));
}

std::string TLSConnection::LogPrefix() const { return fmt::format("[TLSConnection-{} ({})] ", server_, GetLogTime()); }

void TLSConnection::Trace(LogType type, std::string_view text) const {
  if (ShowNetworkLog) Log::Write(type, LogPrefix().append(text));
}

}  // namespace game

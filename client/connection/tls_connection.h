#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/log.h"
#include "base/utc_time.h"
#include "client/connection/link_opener.h"
#include "client/connection/network_error.h"
#include "protocol/frames.h"

namespace game {

/// One connection to a server, which carries frames in both directions. It is used for one attempt: it tries the port
/// and then the backup port, and never opens again once it has failed, broken or been closed.
class TLSConnection final : private ILinkListener {
 public:
  /// In real seconds, for each port.
  static constexpr double OPEN_TIMEOUT = 30;

  /// The opener must outlive this object.
  TLSConnection(ILinkOpener& links, std::string server, uint16_t port, uint16_t backupPort);

  void Connect();
  /// Makes the callbacks that are due. None is made anywhere else.
  void Update();

  /// False unless it is open, and while the link is congested.
  bool CanWrite() const;
  /// Never blocks. Returns false, and drops the payload, if it isn't open.
  bool Write(std::string_view payload);

  /// Closes it without a callback. What was written is still delivered.
  void Disconnect();
  /// The same, but drops what hasn't been delivered.
  void Abort();

  // Set all four before `Connect`. They must not destroy this object.
  std::function<void()> OnConnectionOpened;
  std::function<void(NetworkError error)> OnConnectionOpenFailed;
  /// An exception from it breaks the connection.
  std::function<void(std::string_view payload, UtcTime received)> OnMsgReceived;
  std::function<void(std::string reason)> OnConnectionDisconnected;

  bool ShowNetworkLog = false;

 private:
  void OnBytes(std::string_view bytes) override { reader_.Append(bytes); }
  void OnClosed() override { isClosedByServer_ = true; }

  void FinishAttempt(LinkAttempt& attempt);
  void OnConnectFailed(const LinkAttempt& attempt);
  void OnHandshakeFailed(const LinkAttempt& attempt);
  void ReadFrames();
  void Disconnected(std::string_view reason);

  std::string LogPrefix() const;
  void Trace(LogType type, std::string_view text) const;

  ILinkOpener& links_;
  std::string server_;
  uint16_t port_;
  uint16_t backupPort_;
  bool retryConnWithBackupPort_ = false;
  std::shared_ptr<LinkAttempt> attempt_;
  double attemptDeadline_ = 0;
  FrameReader reader_;
  bool isClosedByServer_ = false;
  std::unique_ptr<ILink> link_;
};

}  // namespace game

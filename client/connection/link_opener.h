#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "protocol/link.h"

namespace game {

/// One attempt to open a link. Poll it until it is no longer `Pending`. Dropping it aborts it.
struct LinkAttempt {
  enum class Result { Pending, Opened, Refused, NetworkUnreachable, Failed, HandshakeFailed, WrongServerKey };

  Result Outcome = Result::Pending;
  std::unique_ptr<ILink> Link;  // once it is opened
  std::string ErrorText;
  /// Called with a line for the log at each step.
  std::function<void(std::string_view)> Trace = [](std::string_view) {};
};

/// Opens links to servers: over TLS, or in memory in tests. It must outlive its attempts and links.
class ILinkOpener {
 public:
  virtual ~ILinkOpener() = default;

  [[nodiscard]] virtual std::shared_ptr<LinkAttempt> Open(const std::string& host, uint16_t port) = 0;
  /// Lets attempts and links make progress, without blocking.
  virtual void Update() = 0;
};

}  // namespace game

#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace game {

/// Receives what arrives on a link. It may destroy the link during either call.
class ILinkListener {
 public:
  virtual ~ILinkListener() = default;
  /// The next bytes, in pieces of any size.
  virtual void OnBytes(std::string_view bytes) = 0;
  /// The other side closed the link, or it broke. No call follows this one.
  virtual void OnClosed() = 0;
};

/// One end of an open byte stream: a TLS connection, or a link in memory in tests. Use it from one thread. Its methods
/// never block and never call the listener.
///
/// Destroying the link closes it, after the bytes written so far have been sent.
class ILink {
 public:
  virtual ~ILink() = default;
  /// Starts receiving. Call it once.
  virtual void Listen(ILinkListener* listener) = 0;
  virtual void Write(std::string_view bytes) = 0;
  /// How many written bytes are still waiting in memory.
  virtual size_t Unsent() const = 0;
  /// Closes the link at once and discards the unsent bytes. The listener isn't called any more.
  virtual void Abort() = 0;
  /// The network address of the other end, for limits and for the log.
  virtual std::string PeerAddress() const = 0;
};

}  // namespace game

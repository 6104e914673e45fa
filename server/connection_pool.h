#pragma once

#include <list>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>

#include "server/connection.h"
#include "server/environment.h"
#include "server/settings.h"

namespace game::server {

class IConnectionHandler {
 public:
  virtual ~IConnectionHandler() = default;
  /// An exception drops the connection.
  virtual void OnMessage(Connection& connection, ClientMessage message) = 0;
  /// Called a little after the connection has closed, just before it is destroyed. Never called inside `OnMessage`.
  virtual void OnRemoved(Connection& connection) = 0;
};

/// Owns the connections of one port, and bounds their number and their memory. With too many connections, it drops
/// the oldest one that hasn't logged in. With too many buffered bytes, it drops the one that has held a large buffer
/// for the longest time. Honest clients log in and send their messages quickly, so they are the last to be dropped.
/// But first of all, an address that has more than its share loses connections, even those that are logged in.
///
/// Messages from an address also wait once it has kept the thread busy for half of the time, for example with requests
/// that are stored on a slow disk.
class ConnectionPool {
 public:
  /// The clock must be steady.
  ConnectionPool(const ConnectionLimits& limits, Clock clock, IConnectionHandler* handler)
      : limits_(limits), clock_(std::move(clock)), handler_(handler) {}
  ConnectionPool(const ConnectionPool&) = delete;
  ConnectionPool& operator=(const ConnectionPool&) = delete;

  void Accept(std::unique_ptr<ILink> link);
  /// Enforces the timeouts, and removes closed connections.
  void Tick();

  /// Oldest first, including closed ones that `Tick` hasn't removed yet.
  std::list<Connection>& Connections() { return connections_; }
  /// The bytes that count towards `ConnectionLimits::MaxBuffered`.
  size_t Buffered() const { return buffered_; }

  /// Whether the address hasn't used up its share of the thread.
  bool MayWorkFor(const std::string& address) const;
  /// Counts the time since `start`.
  void CountWork(const std::string& address, UtcTime start);

 private:
  friend class Connection;

  /// Returns false if nobody can be dropped for a newcomer from that address.
  bool MakeRoomFor(const std::string& address);
  void EnforceBudget();
  void RemoveClosed();

  ConnectionLimits limits_;
  Clock clock_;
  IConnectionHandler* handler_;
  std::list<Connection> connections_;
  std::unordered_map<std::string, UtcTime> workClocks_;  // by address; one that is ahead of the real time has to wait
  size_t buffered_ = 0;
  uint64_t largeBufferCount_ = 0;
};

}  // namespace game::server

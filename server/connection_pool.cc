#include "server/connection_pool.h"

#include <algorithm>

namespace game::server {

void ConnectionPool::Accept(std::unique_ptr<ILink> link) {
  if (connections_.size() >= limits_.MaxConnections) RemoveClosed();
  if (connections_.size() >= limits_.MaxConnections) {
    const auto oldest = std::ranges::find(connections_, false, &Connection::isLoggedIn_);
    if (oldest == connections_.end()) return link->Abort();
    oldest->Drop("the server is full, and it didn't log in");
    RemoveClosed();
  }
  connections_.emplace_back(this, std::move(link));
}

void ConnectionPool::Tick() {
  const UtcTime now = clock_();
  for (Connection& connection : connections_) connection.Tick(now);
  RemoveClosed();
}

void ConnectionPool::EnforceBudget() {
  while (buffered_ > limits_.MaxBuffered) {
    const auto age = [](const Connection& each) { return std::pair(each.buffered_ == 0, each.bufferNumber_); };
    std::ranges::min_element(connections_, {}, age)->Drop("the server needs the memory of its unfinished message");
  }
}

void ConnectionPool::RemoveClosed() {
  connections_.remove_if([&](Connection& connection) {
    if (connection.IsOpen()) return false;
    handler_->OnRemoved(connection);
    return true;
  });
}

}  // namespace game::server

#include "server/connection_pool.h"

#include <algorithm>
#include <tuple>

#include "server/greedy_address.h"

namespace game::server {

void ConnectionPool::Accept(std::unique_ptr<ILink> link) {
  if (connections_.size() >= limits_.MaxConnections) RemoveClosed();
  if (connections_.size() >= limits_.MaxConnections && !MakeRoomFor(link->PeerAddress())) return link->Abort();
  connections_.emplace_back(this, std::move(link));
}

bool ConnectionPool::MakeRoomFor(const std::string& address) {
  const auto greedy = FindGreedyAddress(connections_, limits_.MaxConnections, &Connection::peerAddress_,
                                        [](const Connection&) { return 1u; });
  const auto first = std::ranges::min_element(connections_, {}, [&](const Connection& each) {
    return std::pair(greedy && each.peerAddress_ != *greedy, each.isLoggedIn_);
  });
  if (first->isLoggedIn_ && (!greedy || *greedy == address)) return false;
  first->Drop("the server is full");
  RemoveClosed();
  return true;
}

void ConnectionPool::Tick() {
  const UtcTime now = clock_();
  for (Connection& connection : connections_) connection.Tick(now);
  RemoveClosed();
}

void ConnectionPool::EnforceBudget() {
  while (buffered_ > limits_.MaxBuffered) {
    const auto greedy =
        FindGreedyAddress(connections_, limits_.MaxBuffered, &Connection::peerAddress_, &Connection::buffered_);
    const auto age = [&](const Connection& each) {
      return std::tuple(each.buffered_ == 0, greedy && each.peerAddress_ != *greedy, each.bufferNumber_);
    };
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

/*
 * Decides which connections may stay and which addresses must wait. Dropping only closes a
 * connection; `RemoveClosed` destroys it later, from `Accept` or `Tick`, because `EnforceBudget`
 * runs inside a method of a connection that may itself be the one dropped.
 */
#include "server/connection_pool.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "server/greedy_address.h"

namespace game::server {
namespace {

/// How long an address may keep the thread busy at once if it hasn't done so before.
constexpr std::chrono::milliseconds WORK_RESERVE(100);
/// How long it has to wait at the most, for example after a request that met a busy disk.
constexpr std::chrono::seconds MAX_WORK_DEBT(10);

}  // namespace

void ConnectionPool::Accept(std::unique_ptr<ILink> link) {
  // Closed connections may still take up places until the next `Tick`.
  if (connections_.size() >= limits_.MaxConnections) RemoveClosed();
  if (connections_.size() >= limits_.MaxConnections && !MakeRoomFor(link->PeerAddress())) return link->Abort();
  connections_.emplace_back(this, std::move(link));
}

bool ConnectionPool::MakeRoomFor(const std::string& address) {
  const auto greedy = FindGreedyAddress(connections_, limits_.MaxConnections, &Connection::peerAddress_,
                                        [](const Connection&) { return 1u; });
  const auto first = std::ranges::min_element(connections_, {}, [&](const Connection& each) {
    // False sorts first: connections of the greedy address lead, and among them those without a
    // login. Of equals, `min_element` takes the first, which is the oldest.
    return std::pair(greedy && each.peerAddress_ != *greedy, each.isLoggedIn_);
  });
  // A login protects from newcomers, unless the connection belongs to a greedy address other than
  // the newcomer's.
  if (first->isLoggedIn_ && (!greedy || *greedy == address)) return false;
  first->Drop("the server is full");
  RemoveClosed();
  return true;
}

void ConnectionPool::Tick() {
  const UtcTime now = clock_();
  // A clock this far back gives no more credit than having none.
  std::erase_if(workClocks_, [&](const auto& entry) { return entry.second <= now - WORK_RESERVE; });
  // Starts somewhere else each time, so that those who wait at a busy address take turns.
  const auto count = now.time_since_epoch().count() % std::max(std::ssize(connections_), std::ptrdiff_t{1});
  const auto first = std::next(connections_.begin(), count);
  for (auto each = first; each != connections_.end(); ++each) each->Tick(now);
  for (auto each = connections_.begin(); each != first; ++each) each->Tick(now);
  RemoveClosed();
}

bool ConnectionPool::MayWorkFor(const std::string& address) const {
  const auto found = workClocks_.find(address);
  return found == workClocks_.end() || found->second <= clock_();
}

void ConnectionPool::CountWork(const std::string& address, UtcTime start) {
  const UtcTime now = clock_();
  if (now <= start) return;
  UtcTime& clock = workClocks_[address];
  // Work counts double, so that an address gets half of the time. After 300 ms of work from 1,000
  // to 1,300, a new address has its clock at 900 + 600 = 1,500 and waits for 200 ms.
  clock = std::min(std::max(clock, start - WORK_RESERVE) + 2 * (now - start), now + MAX_WORK_DEBT);
}

void ConnectionPool::EnforceBudget() {
  while (buffered_ > limits_.MaxBuffered) {
    const auto greedy =
        FindGreedyAddress(connections_, limits_.MaxBuffered, &Connection::peerAddress_, &Connection::buffered_);
    const auto age = [&](const Connection& each) {
      // Connections without a share come last, as dropping them frees nothing. Each drop lowers
      // `buffered_`, so the loop ends.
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

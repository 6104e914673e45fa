#include "server/fair_queue.h"

#include <algorithm>
#include <utility>

namespace game::server {

void FairQueue::Add(const std::string& client, Work work) {
  const std::lock_guard lock(mutex_);
  auto found = std::ranges::find(clients_, client, &Client::Name);
  if (found == clients_.end()) found = clients_.insert(clients_.end(), Client{client});
  found->Waiting.push_back(std::move(work));
}

bool FairQueue::RunNext() {
  std::unique_lock lock(mutex_);
  const auto client = std::ranges::find_if(
      clients_, [&](const Client& each) { return !each.Waiting.empty() && each.Running < maxRunning_; });
  if (client == clients_.end()) return false;
  const Work work = std::move(client->Waiting.front());
  client->Waiting.pop_front();
  ++client->Running;
  clients_.splice(clients_.end(), clients_, client);

  lock.unlock();
  work();
  lock.lock();
  if (--client->Running == 0 && client->Waiting.empty()) clients_.erase(client);
  return true;
}

}  // namespace game::server

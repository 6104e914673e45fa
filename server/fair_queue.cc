/*
 * Shares out jobs in turns: `Add` files them under their client, `Take` serves the first client in
 * the list that has work and a free slot, and `Finish` frees the slot.
 */
#include "server/fair_queue.h"

#include <algorithm>

namespace game::server {

void FairQueue::Add(Job job) {
  const std::lock_guard lock(mutex_);
  auto client = std::ranges::find(clients_, job.Client, &Client::Name);
  if (client == clients_.end()) client = clients_.insert(clients_.end(), Client{job.Client});
  client->Waiting.push_back(std::move(job.Work));
}

std::optional<FairQueue::Job> FairQueue::Take() {
  const std::lock_guard lock(mutex_);
  const auto client = std::ranges::find_if(
      clients_, [&](const Client& each) { return !each.Waiting.empty() && each.Unfinished < maxUnfinished_; });
  if (client == clients_.end()) return std::nullopt;
  Job job{client->Name, std::move(client->Waiting.front())};
  client->Waiting.pop_front();
  ++client->Unfinished;
  // To the back of the line: after a job of the first of three clients, the second is next.
  clients_.splice(clients_.end(), clients_, client);
  return job;
}

void FairQueue::Finish(const std::string& name) {
  const std::lock_guard lock(mutex_);
  const auto client = std::ranges::find(clients_, name, &Client::Name);
  // A client without waiting jobs stays listed until its last one finishes, or the count would be
  // lost.
  if (--client->Unfinished == 0 && client->Waiting.empty()) clients_.erase(client);
}

}  // namespace game::server

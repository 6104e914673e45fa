#include "client/player/alliances/alliance_feed.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

#include "engine/app/app.h"

namespace game {
namespace {

using dtos::alliancemessaging::CommsFeedMsg;

/// In seconds. Looking up a player's name can fail, and is tried again, but not with each new record.
constexpr double LOOK_UP_INTERVAL = 60;

/// A random id in the form 01234567-89ab-cdef-0123-456789abcdef.
std::string MakeSendId() {
  std::string id;
  for (const int length : {8, 4, 4, 4, 12}) {
    if (!id.empty()) id += '-';
    for (int i = 0; i < length; ++i) id += "0123456789abcdef"[Random().Index(16)];
  }
  return id;
}

}  // namespace

AllianceFeed::AllianceFeed(AllianceDirectory* directory) : directory_(directory) {
  directory->PlayerAllianceChanged.Subscribe(directory, [this] {
    pendingChatMessages_.clear();
    commsFeedMessages_.clear();
    AllianceCommsFeedMsgsEvent.Raise(commsFeedMessages_);
  });
  // The alliance's record has the names of its members, so only those who have left are looked up.
  directory->AllianceInfoUpdatedEvent.Subscribe(directory, [this](const Shared<AllianceInfo>& info) {
    if (info->id() == directory_->PlayerAllianceID() && info->fullinfo()) LoadMissingNames();
  });
}

void AllianceFeed::SendChatMessage(const std::string& message) {
  dtos::alliancemessaging::ChatMsg line;
  line.set_msg(message);
  line.set_sendid(MakeSendId());

  auto echo = std::make_shared<CommsFeedMsg>();
  echo->set_playerid(directory_->LocalPlayerId());
  echo->mutable_chatdata()->set_msg(message);
  // If the device's clock is slow, the new line would look older than the one before it.
  const int64_t newest = commsFeedMessages_.empty() ? 0 : commsFeedMessages_.back()->utcepoch();
  echo->set_utcepoch(std::max(ToEpochSeconds(Time().UtcNow()), newest));
  pendingChatMessages_[line.sendid()] = echo;
  directory_->Connection().SendMsg(msgtypes::AllianceSendChat, std::move(line));
  Add(std::move(echo));
}

void AllianceFeed::Add(Entry entry) {
  commsFeedMessages_.push_back(entry);
  // The server may have sent the whole feed in any order. The player's open lines have the time of the device, and stay
  // last.
  std::ranges::stable_sort(commsFeedMessages_, {}, [this](const Entry& each) {
    return IsOpen(each) ? std::numeric_limits<int64_t>::max() : each->utcepoch();
  });
  if (commsFeedMessages_.size() > MAX_ALLIANCE_FEED_ENTRIES + pendingChatMessages_.size()) {
    commsFeedMessages_.erase(commsFeedMessages_.begin());
  }
  AllianceCommsFeedMsgEvent.Raise(entry, commsFeedMessages_);
}

bool AllianceFeed::IsOpen(const Entry& entry) const {
  return std::ranges::any_of(pendingChatMessages_, [&](const auto& line) { return line.second == entry; });
}

bool AllianceFeed::HasEntry(int64_t id) const {
  return id != 0 && std::ranges::any_of(commsFeedMessages_, [&](const Entry& each) { return each->id() == id; });
}

void AllianceFeed::OnFeedEntry(const CommsFeedMsg& entry) {
  // The answers to a repeated request come again, perhaps to somebody who has left since.
  if (!directory_->HasPlayerAlliance() || HasEntry(entry.id())) return;
  Add(std::make_shared<CommsFeedMsg>(entry));
}

void AllianceFeed::OnFeed(const dtos::alliancemessaging::CommsFeedMsgs& feed) {
  // After a break, the feed comes before the answers to the lines that were open. Those that it has are no longer open.
  for (const CommsFeedMsg& entry : feed.msgs()) {
    if (entry.playerid() != directory_->LocalPlayerId() || HasEntry(entry.id())) continue;
    const auto sent = std::ranges::find_if(pendingChatMessages_, [&](const auto& line) {
      return line.second->chatdata().msg() == entry.chatdata().msg();
    });
    if (sent != pendingChatMessages_.end()) pendingChatMessages_.erase(sent);
  }
  Entries open;
  std::ranges::copy_if(commsFeedMessages_, std::back_inserter(open),
                       [this](const Entry& each) { return IsOpen(each); });
  commsFeedMessages_ = Share(feed.msgs());
  commsFeedMessages_.insert(commsFeedMessages_.end(), open.begin(), open.end());
  LoadMissingNames();
  AllianceCommsFeedMsgsEvent.Raise(commsFeedMessages_);
}

// The server's own entry follows.
void AllianceFeed::OnChatSuccess(const dtos::alliancemessaging::ChatSuccess& success) {
  RemoveEcho(success.sendid());
  AllianceChatMsgSentEvent.Raise(true);
}

void AllianceFeed::OnChatFailure(const dtos::alliancemessaging::ChatFailure& failure) {
  const Entry refused = RemoveEcho(failure.sendid());
  AllianceCommsFeedMsgsEvent.Raise(commsFeedMessages_);
  AllianceChatMsgSentEvent.Raise(false);
  if (refused && failure.reason() == dtos::alliancemessaging::ChatFailure::RATE_LIMITED) {
    ChatLineCameTooSoon.Raise(refused->chatdata().msg());
  }
}

AllianceFeed::Entry AllianceFeed::RemoveEcho(const std::string& sendId) {
  const auto line = pendingChatMessages_.extract(sendId);
  if (!line) return nullptr;
  std::erase(commsFeedMessages_, line.mapped());
  return line.mapped();
}

void AllianceFeed::LoadMissingNames() {
  const double now = Time().RealTime();
  for (const Entry& entry : commsFeedMessages_) {
    for (const std::string& playerId :
         {entry->playerid(), entry->kickdata().targetplayer(), entry->rolechange().targetplayer()}) {
      if (playerId.empty() || directory_->HasPlayerName(playerId)) continue;
      const auto [last, isFirst] = lookUpTimes_.try_emplace(playerId, now);
      if (!isFirst && now - last->second < LOOK_UP_INTERVAL) continue;
      last->second = now;
      directory_->LoadPublicPlayerProfile(playerId);
    }
  }
}

}  // namespace game

#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/player/alliances/alliance_directory.h"
#include "schemas/protocol/alliance_chat.pb.h"

namespace game {

/// The feed of the player's alliance: the chat, and who came, went or got another role.
class AllianceFeed {
 public:
  using Entry = Shared<dtos::alliancemessaging::CommsFeedMsg>;
  using Entries = std::vector<Entry>;

  explicit AllianceFeed(AllianceDirectory* directory);

  /// Oldest first.
  const Entries& CommsFeedMessages() const { return commsFeedMessages_; }
  /// The line is in the feed at once. If the server refuses it, it disappears again.
  void SendChatMessage(const std::string& message);

  /// A new entry.
  Signal<const Entry&, const Entries&> AllianceCommsFeedMsgEvent;
  /// The feed has changed otherwise.
  Signal<const Entries&> AllianceCommsFeedMsgsEvent;
  Signal<bool /*success*/> AllianceChatMsgSentEvent;
  /// The player writes too fast. With the line, so that it isn't lost.
  Signal<const std::string&> ChatLineCameTooSoon;

 protected:
  /// Whether it is a line of the player that the server hasn't answered.
  bool IsOpen(const Entry& entry) const;

  void OnFeedEntry(const dtos::alliancemessaging::CommsFeedMsg& entry);
  void OnFeed(const dtos::alliancemessaging::CommsFeedMsgs& feed);
  void OnChatSuccess(const dtos::alliancemessaging::ChatSuccess& success);
  void OnChatFailure(const dtos::alliancemessaging::ChatFailure& failure);

 private:
  void Add(Entry entry);
  Entry RemoveEcho(const std::string& sendId);
  bool HasEntry(int64_t id) const;
  void LoadMissingNames();

  AllianceDirectory* directory_;
  Entries commsFeedMessages_;
  std::map<std::string, Entry> pendingChatMessages_;  // the lines in the feed that the server hasn't answered
  std::map<std::string, double> lookUpTimes_;         // in real time, of players whose names aren't known
};

}  // namespace game

#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "client/connection/server_request.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/object_display.h"
#include "protocol/alliances.h"
#include "protocol/player_statistics.h"

namespace game {

/// The records of a message, each on its own.
template <class T>
std::vector<Shared<T>> Share(const google::protobuf::RepeatedPtrField<T>& records) {
  std::vector<Shared<T>> shared;
  for (const T& record : records) shared.push_back(std::make_shared<T>(record));
  return shared;
}

/// What the player is told of while they are in the menus.
using AllianceNotice = std::variant<dtos::alliance::AllianceInformKicked, dtos::alliance::AllianceInformRoleChanged>;

/// What anybody may see of a player.
struct PublicPlayerProfile {
  std::string PlayerID;
  std::string Name = "Unknown";
  std::string AllianceID;                      // empty if the player is in none
  Shared<AllianceInfo> Alliance;               // for the screen to fill in
  std::optional<PlayerStatistics> Statistics;  // empty if the profile couldn't be fetched
};

/// All that is known of alliances and their members: records, names and profiles. The other topics of `AllianceService`
/// build on it.
///
/// A record never changes. A newer one takes its place, so compare alliances and members by their ids.
class AllianceDirectory : public Object {
 public:
  explicit AllianceDirectory(PlayerDataService& player);

  MainConnection& Connection() const { return player_->Connection(); }
  PlayerDataService& Player() const { return *player_; }
  const std::string& LocalPlayerId() const { return player_->PlayerID(); }

  // ---- The player's own alliance. All of it is empty if there is none.

  const std::string& PlayerAllianceID() const { return allianceId_; }
  bool HasPlayerAlliance() const { return !allianceId_.empty(); }
  /// Null until the record has arrived.
  Shared<AllianceInfo> GetPlayerAllianceInfo() const { return GetAllianceInfo(allianceId_); }
  bool HasFullPlayerAllianceInfo() const;
  /// The player's entry in that record.
  Shared<AllianceMember> PlayerMember() const { return FindOwnMember(LocalPlayerId()); }
  /// Another member's.
  Shared<AllianceMember> FindOwnMember(std::string_view playerId) const;

  // ---- Any alliance

  /// The last full record, or null.
  Shared<AllianceInfo> GetAllianceInfo(const std::string& id) const;
  bool HasFullAllianceInfo(const std::string& id) const { return GetAllianceInfo(id) != nullptr; }
  /// Asks for a new record unless the present one isn't older than `updateInterval` seconds. Without an interval, it
  /// always asks.
  void RefreshAllianceInfo(const std::string& id, double updateInterval);
  void RefreshPlayerAllianceInfo() { RefreshAllianceInfo(allianceId_, OWN_UPDATE_INTERVAL); }

  // ---- Names, in capitals. An id whose name isn't known stands for itself.

  std::string GetPlayerName(const std::string& playerId) const;
  bool HasPlayerName(const std::string& playerId) const { return playerNames_.contains(playerId); }
  std::string GetAllianceName(const std::string& id) const;
  /// A player has another name, or the first one that is known.
  Signal<> PlayerNameChanged;

  // ---- Public profiles

  /// Fetches it again, unless that is under way.
  void LoadPublicPlayerProfile(const std::string& playerId);
  /// The last one, or null. It is there even if the fetch failed, and then says little.
  Shared<PublicPlayerProfile> GetPublicPlayerProfile(const std::string& playerId) const;

  // ---- Signals

  /// The player has joined or left an alliance. It comes before the signals that tell how.
  Signal<> PlayerAllianceChanged;
  /// There is a newer record. It may be a summary, which isn't kept.
  Signal<const Shared<AllianceInfo>&> AllianceInfoUpdatedEvent;
  /// During a break, the alliance has removed the player or changed their role. The server may say so as well, or may
  /// think that it has.
  Signal<const AllianceNotice&> MissedNotice;

  // ---- For the other topics

  /// If there is a request, it waits for the acknowledgement, and keeps the answer of the kind that says no.
  template <class Body>
  void Send(msgtypes::MsgType kind, Body body, msgtypes::MsgType failure, ServerRequest* request) {
    request ? request->Ask(kind, std::move(body), {failure}) : (void)Connection().SendMsg(kind, std::move(body));
  }

  // What a message says.

  void SetPlayerAlliance(const std::string& id);
  void Store(AllianceInfo info);
  void RequestFullAllianceInfo(const std::string& id);
  void RemoveMember(const std::string& playerId);
  void ChangeRole(const std::string& playerId, AllianceMemberRole role);
  void NamePlayer(const std::string& playerId, const std::string& name);
  void NameAlliance(const std::string& id, const std::string& name);

 protected:
  void OnAllianceInfo(const AllianceInfo& info);

 private:
  static constexpr double OWN_UPDATE_INTERVAL = 15;

  struct StoredInfo {
    Shared<AllianceInfo> Info;
    double At;  // in real time
  };

  void OnAcknowledged(int32_t messageId);
  void ReplaceOwnInfo(const Shared<AllianceInfo>& info);
  /// Compares the record after a login with the alliance and the player's entry before it.
  void FindMissedNotice(const std::string& previousId, const Shared<AllianceMember>& previous);
  Routine FetchProfile(std::string playerId);
  void ReadProfile(const std::string& json, PublicPlayerProfile* profile);
  std::string FindAllianceOf(const std::string& playerId) const;

  Ref<PlayerDataService> player_;
  std::string allianceId_;
  bool awaitsOwnAlliance_ = true;  // the first record after each login is the player's own
  std::map<std::string, StoredInfo> infos_;
  std::map<std::string, int32_t> infoRequests_;  // the ids of the messages that ask for an alliance
  std::map<std::string, std::string> playerNames_;
  std::map<std::string, std::string> allianceNames_;
  std::map<std::string, Shared<PublicPlayerProfile>> profiles_;
  std::set<std::string> profilesUnderWay_;
};

}  // namespace game

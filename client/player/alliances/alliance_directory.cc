#include "client/player/alliances/alliance_directory.h"

#include <fmt/format.h>
#include <google/protobuf/util/message_differencer.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "engine/app/app.h"
#include "engine/app/routine_runner.h"
#include "engine/device/http_client.h"
#include "engine/device/percent_encoding.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

constexpr int64_t MAX_PROFILE_BYTES = 64 << 10;

std::string GetName(const std::map<std::string, std::string>& names, const std::string& id) {
  const auto found = names.find(id);
  return found != names.end() ? ToUpperCase(found->second) : id;
}

/// Whether the server may have carried out the player's wish to leave, without an answer so far.
bool IsLeaving(const MainConnection& connection) {
  return std::ranges::any_of(connection.UnacknowledgedRequests(),
                             [](const NetworkMessage* request) { return request->msgType == msgtypes::AllianceLeave; });
}

}  // namespace

AllianceDirectory::AllianceDirectory(PlayerDataService& player) : player_(&player) {
  Connection().ConnectionOpened.Subscribe(this, [this] { awaitsOwnAlliance_ = true; });
  Connection().RequestAcknowledged.Subscribe<&AllianceDirectory::OnAcknowledged>(this);
  player.UserNameChanged.Subscribe(this, [this](const std::string& name) { NamePlayer(LocalPlayerId(), name); });
}

// ---- Records

bool AllianceDirectory::HasFullPlayerAllianceInfo() const {
  const Shared<AllianceInfo> own = GetPlayerAllianceInfo();
  return own && own->size() > 0;
}

Shared<AllianceInfo> AllianceDirectory::GetAllianceInfo(const std::string& id) const {
  const auto found = infos_.find(id);
  return found != infos_.end() ? found->second.Info : nullptr;
}

Shared<AllianceMember> AllianceDirectory::FindOwnMember(std::string_view playerId) const {
  const Shared<AllianceInfo> own = GetPlayerAllianceInfo();
  const AllianceMember* member = own ? FindMember(*own, playerId) : nullptr;
  return member ? Shared<AllianceMember>(own, member) : nullptr;
}

void AllianceDirectory::RefreshAllianceInfo(const std::string& id, double updateInterval) {
  const auto found = infos_.find(id);
  if (updateInterval > 0 && found != infos_.end() && Time().RealTime() - found->second.At <= updateInterval) return;
  RequestFullAllianceInfo(id);
}

void AllianceDirectory::RequestFullAllianceInfo(const std::string& id) {
  if (id.empty() || infoRequests_.contains(id)) return;
  AllianceInfo request;
  request.set_id(id);
  infoRequests_[id] = Connection().SendMsg(msgtypes::AllianceInfo, std::move(request));
}

// The connection repeats a request until the server has acknowledged it, so none is under way for ever.
void AllianceDirectory::OnAcknowledged(int32_t messageId) {
  std::erase_if(infoRequests_, [&](const auto& request) { return request.second == messageId; });
}

void AllianceDirectory::OnAllianceInfo(const AllianceInfo& info) {
  infoRequests_.erase(info.id());
  const std::string previousId = allianceId_;
  const Shared<AllianceMember> previous = PlayerMember();
  const bool isAfterLogin = std::exchange(awaitsOwnAlliance_, false);
  // A record without an id says that the player has no alliance.
  const bool isOwn = isAfterLogin || info.id().empty() || (info.fullinfo() && FindMember(info, LocalPlayerId()));
  if (isOwn) SetPlayerAlliance(info.id());
  NameAlliance(info.id(), info.name());
  if (info.fullinfo()) Store(info);
  if (isAfterLogin && !previousId.empty()) FindMissedNotice(previousId, previous);
  if (info.id().empty()) return;
  AllianceInfoUpdatedEvent.Raise(info.fullinfo() ? GetAllianceInfo(info.id()) : std::make_shared<AllianceInfo>(info));
}

void AllianceDirectory::FindMissedNotice(const std::string& previousId, const Shared<AllianceMember>& previous) {
  const Shared<AllianceMember> now = PlayerMember();
  if (!HasPlayerAlliance() && !IsLeaving(Connection())) {
    dtos::alliance::AllianceInformKicked notice;
    notice.set_targetplayerid(LocalPlayerId());
    MissedNotice.Raise(notice);
  } else if (previousId == allianceId_ && previous && now && previous->role() != now->role()) {
    dtos::alliance::AllianceInformRoleChanged notice;
    notice.set_targetplayerid(LocalPlayerId());
    notice.set_newrole(now->role());
    MissedNotice.Raise(notice);
  }
}

void AllianceDirectory::SetPlayerAlliance(const std::string& id) {
  if (std::exchange(allianceId_, id) != id) PlayerAllianceChanged.Raise();
}

void AllianceDirectory::Store(AllianceInfo info) {
  for (const AllianceMember& member : info.members()) {
    if (const auto name = DecodePlayerName(member.name())) NamePlayer(member.id(), *name);
  }
  info.set_fullinfo(true);  // changed settings may come without it
  StoredInfo& stored = infos_[info.id()];
  stored.At = Time().RealTime();
  // Mostly nothing has changed. A new object would make the lists on the screen replace all rows, also the one that the
  // player is about to tap.
  if (stored.Info && google::protobuf::util::MessageDifferencer::Equals(*stored.Info, info)) return;
  stored.Info = std::make_shared<AllianceInfo>(std::move(info));
}

void AllianceDirectory::ReplaceOwnInfo(const Shared<AllianceInfo>& info) {
  infos_[allianceId_].Info = info;
  AllianceInfoUpdatedEvent.Raise(info);
}

void AllianceDirectory::RemoveMember(const std::string& playerId) {
  if (!FindOwnMember(playerId)) return;
  auto changed = std::make_shared<AllianceInfo>(*GetPlayerAllianceInfo());
  auto& members = *changed->mutable_members();
  members.erase(std::remove_if(members.begin(), members.end(), [&](const auto& each) { return each.id() == playerId; }),
                members.end());
  changed->set_size(changed->members_size());
  ReplaceOwnInfo(changed);
}

void AllianceDirectory::ChangeRole(const std::string& playerId, AllianceMemberRole role) {
  if (!FindOwnMember(playerId)) return;
  auto changed = std::make_shared<AllianceInfo>(*GetPlayerAllianceInfo());
  std::ranges::find(*changed->mutable_members(), playerId, &AllianceMember::id)->set_role(role);
  ReplaceOwnInfo(changed);
}

// ---- Names

std::string AllianceDirectory::GetPlayerName(const std::string& playerId) const {
  return GetName(playerNames_, playerId);
}

std::string AllianceDirectory::GetAllianceName(const std::string& id) const { return GetName(allianceNames_, id); }

void AllianceDirectory::NamePlayer(const std::string& playerId, const std::string& name) {
  if (name.empty() || std::exchange(playerNames_[playerId], name) == name) return;
  PlayerNameChanged.Raise();
}

void AllianceDirectory::NameAlliance(const std::string& id, const std::string& name) {
  if (!name.empty()) allianceNames_[id] = name;  // the record of one that is gone has no name
}

// ---- Profiles

Shared<PublicPlayerProfile> AllianceDirectory::GetPublicPlayerProfile(const std::string& playerId) const {
  const auto found = profiles_.find(playerId);
  return found != profiles_.end() ? found->second : nullptr;
}

void AllianceDirectory::LoadPublicPlayerProfile(const std::string& playerId) {
  if (playerId.empty()) throw std::invalid_argument("[AllianceService] playerId is empty");
  if (profilesUnderWay_.insert(playerId).second) RoutineRunner::Run(FetchProfile(playerId));
}

Routine AllianceDirectory::FetchProfile(std::string playerId) {
  const std::string url = fmt::format("http://{}/{}.json", player_->Data().ProfileURL(), PercentEncode(playerId));
  const std::shared_ptr<HttpRequest> request = App::Current().GetDevice().Http().Get(url, MAX_PROFILE_BYTES);
  do {
    co_await NextFrame();
  } while (!request->IsDone());

  auto profile = std::make_shared<PublicPlayerProfile>();
  profile->PlayerID = playerId;
  if (!request->Succeeded()) {
    Log::Warning("[PlayerProfileUserStats] {0}: could not fetch player profile data. Error: {1}", url,
                 request->ErrorText());
  } else if (request->Body().empty()) {
    Log::Warning("[PlayerProfileUserStats] {0}: data was empty!", url);
  } else {
    ReadProfile(request->Body(), profile.get());
  }
  profiles_[playerId] = std::move(profile);
  profilesUnderWay_.erase(playerId);
}

void AllianceDirectory::ReadProfile(const std::string& json, PublicPlayerProfile* profile) {
  const nlohmann::json document = nlohmann::json::parse(json, nullptr, /*allow_exceptions=*/false);
  if (!document.is_object() || !document.contains("name") || !document["name"].is_string()) {
    return Log::Warning("[PlayerProfileUserStats] The profile of player {} can't be read.", profile->PlayerID);
  }
  profile->Name = document["name"];
  NamePlayer(profile->PlayerID, profile->Name);
  const bool hasAlliance = document.contains("alliance") && document["alliance"].is_string();
  profile->AllianceID = hasAlliance ? std::string(document["alliance"]) : FindAllianceOf(profile->PlayerID);
  ProfileNumbers numbers;
  for (const auto& [key, value] : document.items()) {
    if (value.is_number_integer()) numbers[key] = value;
  }
  profile->Statistics = FromProfileNumbers(numbers);
}

std::string AllianceDirectory::FindAllianceOf(const std::string& playerId) const {
  const auto found = std::ranges::find_if(
      infos_, [&](const auto& stored) { return FindMember(*stored.second.Info, playerId) != nullptr; });
  return found != infos_.end() ? found->first : "";
}

}  // namespace game

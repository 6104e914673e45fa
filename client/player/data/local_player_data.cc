/*
 * Holds the client's picture of its player and folds the server's messages into it. Units, forges
 * and bonus keys are merged by key into the held lists, armies replace their list as a whole, and
 * the wallet is changed in place. New campaign or event progress is first checked against the
 * on-going record, which it may end, and then replaces the held progress. The client data supplies
 * those on-going records from JSON entries. Nothing here saves to the device or sends to the
 * server; that is left to the caller.
 */
#include "client/player/data/local_player_data.h"

#include <fmt/format.h>
#include <google/protobuf/util/message_differencer.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "protocol/campaign_progress.h"
#include "schemas/protocol/account.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

using dtos::inventory::Forge;
using dtos::inventory::ProgressKey;

const std::string& KeyOf(const dtos::inventory::Unit& unit) { return unit.id(); }
const std::string& KeyOf(const Received<Forge>& forge) { return forge.Message.id(); }
dtos::inventory::ProgressType KeyOf(const Received<ProgressKey>& key) { return key.Message.type(); }

// The iterator comes from the list that was passed in, so this serves both look-ups in const lists
// and replacement in mutable ones. The overloads of KeyOf pick the key by the type of the record,
// so another kind of record needs another overload.
template <class Records, class Key>
auto FindByKey(Records& records, const Key& key) {
  return std::ranges::find_if(records, [&](const auto& record) { return KeyOf(*record) == key; });
}

// The result shares the held object. A later merge puts a new object into the list, so a caller
// that keeps the pointer goes on seeing the old record.
template <class T, class Key>
Shared<T> GetByKey(const std::vector<Shared<T>>& records, const Key& key) {
  const auto found = FindByKey(records, key);
  return found != records.end() ? *found : nullptr;
}

/// Each received record replaces the held one with its key, or is appended. The others stay.
template <class T>
void MergeSnapshot(std::vector<Shared<T>>& held, const std::vector<Shared<T>>& received) {
  for (const Shared<T>& record : received) {
    // The search runs again for each record, after the earlier ones were added, so a key that
    // comes twice is held once, with its last record. Held A, B and received B, C, C give A, B, C,
    // in that order.
    const auto found = FindByKey(held, KeyOf(*record));
    (found != held.end() ? *found : held.emplace_back()) = record;
  }
}

// All records of one message get the same time of arrival.
template <class T>
std::vector<Shared<Received<T>>> StampRecords(const google::protobuf::RepeatedPtrField<T>& records, UtcTime received) {
  std::vector<Shared<Received<T>>> stamped;
  for (const T& record : records) stamped.push_back(std::make_shared<Received<T>>(Received<T>{record, received}));
  return stamped;
}

/// A run through a difficulty is over when its next siege goes back to the start.
bool HasRunEnded(int32_t oldNextZoziz, int32_t newNextZoziz) { return oldNextZoziz >= 1 && newNextZoziz <= 0; }

/// After a login. The client may have ended before the server heard that the player isn't in the first campaign any
/// more. That one has no map on which to choose another, so nobody could leave it without winning it again.
bool IsLeftInFirstCampaign(const std::optional<client::OnGoingCampaign>& campaign,
                           const dtos::inventory::CampaignProgress& progress) {
  return campaign && campaign->id() == 0 && GetHighestUnlockedCampaignIndex(progress) > 0;
}

/// After a login. New game data may lack the difficulty that was being played, or have another campaign before it. Its
/// map would have no siege to play, and nobody could leave it for another campaign.
bool IsOutOfReach(const std::optional<client::OnGoingCampaign>& campaign,
                  const dtos::inventory::CampaignProgress& progress) {
  return campaign && game::GetNextZoziz(progress, campaign->id(), campaign->difficulty()) < 0;
}

// The -1 for no campaign also keeps HasRunEnded false, because that needs an old value of at least
// 1: no run can end while none is on-going.
int32_t GetNextZoziz(const Shared<dtos::inventory::CampaignProgress>& progress,
                     const std::optional<client::OnGoingCampaign>& campaign) {
  return campaign ? game::GetNextZoziz(progress, campaign->id(), campaign->difficulty()) : -1;
}

int32_t GetNextZoziz(const EventProgress* progress, const std::optional<client::OnGoingEvent>& event) {
  return progress && event ? progress->GetNextZoziz(event->instanceid(), event->campaignid(), event->difficulty()) : -1;
}

// An event that the progress doesn't contain counts as LOCKED, so NewEventProgressReceived also
// ends an on-going event that has disappeared.
dtos::inventory::DifficultyState GetState(const EventProgress& progress, const client::OnGoingEvent& played) {
  const auto* event = progress.GetEvent(played.instanceid());
  return event ? GetDifficultyState(event->Message, played.campaignid(), played.difficulty()) : dtos::inventory::LOCKED;
}

// Gives nothing both for a missing entry and for one that can't be parsed. A caller that must tell
// them apart looks for the key itself, as UpdateClientData does for the stories.
template <class Message>
std::optional<Message> ReadClientData(const dtos::account::ClientData& clientData, const std::string& key) {
  const auto found = clientData.data().find(key);
  if (found == clientData.data().end()) return std::nullopt;
  try {
    Message message;
    ProtoUtils::ParseJson(found->second, &message);
    return message;
  } catch (const std::runtime_error& error) {
    const std::string what = key == LocalPlayerData::CLIENT_DATA_STORYS_READ_KEY ? "stories" : key;
    Log::Error("[PLAYERDATA] Unable to parse saved {} '{}'.\n{}", what, found->second, error.what());
    return std::nullopt;
  }
}

}  // namespace

// The asset preferences are global and outlive this object, so an empty list must be written to
// them as well, or the former tags would go on choosing assets.
void LocalPlayerData::SetTags(std::vector<std::string> tags) {
  tags_ = std::move(tags);
  App::Current().Global<AssetPreferences>().Tags = tags_;
}

bool LocalPlayerData::IsDebugUser() const { return std::ranges::count(tags_, "debug") > 0; }

void LocalPlayerData::UpdateWallet(const dtos::inventory::WalletBalance& wallet) {
  if (!wallet_) wallet_ = std::make_shared<dtos::inventory::WalletBalance>(wallet);
  wallet_->set_soft_currency(wallet.soft_currency());
  // A negative amount leaves the held one alone: with 50 held, a message with 120 soft and -1 hard
  // currency results in 120 and 50.
  if (wallet.hard_currency() >= 0) wallet_->set_hard_currency(wallet.hard_currency());
}

Shared<dtos::inventory::Unit> LocalPlayerData::GetUnit(std::string_view id) const { return GetByKey(units_, id); }

// Only the stored list of used units decides, so an id that the player doesn't own counts as new
// too.
bool LocalPlayerData::IsNewUnit(std::string_view unitId) const {
  return std::ranges::count(stored_.usedunits(), unitId) == 0;
}

// A null unit and a unit without a stored entry both give 0.
int32_t LocalPlayerData::GetUnitReadLoreChapters(const dtos::inventory::Unit* unit) const {
  if (!unit) return 0;
  const auto found = std::ranges::find(stored_.loreread(), unit->id(), &client::UnitLoreRead::unitid);
  return found != stored_.loreread().end() ? found->readchapters() : 0;
}

// Units that the message lacks stay, because the merge only replaces and appends. The returned
// list shares its objects with the held one.
LocalPlayerData::UnitList LocalPlayerData::UpdateUnits(const dtos::inventory::Units& units) {
  UnitList received;
  for (const auto& unit : units.units()) received.push_back(std::make_shared<dtos::inventory::Unit>(unit));
  MergeSnapshot(units_, received);
  return received;
}

std::shared_ptr<PlayerArmy> LocalPlayerData::FindArmy(std::string_view id) const {
  const auto found = std::ranges::find(armies_, id, &PlayerArmy::Id);
  return found != armies_.end() ? *found : nullptr;
}

std::shared_ptr<PlayerArmy> LocalPlayerData::GetArmy(std::string_view id) const {
  if (std::shared_ptr<PlayerArmy> army = FindArmy(id)) return army;
  throw std::out_of_range(fmt::format("[PlayerData] Player ({0}) does not have an army with id: {1}", PlayerID(), id));
}

std::shared_ptr<PlayerArmy> LocalPlayerData::ActiveArmy() const {
  if (!ActiveArmyID().empty()) return FindArmy(ActiveArmyID());
  return armies_.empty() ? nullptr : armies_.front();
}

// Without any army, all_of is true, so the result is false.
bool LocalPlayerData::HasArmyWithUnits() const { return !std::ranges::all_of(armies_, &PlayerArmy::IsEmpty); }

bool LocalPlayerData::HasCompleteArmy() const { return std::ranges::any_of(armies_, &PlayerArmy::IsComplete); }

// The armies come again after every reconnect, when a screen may be editing one of the held objects.
void LocalPlayerData::UpdateArmies(const dtos::inventory::Armies& armies) {
  // Built beside the held list, because FindArmy still searches that one. Only armies of the
  // message get in, in its order, so a held army that the message lacks is dropped.
  ArmyList updated;
  for (const dtos::inventory::Army& army : armies.armies()) {
    const std::shared_ptr<PlayerArmy> held = FindArmy(army.id());
    // Unsent changes win over the message, and an equal army needs no new object. If A is dirty, B
    // differs from the message and C is unknown, then A keeps its object while B and C get new
    // ones.
    const bool stays =
        held && (held->IsDirty || google::protobuf::util::MessageDifferencer::Equals(held->Stored(), army));
    updated.push_back(stays ? held : std::make_shared<PlayerArmy>(army));
  }
  armies_ = std::move(updated);
}

Shared<Received<Forge>> LocalPlayerData::GetForge(std::string_view id) const { return GetByKey(forges_, id); }

// Free means an empty key id here, not the forge type Free that GetFreeKeyForge looks for.
bool LocalPlayerData::HasFreeForge(dtos::inventory::ForgeType type) const {
  return std::ranges::any_of(
      forges_, [&](const auto& forge) { return forge->Message.type() == type && forge->Message.keyid().empty(); });
}

// Takes the first forge of that type, whether or not it holds a key.
Shared<Received<Forge>> LocalPlayerData::GetFreeKeyForge() const {
  const auto found =
      std::ranges::find_if(forges_, [](const auto& forge) { return forge->Message.type() == dtos::inventory::Free; });
  return found != forges_.end() ? *found : nullptr;
}

Shared<Received<ProgressKey>> LocalPlayerData::GetBonusKey(dtos::inventory::ProgressType type) const {
  return GetByKey(bonusKeys_, type);
}

// The merge stores the same stamped objects that are returned, so the caller and the held list
// agree on the time of arrival.
LocalPlayerData::ForgeList LocalPlayerData::UpdateForges(const dtos::inventory::Forges& forges, UtcTime received) {
  ForgeList stamped = StampRecords(forges.forges(), received);
  MergeSnapshot(forges_, stamped);
  return stamped;
}

void LocalPlayerData::UpdateBonusKeys(const dtos::inventory::ProgressKeys& keys, UtcTime received) {
  MergeSnapshot(bonusKeys_, StampRecords(keys.progresskeys(), received));
}

// These are copies, because a display doesn't redraw when it is given the object that it already shows.
void LocalPlayerData::MarkCampaignProgressShown() {
  if (!campaignProgress_) return;
  LastShownCampaignProgress = std::make_shared<dtos::inventory::CampaignProgress>(*campaignProgress_);
}

void LocalPlayerData::MarkEventProgressShown() {
  if (eventProgress_) LastShownEventProgress = std::make_shared<game::EventProgress>(*eventProgress_);
}

int32_t LocalPlayerData::NextZozizInOnGoingCampaign() const {
  return GetNextZoziz(campaignProgress_, onGoingCampaign_);
}

int32_t LocalPlayerData::NextZozizInOnGoingEventCampaign() const {
  return GetNextZoziz(eventProgress_.get(), onGoingEvent_);
}

// Removes the first matching marker, and only from the stored half. Without a match nothing
// changes.
void LocalPlayerData::ClearNewIndicator(int32_t campaign, int32_t difficulty) {
  const auto& markers = NewCampaignIndicators().campaigns();
  const auto found = std::ranges::find_if(markers, [&](const client::NewIndicator& marker) {
    return marker.campaign() == campaign && marker.difficulty() == difficulty;
  });
  // The check comes first because mutable_newcampaignindicators would create the message if it
  // were absent. After a match it is present, so the call returns the very message that the
  // iterator points into.
  if (found != markers.end()) stored_.mutable_newcampaignindicators()->mutable_campaigns()->erase(found);
}

void LocalPlayerData::NewCampaignProgressReceived(const dtos::inventory::CampaignProgress& newProgress) {
  const auto progress = std::make_shared<dtos::inventory::CampaignProgress>(newProgress);
  const bool isFirst = !campaignProgress_;
  // On the first progress, old and new are the same, so HasRunEnded is false and the two login
  // checks decide alone. The comparison below needs a held progress to read.
  if (isFirst) campaignProgress_ = progress;
  // If the next siege goes from 5 to 0, the run has ended and the on-going campaign is cleared;
  // from 5 to 6 it goes on. The login checks are skipped for later messages.
  if (HasRunEnded(NextZozizInOnGoingCampaign(), GetNextZoziz(progress, onGoingCampaign_)) ||
      (isFirst && (IsLeftInFirstCampaign(onGoingCampaign_, *progress) || IsOutOfReach(onGoingCampaign_, *progress)))) {
    SetOnGoingCampaign(std::nullopt);
  } else if (!onGoingCampaign_ && GetHighestUnlockedCampaignIndex(progress) == 0) {
    SetOnGoingCampaign(client::OnGoingCampaign());  // a new player is in the first campaign without choosing it
  }
  // Replaced only now, because NextZozizInOnGoingCampaign reads the held progress as the old one.
  campaignProgress_ = progress;
}

void LocalPlayerData::NewEventProgressReceived(game::EventProgress newProgress) {
  const auto progress = std::make_shared<game::EventProgress>(std::move(newProgress));
  const auto getId = [](const auto& event) { return event.Message.instanceid(); };
  // The ids are compared in order, so the same events in another order count as different. The
  // first progress has nothing to compare with and leaves LastShownEventProgress as it is.
  if (eventProgress_ && !std::ranges::equal(eventProgress_->OngoingEvents, progress->OngoingEvents, {}, getId, getId)) {
    // What was shown and what is current become the same object, which leaves no difference
    // between them.
    LastShownEventProgress = progress;  // a change between different events can't be animated
  }
  // A difficulty that is started again stays playable.
  if (onGoingEvent_ && GetState(*progress, *onGoingEvent_) != dtos::inventory::PLAYABLE) SetOnGoingEvent(std::nullopt);
  // Comes last, because the comparison of the ids needs the former progress.
  eventProgress_ = progress;
}

// The entries differ in what happens without a usable value. The stored markers stay if theirs is
// absent or unreadable. The stored stories stay if theirs is absent, but an unreadable one empties
// them.
void LocalPlayerData::UpdateClientData(dtos::account::ClientData clientData) {
  clientData_ = std::make_shared<dtos::account::ClientData>(std::move(clientData));
  const auto markers = ReadClientData<client::NewCampaigns>(*clientData_, CLIENT_DATA_NEW_INDICATORS_KEY);
  if (markers) *stored_.mutable_newcampaignindicators() = *markers;
  if (clientData_->data().contains(CLIENT_DATA_STORYS_READ_KEY)) {
    const auto stories = ReadClientData<client::StoriesRead>(*clientData_, CLIENT_DATA_STORYS_READ_KEY);
    *stored_.mutable_storyread() = stories.value_or(client::StoriesRead()).value();
  }
  // Both on-going records are overwritten every time, so a missing or unreadable entry means that
  // nothing is on-going.
  onGoingCampaign_ = ReadClientData<client::OnGoingCampaign>(*clientData_, CLIENT_DATA_ONGOING_CAMPAIGN);
  onGoingEvent_ = ReadClientData<client::OnGoingEvent>(*clientData_, CLIENT_DATA_ONGOING_EVENT);
}

}  // namespace game

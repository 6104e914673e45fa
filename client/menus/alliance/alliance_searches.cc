#include "client/menus/alliance/alliance_searches.h"

#include "client/player/alliances/alliance_steps.h"
#include "client/toolkit/text/dynamic_localize.h"

namespace game {
namespace {

/// Their records, as soon as all are there.
std::optional<std::vector<Shared<AllianceInfo>>> FindRecords(const std::vector<std::string>& allianceIds) {
  constexpr double UPDATE_INTERVAL = 60;
  AllianceService& alliances = Services::Get<AllianceService>();
  std::vector<Shared<AllianceInfo>> records;
  bool isComplete = true;
  for (const std::string& id : allianceIds) {
    alliances.RefreshAllianceInfo(id, UPDATE_INTERVAL);
    const Shared<AllianceInfo> record = alliances.GetAllianceInfo(id);
    if (!record) isComplete = false;
    if (record && record->size() > 0) records.push_back(record);  // without members, it is gone by now
  }
  return isComplete ? std::optional(records) : std::nullopt;
}

}  // namespace

// ---- Alliances to join

void AllianceJoinTabScreen::Describe(Fields& fields) {
  fields.Add("searchResultsDisplay", display_);
  fields.Add("searchContents", contents_);
  fields.Add("noSearchResults", noResults_);
  fields.Add("noSearchResultsText", noSearchResultsText_);
  fields.Add("spinner", spinner_);
  fields.Add("allianceNameSearchWidget", search_);
  fields.Add("allianceLocationWidget", allianceLocationWidget_);
  fields.Add("allianceRequiredScoreWidget", allianceRequiredScoreWidget_);
  fields.Add("allianceMemberCountWidget", allianceMemberCountWidget_);
}

void AllianceJoinTabScreen::OnStart() {
  allianceLocationWidget_->SetValue(AllianceLocationWidget::ANY);
  search_->SearchClicked.Subscribe<&AllianceJoinTabScreen::PerformSearch>(this);
  Alliances().AllianceSearchResultsEvent.Subscribe<&AllianceJoinTabScreen::Update>(this);
  Alliances().AllianceInfoUpdatedEvent.Subscribe(this, [this](const Shared<AllianceInfo>& info) {
    if (info->fullinfo() && info->size() == 0) Update();
  });
  // Older results may be those of a search whose filters are gone.
  if (Alliances().HasNewRecommendations()) return;
  Alliances().RequestRecommendedAlliance();
  Update();
}

void AllianceJoinTabScreen::PerformSearch() {
  noSearchResultsText_->SetTerm("Alliance/alliance_search_no_results");
  Alliances().SearchAlliances(search_->GetValue(), allianceLocationWidget_->GetValue(),
                              allianceRequiredScoreWidget_->GetValue(), allianceMemberCountWidget_->GetValue());
  Update();
}

std::optional<std::vector<Shared<AllianceInfo>>> AllianceJoinTabScreen::FindResults() {
  if (Alliances().IsSearchingForAlliances()) return std::nullopt;
  std::vector<std::string> ids;
  for (const auto& result : Alliances().SearchResults()) ids.push_back(result->id());
  return FindRecords(ids);
}

// ---- Invitations

void AllianceInvitationsTabScreen::Describe(Fields& fields) {
  fields.Add("allianceListDisplay", display_);
  fields.Add("contentView", contents_);
  fields.Add("noInvitationsView", noResults_);
  fields.Add("spinner", spinner_);
}

void AllianceInvitationsTabScreen::OnCreated() {
  Alliances().AlliancePlayerInvitationsChangedEvent.Subscribe<&AllianceInvitationsTabScreen::Update>(this);
}

std::optional<std::vector<Shared<AllianceInfo>>> AllianceInvitationsTabScreen::FindResults() {
  std::vector<std::string> ids;
  for (const auto& invitation : Alliances().PlayerInvitations()) ids.push_back(invitation->allianceid());
  return FindRecords(ids);
}

void AllianceInvitationsTabScreen::Join(const std::string& allianceId) const {
  SendEvent("Join", {{ALLIANCE_ID_DATA_KEY, allianceId}});
}

void AllianceInvitationsTabScreen::RejectInvitation(const std::string& allianceId) const {
  SendEvent("RejectInvitation", {{ALLIANCE_ID_DATA_KEY, allianceId}});
}

// ---- Players to invite

void AllianceInvitePopup::Describe(Fields& fields) {
  fields.Add("searchResultsDisplay", display_);
  fields.Add("searchContents", contents_);
  fields.Add("noSearchResults", noResults_);
  fields.Add("noSearchResultsText", noSearchResultsText_);
  fields.Add("spinner", spinner_);
  fields.Add("allianceNameSearchWidget", search_);
}

void AllianceInvitePopup::OnStart() {
  search_->SearchClicked.Subscribe<&AllianceInvitePopup::PerformSearch>(this);
  // Whoever was invited leaves the results. The last one would leave the words of a search that found nobody.
  Alliances().AllianceInvitedEvent.Subscribe(this, [this](bool success, const std::string&) {
    if (success) noSearchResultsText_->SetTerm("Alliance/alliance_invite_whom");
  });
  Alliances().AllianceSearchPlayerResultsEvent.Subscribe<&AllianceInvitePopup::Update>(this);
}

void AllianceInvitePopup::PerformSearch() {
  noSearchResultsText_->SetTerm("Alliance/alliance_no_players");
  Alliances().SearchPlayers(search_->GetValue());
  Update();
}

std::optional<std::vector<FoundPlayer>> AllianceInvitePopup::FindResults() {
  if (Alliances().IsSearchingForPlayers()) return std::nullopt;
  return Alliances().SearchPlayerResults();
}

}  // namespace game

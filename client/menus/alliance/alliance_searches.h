// Where the player looks for an alliance, or for players who could join theirs.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/alliance/alliance_lists.h"
#include "client/menus/alliance/alliance_screen.h"
#include "client/menus/alliance/setting_widgets.h"
#include "engine/core/clock.h"

namespace game {

class DynamicLocalize;

/// Shows a list, something else if it is empty, and a spinner while the server takes long to send all of it.
template <class T>
class BaseResultsScreen : public BaseAllianceScreen {
 protected:
  /// Does nothing while the screen is hidden.
  void Update() {
    if (!IsActiveAndEnabled()) return;
    update_.Stop();
    update_ = Start(ShowResults());
  }
  /// Nullopt until they are there.
  virtual std::optional<std::vector<T>> FindResults() = 0;

  Ref<IObjectDisplay<List<T>>> display_;
  Ref<SceneObject> contents_;  // what to show with the list
  Ref<SceneObject> noResults_;
  Ref<SceneObject> spinner_;
  Ref<AllianceNameSearchWidget> search_;  // optional

 private:
  Routine ShowResults() {
    constexpr float PATIENCE = 0.3f;  // the old list stays for a moment, so that a quick answer doesn't make it blink
    std::optional<std::vector<T>> results = FindResults();
    for (float waited = 0; !results; waited += Time().DeltaTime()) {
      if (search_) search_->SetLoading(true);
      if (waited >= PATIENCE || !contents_->IsActiveSelf() || !display_->Data()) Show(spinner_);
      co_await NextFrame();
      results = FindResults();
    }
    Show(results->empty() ? noResults_ : contents_);
    display_->SetData(MakeList(*std::move(results)));
  }

  void Show(const Ref<SceneObject>& shown) {
    for (const Ref<SceneObject>& each : {contents_, noResults_, spinner_}) each->SetActive(each == shown);
    if (search_) search_->SetLoading(shown == spinner_);
  }

  RoutineHandle update_;
};

/// The search for an alliance. At first it shows those that the player can join now.
///
///     AllianceJoinTabScreen:
///       searchResultsDisplay: Items
///       searchContents: Results
///       noSearchResults: Nothing
///       noSearchResultsText: Reason       # a DynamicLocalize
///       spinner: Spinner
///       allianceNameSearchWidget: Name
///       allianceLocationWidget: Location
///       allianceRequiredScoreWidget: RequiredScore
///       allianceMemberCountWidget: MemberCount
class AllianceJoinTabScreen final : public BaseResultsScreen<Shared<AllianceInfo>> {
 public:
  void Describe(Fields& fields) override;

  void PerformSearch();

 private:
  void OnStart() override;
  void OnEnabled() override { Update(); }
  std::optional<std::vector<Shared<AllianceInfo>>> FindResults() override;

  Ref<DynamicLocalize> noSearchResultsText_;
  Ref<AllianceLocationWidget> allianceLocationWidget_;
  Ref<AllianceRequiredScoreWidget> allianceRequiredScoreWidget_;
  Ref<AllianceMemberCountWidget> allianceMemberCountWidget_;
};

/// The alliances that have invited the player. The answers go to the flow as "Join" and "RejectInvitation".
///
///     AllianceInvitationsTabScreen:
///       allianceListDisplay: Items
///       contentView: Invitations
///       noInvitationsView: Nothing
///       spinner: Spinner
class AllianceInvitationsTabScreen final : public BaseResultsScreen<Shared<AllianceInfo>> {
 public:
  void Describe(Fields& fields) override;

  void Join(const std::string& allianceId) const;
  void RejectInvitation(const std::string& allianceId) const;

 private:
  void OnCreated() override;
  void OnEnabled() override { Update(); }
  std::optional<std::vector<Shared<AllianceInfo>>> FindResults() override;
};

/// The search for players to invite. Their profiles have the button for that.
///
///     AllianceInvitePopup:
///       searchResultsDisplay: Items
///       searchContents: Results
///       noSearchResults: Nothing
///       noSearchResultsText: Reason       # a DynamicLocalize
///       spinner: Spinner
///       allianceNameSearchWidget: Name
class AllianceInvitePopup final : public BaseResultsScreen<FoundPlayer> {
 public:
  void Describe(Fields& fields) override;

  void PerformSearch();

 private:
  void OnStart() override;
  std::optional<std::vector<FoundPlayer>> FindResults() override;

  Ref<DynamicLocalize> noSearchResultsText_;
};

}  // namespace game

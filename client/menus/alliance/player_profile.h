#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/player/alliances/alliance_directory.h"
#include "client/toolkit/displays/compound_display.h"

namespace game {

class DynamicLocalize;
class Label;
class PlayerNameDisplay;

/// The profile of the player whose id opened it, or else the player's own. It hands the profile, with the alliance, to
/// the displays below it.
///
///     PlayerProfileScreen: {views: Views, loadingIndicator: Loading}      # beside an AllianceClickHandler
///
/// Buttons call `SendAction` with what the player wants to do, such as "Kick". It adds the id.
class PlayerProfileScreen final : public CompoundObjectDisplay<Shared<PublicPlayerProfile>>,
                                  public IEventSender,
                                  public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  void SendAction(std::string eventName);

 private:
  void OnStart() override;
  void OnFrame() override;
  void Refresh();

  Ref<SceneObject> views_;
  Ref<SceneObject> loadingIndicator_;
  std::string playerId_;
  Shared<PublicPlayerProfile> profile_;  // without the alliance
};

/// The name, the rank in the player's own alliance, and what the player may do to them there.
///
///     PlayerProfileName:
///       nameLabel: Title
///       roleLabel: Role
///       kickButton: Kick            # each is like menus/alliance/reason.yaml says
///       promoteButton: Promote
///       demoteButton: Demote
///       inviteButton: Invite
///       cancelInvitationButton: CancelInvitation
class PlayerProfileName final : public BaseObjectDisplay<Shared<PublicPlayerProfile>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<PlayerNameDisplay> nameLabel_;
  Ref<DynamicLocalize> roleLabel_;
  Ref<SceneObject> kickButton_;
  Ref<SceneObject> promoteButton_;
  Ref<SceneObject> demoteButton_;
  Ref<SceneObject> inviteButton_;
  Ref<SceneObject> cancelInvitationButton_;
};

/// Hides its object for a player without an alliance. `ShowAlliance` leads to it.
///
///     PlayerProfileAlliance: {}
///     PublicPlayerProfileToAllianceInfoConverter: {}
///     BaseAllianceCompoundObjectDisplay: {}
class PlayerProfileAlliance final : public BaseObjectDisplay<Shared<PublicPlayerProfile>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override { Owner().SetActive(data_->Alliance != nullptr); }
  void ShowAlliance();
};

/// What the player has achieved. If the profile couldn't be fetched, the numbers stay as they are.
///
///     PlayerProfileUserStats:
///       unitsFound: Units
///       pveCampaignsCompleted: Campaigns
///       pveSiegesCompleted: Sieges
///       playerTag: Tag
class PlayerProfileUserStats final : public BaseObjectDisplay<Shared<PublicPlayerProfile>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<Label> unitsFound_;
  Ref<Label> playerTag_;
  Ref<Label> pveCampaignsCompleted_;
  Ref<Label> pveSiegesCompleted_;
};

}  // namespace game

// The way into alliances, and what welcomes a player who is in none.
#pragma once

#include <optional>
#include <vector>

#include "client/menus/alliance/alliance_displays.h"
#include "client/menus/alliance/alliance_screen.h"
#include "client/menus/widgets/menu_buttons.h"
#include "client/toolkit/buttons/button_validator.h"
#include "client/toolkit/effects/transition_listener.h"

namespace game {

class Toggle;

/// Why alliances are closed to the player. The main menu has an "AllianceButton" that follows it.
std::optional<Refusal> WhyNoAlliances();

/// Shows objects only to players whom the server lets into alliances at all, or with `invert` only to the others.
///
///     AllianceFeatureToggle: {targets: [{sceneObject: Places/Alliance}]}
class AllianceFeatureToggle final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  struct Toggle {
    void Describe(Fields& fields);

    Ref<SceneObject> Target;
    bool Invert = false;
  };

  void OnCreated() override;

  std::vector<Toggle> targets_;
};

/// Opens at the tab that matters to the player. On their first visit while they could join an alliance, it sends
/// "ShowPromo".
///
///     AllianceJoinCreateScreen:
///       joinToggle: Join
///       invitesToggle: Invitations
///       invitationsNotification: Invitations/News
class AllianceJoinCreateScreen final : public BaseAllianceScreen, public IUITransitionListener {
 public:
  void Describe(Fields& fields) override;
  void OnTransitionStateChanged(OpenState state) override;

 private:
  void OnStart() override;
  void ShowInvitationCount();

  Ref<Toggle> joinToggle_;
  Ref<Toggle> invitesToggle_;
  Ref<ButtonNotificationDisplay> invitationsNotification_;
};

/// Tells what alliances are, and goes on to one that the player could join, if there is any.
///
///     AlliancePromoPopup: {}
class AlliancePromoPopup final : public BaseAllianceScreen {
 public:
  static constexpr char PROMO_STORY[] = "AlliancePromo";

  void Describe(Fields& fields) override;

  void OnOKClicked();

 private:
  void OnStart() override;
};

/// An alliance that the player can join with one tap. If that fails, it proposes another one.
///
///     AllianceRecommendedPopup: {}
class AllianceRecommendedPopup final : public BaseAllianceCompoundObjectDisplay {
 public:
  void Describe(Fields& fields) override;

  void Join();

 private:
  void OnStart() override { Start(LoadRecommendedAlliance()); }
  static AllianceService& Alliances() { return Services::Get<AllianceService>(); }
  Routine LoadRecommendedAlliance();

  ServerRequest request_;
};

}  // namespace game

#include "client/menus/alliance/alliance_entry.h"

#include "client/menus/alliance/spin_until_answered.h"
#include "client/player/flow_steps/server_step.h"
#include "engine/assets/codecs.h"
#include "engine/widgets/toggle.h"

namespace game {

std::optional<Refusal> WhyNoAlliances() {
  if (Services::Get<AllianceService>().CanAccessAlliances()) return std::nullopt;
  return Refusal{"alliance_locked_title", "alliance_locked_message"};
}

void AllianceFeatureToggle::Toggle::Describe(Fields& fields) {
  fields.Add("sceneObject", Target);
  fields.Add("invert", Invert);
}

void AllianceFeatureToggle::Describe(Fields& fields) { fields.Add("targets", targets_); }

void AllianceFeatureToggle::OnCreated() {
  const bool isEnabled = Services::Get<AllianceService>().IsAlliancesEnabled();
  for (const Toggle& each : targets_) each.Target->SetActive(isEnabled != each.Invert);
}

// ---- Without an alliance

void AllianceJoinCreateScreen::Describe(Fields& fields) {
  fields.Add("joinToggle", joinToggle_);
  fields.Add("invitesToggle", invitesToggle_);
  fields.Add("invitationsNotification", invitationsNotification_);
}

void AllianceJoinCreateScreen::OnStart() {
  (Alliances().PlayerInvitationCount() > 0 ? invitesToggle_ : joinToggle_)->SetOn(true);
  Follow<&AllianceJoinCreateScreen::ShowInvitationCount>(Alliances().AlliancePlayerInvitationsChangedEvent);
  if (Alliances().HasRecommendedAlliance() &&
      !Services::Get<PlayerDataService>().IsStoryRead(AlliancePromoPopup::PROMO_STORY)) {
    SendEvent("ShowPromo");
  }
}

// The main menu counts what is new while this screen still fades out.
void AllianceJoinCreateScreen::OnTransitionStateChanged(OpenState state) {
  const Ref<AllianceService> alliances = Services::Find<AllianceService>();
  if (state == OpenState::Closing && alliances) alliances->SetTimestamp(AllianceTimestamp::Invitations);
}

void AllianceJoinCreateScreen::ShowInvitationCount() {
  invitationsNotification_->SetData(Alliances().PlayerInvitationCount());
}

// ---- The promotion

void AlliancePromoPopup::Describe(Fields& fields) { fields.Add("OnOKClicked", &AlliancePromoPopup::OnOKClicked); }

// Whatever follows, the player has seen it.
void AlliancePromoPopup::OnStart() {
  Services::Get<PlayerDataService>().MarkStoryRead(PROMO_STORY);
  Alliances().RequestRecommendedAlliance();
}

void AlliancePromoPopup::OnOKClicked() {
  SendEvent(Alliances().HasRecommendedAlliance() ? "ShowRecommended" : "Close");
}

void AllianceRecommendedPopup::Describe(Fields& fields) {
  BaseAllianceCompoundObjectDisplay::Describe(fields);
  fields.Add("Join", &AllianceRecommendedPopup::Join);
}

Routine AllianceRecommendedPopup::LoadRecommendedAlliance() {
  if (!Alliances().HasRecommendedAlliance() && !Alliances().IsSearchingForAlliances()) {
    Alliances().RequestRecommendedAlliance();
  }
  if (Alliances().IsSearchingForAlliances()) {
    SendEvent(ServerStep::SPINNER_EVENT);
    while (Alliances().IsSearchingForAlliances()) co_await NextFrame();
    SendEvent(ServerStep::SPINNER_CLOSE_EVENT);
  }
  const std::string id = Alliances().RecommendedAllianceId();
  if (id.empty()) {
    Log::Warning("No recommended alliance, skipping directly to join/create screen");
    co_return SendEvent("Close");
  }
  Alliances().RefreshAllianceInfo(id, 60);
  ShowAlliance(id);
}

// The one on the screen. Another search may have found others meanwhile.
void AllianceRecommendedPopup::Join() {
  if (!data_) return;
  Alliances().JoinAlliance(data_->id(), &request_);
  SpinUntilAnswered(&request_, eventChannel_, [this](bool success) {
    if (success) return SendEvent("Join");
    Alliances().RequestRecommendedAlliance();
    Start(LoadRecommendedAlliance());
  });
}

}  // namespace game

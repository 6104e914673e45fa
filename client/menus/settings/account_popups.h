// The popups that take an account to another device. The templates in menus/settings/ show their fields.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/connection/server_request.h"
#include "client/flow/screen_parts.h"
#include "client/toolkit/popups/popup_trigger.h"
#include "engine/core/relay.h"
#include "engine/device/platform_accounts.h"
#include "engine/localization/term.h"
#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;
class InputField;
class Label;
class PlatformNames;

/// Signs in to the platform's game services or out of them, on Android, and leads on to the link by a code.
class AccountsPopup final : public SceneComponent, public IEventSender {
 public:
  static constexpr char LINK_DEVICE_EVENT[] = "LinkDevice";

  void Describe(Fields& fields) override;
  void LinkDevice() { SendEvent(LINK_DEVICE_EVENT); }
  void GooglePlayLogInOrOut();

 private:
  void OnStart() override;
  void OnDestroyed() override { connectionFinished_.reset(); }
  bool IsSignedIn() const;
  void ShowSignedIn(bool isSignedIn);
  void OnConnectionFinished(const GameServicesError& error);

  Ref<DynamicLocalize> infoLocalize_;
  Ref<PlatformNames> platformNames_;
  Ref<SceneObject> googlePlayContainer_;
  Ref<DynamicLocalize> googleLogInOrOutText_;
  Term logInTerm_;
  Term logOutTerm_;
  std::optional<Relay<const GameServicesError&>> connectionFinished_;
};

/// Shows a code for this device's account, or takes the code of another one. It sends "Close" when the server has
/// accepted a code; the login then offers the game that was found.
class LinkDevicePopup final : public SceneComponent, public IEventSender {
 public:
  static constexpr char CLOSE_EVENT[] = "Close";
  static constexpr int CODE_LENGTH = 8;

  void Describe(Fields& fields) override;
  void LoadLinkCode();
  void SubmitLink();
  /// Shows that panel, and hides the others.
  void SetState(Ref<SceneObject> panel);

 private:
  void OnStart() override;
  Routine AwaitCode();
  Routine AwaitLink();
  void ShowWaiting(bool isWaiting);
  void ShowError(const Term& error);

  Ref<PlatformNames> platformNames_;
  Ref<DynamicLocalize> linkSameFamilyInstructionsDynamicLocalize_;
  Ref<Label> readonlyOutputCode_;
  Ref<InputField> inputLinkCode_;
  Ref<DynamicLocalize> linkErrorTextLocalize_;
  Ref<SceneObject> enterCodeErrorContainer_;
  Ref<SceneObject> linkDeviceButton_;
  Ref<SceneObject> linkDeviceLoadingIndicator_;
  Term loadingTerm_;
  Term codeWrongLengthErrorTerm_;
  Term codeNotValidErrorTerm_;
  std::vector<Ref<SceneObject>> stateSceneObjects_;

  ServerRequest code_;
  ServerRequest link_;
};

/// Opens the offer below once its screen has nothing more urgent to show. While a battle or a story runs, the offer
/// waits: there it would cover the field, and a tap that was meant for the story could answer it.
///
///     SavedGameTrigger: {}
class SavedGameTrigger final : public PopupTrigger {
 private:
  std::string EventName() const override { return "OfferSavedGame"; }
  EventData GetEventData() override;
  bool IsValid() const override;
};

/// Offers to replace this device's game with the one whose token the flow hands over as "TOKEN".
class LoadSavePopup final : public SceneComponent, public IEventSender, public IInputReceiver {
 public:
  static constexpr char CLOSE_EVENT[] = "Close";

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  /// Restarts the client.
  void LoadSave();
  /// The same game isn't offered again.
  void Cancel();

 private:
  void OnStart() override;
  void DeclinePlatformAccount();

  Ref<DynamicLocalize> contentText_;
  Ref<PlatformNames> platformNames_;
  Term accountTypeLinkCodeTerm_;
  std::string loadGameAuthToken_;
  bool isByCode_ = false;
};

}  // namespace game

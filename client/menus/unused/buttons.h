#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/toolkit/buttons/button_facade.h"
#include "engine/localization/term.h"

namespace game {

class PlatformNames;
class ProfabHolder;
class Tooltip;

/// The base of a button that enters a mode of the game, or tells in a tooltip why it can't. It sets the bools "Locked"
/// and "IsReady" of its object's `Animator` once, when it starts.
///
///     lockedTooltip: Lock
class GameModeButton : public SceneComponent, public IEventSender {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnStart() override;

 private:
  virtual std::string EnterOutputEvent() const = 0;
  /// If it is locked, the term that says why.
  virtual std::optional<std::string> IsLocked() const { return std::nullopt; }

  void OnClick();

  Ref<Tooltip> lockedTooltip_;
};

/// Sends an event with the two terms that a popup shows.
///
///     ButtonOpenPopup: {eventName: ShowNotificationPopup, popupTitleTerm: help_title, popupMessageTerm: help_text}
class ButtonOpenPopup final : public ButtonFacade, public IEventSender {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnButtonClick() override;

  std::string eventName_;
  Term popupTitleTerm_;
  Term popupMessageTerm_;
};

/// Beside a button: opens the first of its links that works.
///
///     TeaserBoxBanner: {prioritizedLinks: ["app://news", "https://example.org/news"]}
class TeaserBoxBanner final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  std::vector<std::string> prioritizedLinks_;
};

/// Writes the name of the device's family into the text setting "label" of a profab.
///
///     SetSameDeviceFamilyLocalizeVars: {deviceFamilyProfabHolder: Button, platformNames: platform_names.yaml}
class SetSameDeviceFamilyLocalizeVars final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Ref<ProfabHolder> deviceFamilyProfabHolder_;
  Ref<PlatformNames> platformNames_;
};

}  // namespace game

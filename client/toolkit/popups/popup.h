// The texts of popups. The flow opens and closes a popup, and the event that opens it carries the terms:
//
//     SendEvent("Confirm", {{Popup::TITLE_DATA_KEY, "leave_title"}, {Popup::MESSAGE_DATA_KEY, "leave_message"}});
//
// For a missing entry a label keeps its own term, and an empty term hides its object, unless a class says otherwise.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"
#include "master_data/localized_string.h"

namespace game {

class DynamicLocalize;

/// Reads the layer's data when its screen is set up, and then the data of each input.
class PopupTexts : public SceneComponent, public IInputReceiver, public IDataInteractor {
 public:
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) final { Apply(*dataChannel); }
  void ReceiveInput(const std::string&, const EventData& eventData) final { Apply(*eventData); }

 private:
  virtual void Apply(const DataChannel& data) = 0;
};

/// Title and message are never hidden. The subtitle is optional, and is hidden unless it gets a term.
///
///     Popup: {title: Title, message: Message, subtitle: Subtitle}
class Popup final : public PopupTexts {
 public:
  static constexpr DataKey<std::string> TITLE_DATA_KEY{"TITLE"};
  static constexpr DataKey<std::string> SUBTITLE_DATA_KEY{"SUBTITLE"};
  static constexpr DataKey<std::string> MESSAGE_DATA_KEY{"MESSAGE"};
  /// For `PopupMessage`.
  static constexpr DataKey<std::vector<LocalizedString::Variable>> MESSAGE_VARIABLES_DATA_KEY{"MESSAGE_VARIABLES"};
  /// The term of the confirming button, for a `TextProfabSettingOverrideFromData`.
  static constexpr DataKey<std::string> BUTTON_DATA_KEY{"CONFIRM"};

  void Describe(Fields& fields) override;

 private:
  void Apply(const DataChannel& data) override;

  Ref<DynamicLocalize> title_;
  Ref<DynamicLocalize> message_;
  Ref<DynamicLocalize> subtitle_;
};

/// Takes the same two entries as `Popup`, either as terms or, through its own keys, with variables.
///
///     PopupHeader: {titleLabel: Title, subtitleLabel: Subtitle}
class PopupHeader final : public PopupTexts {
 public:
  static constexpr DataKey<LocalizedString> TITLE_DATA_KEY{Popup::TITLE_DATA_KEY.ID};
  static constexpr DataKey<LocalizedString> SUBTITLE_DATA_KEY{Popup::SUBTITLE_DATA_KEY.ID};

  void Describe(Fields& fields) override;

 private:
  void Apply(const DataChannel& data) override;

  Ref<DynamicLocalize> titleLabel_;
  Ref<DynamicLocalize> subtitleLabel_;
};

/// The message with its variables.
///
///     PopupMessage: {messageLabel: Message}
class PopupMessage final : public PopupTexts {
 public:
  void Describe(Fields& fields) override;

 private:
  void Apply(const DataChannel& data) override;

  Ref<DynamicLocalize> messageLabel_;
};

/// Says what the player is waiting for. The label is optional, and is hidden unless the input has a term.
///
///     SpinnerPopup: {reason: Reason}
class SpinnerPopup final : public SceneComponent, public IInputReceiver {
 public:
  static constexpr DataKey<std::string> REASON_FOR_LOADING_DATA_KEY{"Reason"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  Ref<DynamicLocalize> reason_;
};

}  // namespace game

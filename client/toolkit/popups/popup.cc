#include "client/toolkit/popups/popup.h"

#include <any>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

/// The layer's data may lack a term that an input brings later, so a label that was hidden has to come back.
void ShowTermOrHide(const Ref<DynamicLocalize>& label, const std::string& term) {
  if (!label) return;
  label->SetTerm(term);
  label->Owner().SetActive(!term.empty());
}

void ShowHeaderEntry(const Ref<DynamicLocalize>& label, const std::any* entry) {
  if (const auto* term = std::any_cast<std::string>(entry)) return ShowTermOrHide(label, *term);
  const auto* text = std::any_cast<LocalizedString>(entry);
  if (!text || !label) return;
  label->SetLocalizedString(*text);
  label->Owner().SetActive(true);
}

}  // namespace

void Popup::Describe(Fields& fields) {
  fields.Add("title", title_);
  fields.Add("message", message_);
  fields.Add("subtitle", subtitle_);
}

void Popup::Apply(const DataChannel& data) {
  title_->SetTerm(data.Get(TITLE_DATA_KEY, title_->GetTerm()));
  message_->SetTerm(data.Get(MESSAGE_DATA_KEY, message_->GetTerm()));
  ShowTermOrHide(subtitle_, data.Get(SUBTITLE_DATA_KEY));
}

void PopupHeader::Describe(Fields& fields) {
  fields.Add("titleLabel", titleLabel_);
  fields.Add("subtitleLabel", subtitleLabel_);
}

void PopupHeader::Apply(const DataChannel& data) {
  ShowHeaderEntry(titleLabel_, data.Get(TITLE_DATA_KEY.ID));
  ShowHeaderEntry(subtitleLabel_, data.Get(SUBTITLE_DATA_KEY.ID));
}

void PopupMessage::Describe(Fields& fields) { fields.Add("messageLabel", messageLabel_); }

void PopupMessage::Apply(const DataChannel& data) {
  if (!data.Has(Popup::MESSAGE_DATA_KEY.ID)) return;
  for (const auto& variable : data.Get(Popup::MESSAGE_VARIABLES_DATA_KEY)) messageLabel_->SetVariable(variable, false);
  ShowTermOrHide(messageLabel_, data.Get(Popup::MESSAGE_DATA_KEY));
}

void SpinnerPopup::Describe(Fields& fields) { fields.Add("reason", reason_); }

void SpinnerPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  ShowTermOrHide(reason_, eventData->Get(REASON_FOR_LOADING_DATA_KEY));
}

}  // namespace game

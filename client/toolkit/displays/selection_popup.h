// A selector that gets its options from the flow, and reports the player's choice to it. object_selector.h has its
// fields. It is opened with
//
//     SendEvent("PickBadge", {{BadgePopup::OPTIONS_PARAMETER, badges}, {BadgePopup::SELECTION_PARAMETER, current}});
#pragma once

#include <string>

#include "client/flow/data_channel.h"
#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/object_selector.h"

namespace game {

template <class T>
class SelectionPopup : public ObjectSelector<T>, public IEventSender, public IInputReceiver {
 public:
  /// For the popup's header, which takes a text or a `LocalizedString`.
  static constexpr std::string_view TITLE_PARAMETER = "TITLE";
  static constexpr DataKey<List<T>> OPTIONS_PARAMETER{"POPUP_OPTIONS"};
  // These two say what is selected at first, where the index wins. Both also come with "Selected".
  static constexpr DataKey<T> SELECTION_PARAMETER{"POPUP_SELECTION"};
  static constexpr DataKey<int> SELECTION_INDEX_PARAMETER{"POPUP_SELECTION_INDEX"};

  static constexpr const char* SELECTED_OUTPUT = "Selected";
  /// Sent by the popup's close button.
  static constexpr const char* CLOSE_OUTPUT = "Close";

  /// What the input lacks stays as it was.
  void ReceiveInput(const std::string&, const EventData& eventData) override {
    defaultIndex_ = eventData->Get(SELECTION_INDEX_PARAMETER, defaultIndex_);
    defaultSelection_ = eventData->Get(SELECTION_PARAMETER, defaultSelection_);

    // The preselection isn't the player's choice, so it isn't reported.
    SetListening(false);
    this->SetData(eventData->Get(OPTIONS_PARAMETER, this->data_));
    SetListening(this->IsActiveAndEnabled());
  }

 protected:
  T GetDefaultSelection() const override {
    const auto index = static_cast<size_t>(defaultIndex_);
    return this->data_ && index < this->data_->size() ? (*this->data_)[index] : defaultSelection_;
  }

  void OnEnabled() override {
    ObjectSelector<T>::OnEnabled();
    SetListening(true);
  }
  void OnDisabled() override { SetListening(false); }

 private:
  void SetListening(bool isListening) {
    this->SelectionChanged.template Unsubscribe<&SelectionPopup::ReportSelection>(this);
    if (isListening) this->SelectionChanged.template Subscribe<&SelectionPopup::ReportSelection>(this);
  }

  void ReportSelection() {
    if (!this->SelectedDisplay()) return;
    SendEvent(SELECTED_OUTPUT,
              {{SELECTION_INDEX_PARAMETER, this->SelectedIndex()}, {SELECTION_PARAMETER, this->Selection()}});
  }

  int defaultIndex_ = -1;
  T defaultSelection_{};
};

}  // namespace game

//     DebugLogLine: {textLabel: Text}      # a button calls Clicked
#pragma once

#include "client/developer/log/debug_log_list.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_element.h"
#include "engine/text/label.h"

namespace game {

/// Shows a message in one line, or all of it.
class DebugLogLine final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const DebugLogList::LogMessage* Message() const { return logMessage_; }
  void SetLogMessage(const DebugLogList::LogMessage& message, bool isExpanded, bool isStriped);
  void SetExpanded(bool isExpanded);

  Signal<DebugLogLine&> Clicked;

 private:
  void OnCreated() override;
  void RaiseClicked() { Clicked.Raise(*this); }

  Ref<Label> textLabel_;
  Ref<LayoutElement> layoutElement_;
  float originalLineHeight_ = 0;
  const DebugLogList::LogMessage* logMessage_ = nullptr;
};

}  // namespace game

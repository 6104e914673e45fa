#include "client/developer/log/debug_log_line.h"

#include <fmt/chrono.h>

#include "engine/assets/codecs.h"

namespace game {
namespace {

constexpr float MARGIN = 10;

Color GetTextColor(LogType type) {
  switch (type) {
    case LogType::Assert:
      return {0.5f, 0.5f, 0.5f, 1};
    case LogType::Warning:
      return {0.8f, 0.8f, 0, 1};
    case LogType::Log:
      return {0, 0, 0, 1};
    case LogType::Error:
    case LogType::Exception:
      break;
  }
  return {1, 0, 0, 1};
}

}  // namespace

void DebugLogLine::Describe(Fields& fields) {
  fields.Add("textLabel", textLabel_);
  fields.Add("Clicked", &DebugLogLine::RaiseClicked);
}

void DebugLogLine::OnCreated() {
  layoutElement_ = GetComponent<LayoutElement>();
  originalLineHeight_ = layoutElement_->Preferred().y;
}

void DebugLogLine::SetLogMessage(const DebugLogList::LogMessage& message, bool isExpanded, bool isStriped) {
  logMessage_ = &message;
  textLabel_->SetColor(GetTextColor(message.LogType));
  GetComponent<Image>()->SetColor(isStriped ? Color(0.96f, 0.96f, 0.98f, 1) : WHITE);
  SetExpanded(isExpanded);
}

void DebugLogLine::SetExpanded(bool isExpanded) {
  const std::tm time = fmt::localtime(static_cast<std::time_t>(ToEpochSeconds(logMessage_->Time)));
  std::string text = fmt::format("{:%I:%M:%S} {}", time, logMessage_->Message);
  if (isExpanded) text += "\n" + logMessage_->StackTrace.ToText();
  textLabel_->SetWraps(isExpanded);
  textLabel_->SetOverflow(isExpanded ? TextOverflow::Overflow : TextOverflow::Ellipsis);
  textLabel_->SetText(text);
  layoutElement_->SetPreferred({-1, isExpanded ? textLabel_->PreferredHeight() + MARGIN : originalLineHeight_});
}

}  // namespace game

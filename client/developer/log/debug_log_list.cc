#include "client/developer/log/debug_log_list.h"

#include "client/developer/log/debug_log_filter_control.h"
#include "client/developer/log/debug_log_line.h"
#include "client/toolkit/text/string_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/scene/instantiate.h"

namespace game {

void DebugLogList::Describe(Fields& fields) {
  fields.Add("contentParent", contentParent_);
  fields.Add("LogLineTemplate", logLineTemplate_);
  fields.Add("scrollRect", scrollRect_);
  fields.Add("filterControl", filterControl_);
  fields.Add("ScrollToBottom", &DebugLogList::ScrollToBottom);
}

void DebugLogList::OnStart() {
  filterControl_->LogTypeToggle.Subscribe<&DebugLogList::LogTypeToggled>(this);
  filterControl_->LogStringFilterChange.Subscribe<&DebugLogList::LogStringFilterChanged>(this);
  scrollRect_->CreateItemCallback = [this](int index, const Ref<SceneObject>& pooled) {
    return GetListItem(index, pooled);
  };
}

void DebugLogList::SetLogList(const Messages& messages) {
  logList_ = &messages;
  StartAgain();
}

void DebugLogList::LogListUpdated() { scrollRect_->CheckForNewItems(); }

void DebugLogList::ScrollToBottom() {
  GetFilteredLogMessageFromIndex(static_cast<int>(logList_->size()));  // looks at all
  scrollRect_->ForceToBottom(static_cast<int>(filteredLogList_.size()) - 1);
}

Ref<SceneObject> DebugLogList::GetListItem(int index, const Ref<SceneObject>& pooledObject) {
  const LogMessage* message = GetFilteredLogMessageFromIndex(index);
  if (!message) return nullptr;
  const Ref<SceneObject> item = pooledObject ? pooledObject : Instantiate(*logLineTemplate_, contentParent_.Get());
  const Ref<DebugLogLine> line = item->GetComponent<DebugLogLine>();
  if (!pooledObject) line->Clicked.Subscribe<&DebugLogList::OnLineClicked>(this);
  if (line == expandedLine_) expandedLine_ = nullptr;
  if (message == expandedMessage_) expandedLine_ = line;
  line->SetLogMessage(*message, message == expandedMessage_, index % 2 == 1);
  return item;
}

const DebugLogList::LogMessage* DebugLogList::GetFilteredLogMessageFromIndex(int index) {
  if (index < 0 || !logList_) return nullptr;
  const auto position = static_cast<size_t>(index);
  for (; position >= filteredLogList_.size(); ++filteredIndex_) {
    if (filteredIndex_ == logList_->size()) return nullptr;
    const LogMessage& next = (*logList_)[filteredIndex_];
    if (IsShown(next)) filteredLogList_.push_back(&next);
  }
  return filteredLogList_[position];
}

bool DebugLogList::IsShown(const LogMessage& message) const {
  const auto filter = logTypeFilters_.find(message.LogType);
  return (filter == logTypeFilters_.end() || filter->second) && ContainsIgnoreCase(message.Message, filterString_);
}

void DebugLogList::LogTypeToggled(LogType type, bool isOn) {
  logTypeFilters_[type] = isOn;
  StartAgain();
}

void DebugLogList::LogStringFilterChanged(const std::string& text) {
  filterString_ = text;
  StartAgain();
}

void DebugLogList::StartAgain() {
  filteredIndex_ = 0;
  filteredLogList_.clear();
  scrollRect_->Clear();
}

void DebugLogList::OnLineClicked(DebugLogLine& line) {
  const bool wasExpanded = line.Message() == expandedMessage_;
  if (expandedLine_) expandedLine_->SetExpanded(false);
  expandedMessage_ = wasExpanded ? nullptr : line.Message();
  expandedLine_ = wasExpanded ? nullptr : &line;
  line.SetExpanded(!wasExpanded);
}

}  // namespace game

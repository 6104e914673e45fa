//     DebugLogList: {contentParent: Items, LogLineTemplate: log_line.yaml, scrollRect: Lines, filterControl: Bar}
#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "base/log.h"
#include "base/utc_time.h"
#include "client/developer/log/stack_trace.h"
#include "client/toolkit/lists/pooled_scroll_rect.h"
#include "engine/scene/scene_component.h"

namespace game {

class DebugLogFilterControl;
class DebugLogLine;

/// The testers' view of the log. It looks at each message once, when the list gets there, and only the lines in view
/// are objects. A tap on a line shows all of it, with the functions that led to it.
class DebugLogList final : public SceneComponent {
 public:
  struct LogMessage {
    std::string Message;
    game::StackTrace StackTrace;
    game::LogType LogType;
    UtcTime Time;
  };
  using Messages = std::deque<LogMessage>;

  void Describe(Fields& fields) override;

  /// They must outlive this. More may follow at their end, and then `LogListUpdated` is to be called.
  void SetLogList(const Messages& messages);
  void LogListUpdated();
  void ScrollToBottom();

 private:
  void OnStart() override;

  Ref<SceneObject> GetListItem(int index, const Ref<SceneObject>& pooledObject);
  /// Null past the last one.
  const LogMessage* GetFilteredLogMessageFromIndex(int index);
  bool IsShown(const LogMessage& message) const;
  void LogTypeToggled(LogType type, bool isOn);
  void LogStringFilterChanged(const std::string& text);
  void StartAgain();
  void OnLineClicked(DebugLogLine& line);

  Ref<SceneObject> contentParent_;
  Ref<SceneObject> logLineTemplate_;
  Ref<PooledScrollRect> scrollRect_;
  Ref<DebugLogFilterControl> filterControl_;

  const Messages* logList_ = nullptr;
  std::map<LogType, bool> logTypeFilters_;  // a type without an entry is shown
  std::string filterString_;
  std::vector<const LogMessage*> filteredLogList_;
  size_t filteredIndex_ = 0;  // of the next message to look at
  const LogMessage* expandedMessage_ = nullptr;
  Ref<DebugLogLine> expandedLine_;
};

}  // namespace game

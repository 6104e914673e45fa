/*
 * Imitates a phone's services by noting each call from the interface with `Record` and letting the
 * `Works` switch decide the outcome. Answers go through `AnswerLater`, as the interfaces promise
 * them for later. Scheduled notifications stay in a map until they are cancelled or opened; time
 * alone doesn't remove them.
 */
#include "engine/device/phone_stand_ins.h"

namespace game {

void SystemStandIn::SetKeepAwake(bool keepAwake) {
  Record("SetKeepAwake({})", keepAwake);
  wantsToStayAwake_ = keepAwake;
}

bool SystemStandIn::OpenLink(const std::string& url) {
  Record("OpenLink({})", url);
  return Works;
}

bool SystemStandIn::Share(const std::string& caption, const std::string& message) {
  Record("Share({}, {})", caption, message);
  return Works;
}

void SystemStandIn::RequestPermission(const std::string& permission, std::function<void(bool)> answer) {
  Record("RequestPermission({})", permission);
  // `Works` is copied at the request, so changing it before the answer doesn't alter the outcome,
  // unlike in `LoadLaunchId`.
  AnswerLater([answer = std::move(answer), isGranted = Works] { answer(isGranted); });
}

void HapticsStandIn::Impact(HapticFeedbackKind kind) { Record("Impact({})", static_cast<int>(kind)); }

int NotificationsStandIn::Schedule(const std::string& title, const std::string& body, int seconds) {
  Record("Schedule({}, {}, {})", title, body, seconds);
  if (!Works || scheduled_.size() == MAX_SCHEDULED) return NO_ID;
  // The first id is 1, and ids aren't reused after a cancel, so an old id can't hit a newer
  // notification.
  scheduled_[++lastId_] = {title, body, seconds};
  return lastId_;
}

void NotificationsStandIn::Cancel(int id) {
  Record("Cancel({})", id);
  scheduled_.erase(id);
}

void NotificationsStandIn::CancelAll() {
  Record("CancelAll()");
  scheduled_.clear();
}

void NotificationsStandIn::LoadLaunchId() {
  Record("LoadLaunchId()");
  AnswerLater([this] { LaunchIdLoaded.Raise(Works ? LaunchId : NO_ID); });
}

void NotificationsStandIn::Open(int id) {
  // Erasing first means that a second tap, or an unknown id, raises nothing.
  if (scheduled_.erase(id) > 0) AnswerLater([this, id] { Opened.Raise(id); });
}

}  // namespace game

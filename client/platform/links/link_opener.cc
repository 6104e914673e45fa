#include "client/platform/links/link_opener.h"

#include <utility>

#include "client/platform/current_device.h"

namespace game {

void LinkOpener::TryOpenLink(std::vector<std::string> prioritizedLinks, std::function<void(bool)> report) {
  Ref<LinkOpener>& instance = App::Current().Global<Ref<LinkOpener>>();
  if (instance) return;
  instance = SceneObject::Create("FacebookHelper")->AddComponent<LinkOpener>();
  instance->Start(instance->OpenLinks(std::move(prioritizedLinks), std::move(report)));
}

Routine LinkOpener::OpenLinks(std::vector<std::string> links, std::function<void(bool)> report) {
  bool hasOpened = false;
  App::Current().PauseChanged.Subscribe(this, [this](bool) { didLeaveApplication_ = true; });
  App::Current().FocusChanged.Subscribe(this, [this](bool) { didLeaveApplication_ = true; });
  for (const std::string& link : links) {
    if (link.empty() || !CurrentDevice().System().OpenLink(link)) continue;
    hasOpened = true;
    co_await Seconds(LINK_INTERVAL);
    if (didLeaveApplication_) break;
  }
  if (report) report(hasOpened);
  Owner().Destroy();
}

}  // namespace game

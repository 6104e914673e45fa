#include "client/platform/links/link_opener.h"

#include <utility>

#include "client/platform/current_device.h"

namespace game {

void LinkOpener::TryOpenLink(std::vector<std::string> prioritizedLinks) {
  Ref<LinkOpener>& instance = App::Current().Global<Ref<LinkOpener>>();
  if (instance) return;
  instance = SceneObject::Create("FacebookHelper")->AddComponent<LinkOpener>();
  instance->Start(instance->OpenLinks(std::move(prioritizedLinks)));
}

Routine LinkOpener::OpenLinks(std::vector<std::string> links) {
  App::Current().PauseChanged.Subscribe(this, [this](bool) { didLeaveApplication_ = true; });
  App::Current().FocusChanged.Subscribe(this, [this](bool) { didLeaveApplication_ = true; });
  for (const std::string& link : links) {
    if (link.empty() || !CurrentDevice().System().OpenLink(link)) continue;
    co_await Seconds(LINK_INTERVAL);
    if (didLeaveApplication_) break;
  }
  Owner().Destroy();
}

}  // namespace game

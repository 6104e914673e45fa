#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// Tries links in their order, until one takes the player out of the application.
class LinkOpener final : public SceneComponent {
 public:
  /// How long a link has for that, in seconds.
  static constexpr double LINK_INTERVAL = 0.5;

  /// Does nothing while an earlier list is being tried. Reports whether the device took any of them.
  static void TryOpenLink(std::vector<std::string> prioritizedLinks, std::function<void(bool hasOpened)> report = {});

 private:
  Routine OpenLinks(std::vector<std::string> links, std::function<void(bool hasOpened)> report);

  bool didLeaveApplication_ = false;
};

}  // namespace game

#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// Tries links in their order, until one takes the player out of the application.
class LinkOpener final : public SceneComponent {
 public:
  /// How long a link has for that, in seconds.
  static constexpr double LINK_INTERVAL = 0.5;

  /// Does nothing while an earlier list is being tried.
  static void TryOpenLink(std::vector<std::string> prioritizedLinks);

 private:
  Routine OpenLinks(std::vector<std::string> links);

  bool didLeaveApplication_ = false;
};

}  // namespace game

#pragma once

#include <vector>

#include "client/battle/view/graphics_interpolator.h"
#include "engine/scene/scene_object.h"

namespace game {

/// For an interpolator: the components of class T on its entity's current graphic.
template <class T>
class VisualizerList {
 public:
  /// Searches whenever a graphic is placed, and then has the owner show its value on the new one.
  VisualizerList(IGameItemInterpolator& owner, GraphicsInterpolator& graphics, Inactive inactive) {
    const auto search = [this, inactive](GraphicsInterpolator& loaded) {
      if (loaded.Graphic()) found_ = loaded.Graphic()->GetComponentsInChildren<T>(inactive);
    };
    search(graphics);
    graphics.GraphicLoaded.Subscribe(&owner, [search, &owner](GraphicsInterpolator& loaded) {
      search(loaded);
      owner.Refresh();
    });
  }
  VisualizerList(const VisualizerList&) = delete;
  VisualizerList& operator=(const VisualizerList&) = delete;

  /// Skips those that have been destroyed.
  template <class Action>
  void ForEach(const Action& action) const {
    for (size_t i = 0; i < found_.size(); ++i) {
      if (T* visualizer = found_[i].Get()) action(*visualizer);
    }
  }

 private:
  std::vector<Ref<T>> found_;
};

}  // namespace game

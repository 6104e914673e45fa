#pragma once

#include "client/battle/view/graphic_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Image;

/// Fills a bar from a unit's deployment until it becomes active, and then hides it.
///
///     ActivatingDisplay:
///       activatingBar: Activating/Fill      # an Image of the type Filled
///       root: Activating                    # what is hidden
class ActivatingDisplay final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<Image> activatingBar_;
  Ref<SceneObject> root_;
};

}  // namespace game

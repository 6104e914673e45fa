//     NextScreens: {screens: [menus/army/army.yaml]}
#pragma once

#include <vector>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Lets large screens be loaded together with the one that leads to them, so that they open without a pause.
class NextScreens final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("screens", screens_); }

 private:
  std::vector<Ref<SceneObject>> screens_;
};

}  // namespace game

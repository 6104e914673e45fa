#pragma once

#include "engine/scene/transform.h"

namespace game {

/// When it is created, moves its object under another, onto that one's origin and axes. Its size in the world stays.
///
///     AttachToSceneObject: {parent: Hand}
class AttachToSceneObject final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;

  Ref<Transform> parent_;
};

}  // namespace game

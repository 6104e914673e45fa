#include "client/battle/view/spawn_on_destruction.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void SpawnOnDestruction::Describe(Fields& fields) {
  fields.Add("objects", objects_);
  fields.Add("targetTransform", targetTransform_);
  fields.Add("lifeTime", lifeTime_);
  fields.Add("isActive", isActive_);
}

void SpawnOnDestruction::SetTargetTransform(Ref<Transform> target) { targetTransform_ = std::move(target); }

void SpawnOnDestruction::BeforeDestroy() {
  if (!isActive_ || std::exchange(hasExecuted_, true)) return;
  const Transform& place = targetTransform_ ? *targetTransform_ : GetTransform();
  for (const Ref<SceneObject>& original : objects_) {
    if (!original || !Owner().Parent()) continue;
    const Ref<SceneObject> copy = Instantiate(*original, place.Position(), place.Rotation(), Owner().Parent());
    if (copy) copy->Destroy(lifeTime_);
  }
}

}  // namespace game

#include "client/battle/view/transform_interpolator.h"

#include "client/battle/view/game_view.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/toolkit/layout/object_helpers.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"

namespace game {

TransformInterpolator::Values::Values(const TransformComponent& component)
    : Position(ToVector3(component.Position())),
      Degrees(glm::degrees(ToVector3(component.Rotation()))),
      Scale(ToVector3(component.Scale())) {}

TransformInterpolator::TransformInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      transform_(&SceneObject::Create(viewItem.ID, view.Container())->GetTransform()) {
  ShowOnlyChanges();
}

void TransformInterpolator::SetValue(const TransformComponent& value) { ApplyValues(Values(value)); }

void TransformInterpolator::Interpolate(const TransformComponent& before, const TransformComponent& after,
                                        float delta) {
  if (HasNewValues()) {
    start_ = Values(before);
    way_ = Values(after);
    way_.Position -= start_.Position;
    way_.Scale -= start_.Scale;
    for (int axis = 0; axis < 3; ++axis) way_.Degrees[axis] = DeltaAngle(start_.Degrees[axis], way_.Degrees[axis]);
  }
  Values now = start_;
  now.Position += way_.Position * delta;
  now.Degrees += way_.Degrees * delta;
  now.Scale += way_.Scale * delta;
  ApplyValues(now);
}

void TransformInterpolator::ApplyValues(const Values& values) {
  game::Transform* anchor = transform_.Get();
  if (!anchor) return;
  // The container is at the origin, so local values are also the world's.
  const Values old = std::exchange(shown_, values);
  if (shown_.Position != old.Position) anchor->SetLocalPosition(shown_.Position);
  if (shown_.Scale != old.Scale) anchor->SetLocalScale(shown_.Scale);
  const Vector3 degrees = shown_.Degrees;
  if (degrees == old.Degrees) return;
  const bool isUpright = degrees.x == 0 && degrees.z == 0;  // as nearly all are, and it takes a third of the time
  rotation_ = isUpright ? glm::angleAxis(glm::radians(degrees.y), WORLD_UP) : FromEulerAngles(degrees);
  anchor->SetLocalRotation(rotation_);
}

void TransformInterpolator::DestroyTransform() {
  if (transform_ && !std::exchange(isReleased_, true)) transform_->Owner().AddComponent<DestroyWhenNoChildren>();
}

}  // namespace game

#include "client/battle/view/transform_interpolator.h"

#include "client/battle/view/game_view.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/toolkit/layout/object_helpers.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

Vector3 GetDegrees(const TransformComponent& value) { return glm::degrees(ToVector3(value.Rotation())); }

}  // namespace

TransformInterpolator::TransformInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      transform_(&SceneObject::Create(viewItem.ID, view.Container())->GetTransform()) {
  ShowOnlyChanges();
}

void TransformInterpolator::SetValue(const TransformComponent& value) {
  ApplyValues(ToVector3(value.Position()), GetDegrees(value), ToVector3(value.Scale()));
}

void TransformInterpolator::Interpolate(const TransformComponent& before, const TransformComponent& after,
                                        float delta) {
  const auto blend = [delta](Vector3 from, Vector3 to) { return from + (to - from) * delta; };
  Vector3 degrees = GetDegrees(before);
  const Vector3 target = GetDegrees(after);
  for (int axis = 0; axis < 3; ++axis) {
    if (degrees[axis] != target[axis]) degrees[axis] = LerpAngle(degrees[axis], target[axis], delta);
  }
  ApplyValues(blend(ToVector3(before.Position()), ToVector3(after.Position())), degrees,
              blend(ToVector3(before.Scale()), ToVector3(after.Scale())));
}

void TransformInterpolator::ApplyValues(Vector3 position, Vector3 degrees, Vector3 scale) {
  game::Transform* anchor = transform_.Get();
  if (!anchor) return;
  // The container is at the origin, so local values are also the world's.
  if (position != position_) anchor->SetLocalPosition(position_ = position);
  if (scale != scale_) anchor->SetLocalScale(scale_ = scale);
  if (degrees == degrees_) return;
  degrees_ = degrees;
  const bool isUpright = degrees.x == 0 && degrees.z == 0;  // as nearly all are, and it takes a third of the time
  rotation_ = isUpright ? glm::angleAxis(glm::radians(degrees.y), WORLD_UP) : FromEulerAngles(degrees);
  anchor->SetLocalRotation(rotation_);
}

void TransformInterpolator::DestroyTransform() {
  if (transform_ && !std::exchange(isReleased_, true)) transform_->Owner().AddComponent<DestroyWhenNoChildren>();
}

}  // namespace game

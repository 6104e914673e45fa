#pragma once

#include "client/battle/view/base_interpolator.h"
#include "engine/scene/transform.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// Owns the entity's anchor, the object that its graphic hangs from, and moves it. When the entity is gone, the anchor
/// stays for as long as it has children, and the readings keep their last values.
class TransformInterpolator final : public BaseInterpolator<TransformComponent> {
 public:
  TransformInterpolator(GameView& view, GameViewItem& viewItem);

  Vector3 Position() const { return position_; }
  Quaternion Rotation() const { return rotation_; }
  Vector3 Forward() const { return rotation_ * WORLD_FORWARD; }
  Vector3 Scale() const { return scale_; }
  /// The anchor's.
  const Ref<game::Transform>& Transform() const { return transform_; }

  int Priority() const override { return 30; }
  void OnItemExpired() override { DestroyTransform(); }
  void Dispose() override { DestroyTransform(); }

 private:
  void OnDeactivate() override { DestroyTransform(); }
  void SetValue(const TransformComponent& value) override;
  void Interpolate(const TransformComponent& before, const TransformComponent& after, float delta) override;
  void ApplyValues(Vector3 position, Vector3 degrees, Vector3 scale);
  void DestroyTransform();

  Vector3 position_{0};
  Vector3 degrees_{0};
  Quaternion rotation_ = NO_ROTATION;
  Vector3 scale_{1};
  Ref<game::Transform> transform_;
  bool isReleased_ = false;
};

}  // namespace game

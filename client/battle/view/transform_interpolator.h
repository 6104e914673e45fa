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

  Vector3 Position() const { return shown_.Position; }
  Quaternion Rotation() const { return rotation_; }
  Vector3 Forward() const { return rotation_ * WORLD_FORWARD; }
  Vector3 Scale() const { return shown_.Scale; }
  /// The anchor's.
  const Ref<game::Transform>& Transform() const { return transform_; }

  int Priority() const override { return 30; }
  void OnItemExpired() override { DestroyTransform(); }
  void Dispose() override { DestroyTransform(); }

 private:
  void OnDeactivate() override { DestroyTransform(); }
  void SetValue(const TransformComponent& value) override;
  void Interpolate(const TransformComponent& before, const TransformComponent& after, float delta) override;
  struct Values {
    Values() = default;
    explicit Values(const TransformComponent& component);

    Vector3 Position{0};
    Vector3 Degrees{0};
    Vector3 Scale{1};
  };

  void ApplyValues(const Values& values);
  void DestroyTransform();

  Values shown_;
  Quaternion rotation_ = NO_ROTATION;
  Values start_, way_;  // where it comes from, and how far it goes
  Ref<game::Transform> transform_;
  bool isReleased_ = false;
};

}  // namespace game

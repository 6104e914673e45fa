#pragma once

#include <cstdint>
#include <string>

#include "client/flow/screen_parts.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;
class GameViewItem;
class RectTransform;
class TransformInterpolator;

class IWorldPositionProvider {
 public:
  virtual Vector3 WorldPosition() const = 0;

 protected:
  ~IWorldPositionProvider() = default;
};

/// Moves a rectangle on a canvas to where the camera sees a point of the world, whatever its anchors are.
void PlaceOverWorldPoint(RectTransform& rect, const Camera& worldCamera, Vector3 worldPoint);

/// An element of the HUD that stays over a point of the battlefield.
///
///     WorldMarker: {worldPosition: [0, 2, -10]}
class WorldMarker : public SceneComponent, public IDataInteractor, public IWorldPositionProvider {
 public:
  void Describe(Fields& fields) override;

  Vector3 WorldPosition() const override { return worldPosition_; }
  void SetWorldPosition(Vector3 position) { worldPosition_ = position; }

 protected:
  virtual void UpdatePosition();

 private:
  /// Late, when the camera has moved.
  void OnLateFrame() override { UpdatePosition(); }

  Vector3 worldPosition_{0};
  Ref<Camera> worldCamera_;
};

/// A marker that follows the first living entity with a certain component. It searches again when it is re-enabled.
///
///     ZozizEntityMarker:
///       componentTypeName: Game.Core.HealthComponent
///       worldOffset: [0, 3, 0]
///       filterFaction: true
///       faction: 1
///       filterLocation: true
///       location: [10, 0, 0]
///       locationThreshold: 5
class ZozizEntityMarker final : public WorldMarker {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override { zozizTransform_ = nullptr; }
  void UpdatePosition() override;
  void FindEntity();
  bool PassesFilters(const GameViewItem& item) const;

  std::string componentTypeName_;
  Vector3 worldOffset_{0};
  bool filterFaction_ = false;
  int32_t faction_ = -1;
  bool filterLocation_ = false;
  Vector3 location_{0};
  float locationThreshold_ = 5;
  Ref<TransformInterpolator> zozizTransform_;
};

}  // namespace game

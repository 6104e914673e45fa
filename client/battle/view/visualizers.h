// What a component on an entity's graphic derives from to show a part of the entity's state. The interpolators find
// them whenever a graphic is placed.
#pragma once

#include <cstdint>

#include "engine/core/object.h"
#include "engine/math/vectors.h"
#include "simulation/math/fixed.h"

namespace game {

class Entity;
class GameViewItem;

/// Shows a reload, a door that opens, the time until the next wave, or the course of a status effect.
class IProgressVisualizer {
 public:
  bool IsAttacking() const { return isAttacking_; }
  virtual void SetIsAttacking(bool isAttacking) { isAttacking_ = isAttacking; }
  /// From 0 to 1.
  float Progress() const { return progress_; }
  virtual void SetProgress(float progress) { progress_ = progress; }

 protected:
  ~IProgressVisualizer() = default;

 private:
  bool isAttacking_ = false;
  float progress_ = 0;
};

/// On the root of the graphic of a deployment's preview. The values are set in every frame, in this order.
class IPreviewVisualizer {
 public:
  const Entity* InventoryEntity() const { return inventoryEntity_; }
  virtual void SetInventoryEntity(const Entity* blueprint) { inventoryEntity_ = blueprint; }
  int32_t Level() const { return level_; }
  virtual void SetLevel(int32_t level) { level_ = level; }
  int32_t FactionID() const { return factionID_; }
  virtual void SetFactionID(int32_t factionID) { factionID_ = factionID; }
  const Ref<GameViewItem>& ViewItem() const { return viewItem_; }
  virtual void SetViewItem(const Ref<GameViewItem>& viewItem) { viewItem_ = viewItem; }

  /// The local player has let go of the card.
  virtual void DeployStarted() = 0;

 protected:
  ~IPreviewVisualizer() = default;

 private:
  const Entity* inventoryEntity_ = nullptr;
  int32_t level_ = 0;
  int32_t factionID_ = 0;
  Ref<GameViewItem> viewItem_;
};

class IHealthVisualizer {
 public:
  /// `health` goes from 0 to 1. With `hide`, the last damage is to be shown without effects.
  virtual void SetHealth(Fixed health, bool hide) = 0;

 protected:
  ~IHealthVisualizer() = default;
};

class ICriticalVisualizer {
 public:
  /// Called for every value that is shown while the last damage was a critical hit.
  virtual void Critical() = 0;

 protected:
  ~ICriticalVisualizer() = default;
};

class IProjectileHitVisualizer {
 public:
  /// All are in the world. `impactNormal` is the projectile's direction.
  virtual void OnProjectileHit(Vector3 position, Vector3 surfaceNormal, Vector3 impactNormal) = 0;

 protected:
  ~IProjectileHitVisualizer() = default;
};

class ITurretVisualizer {
 public:
  /// The angles are in degrees. `fired` is true in the one frame in which a shot is seen.
  virtual void UpdateVisuals(float yaw, float pitch, bool fired) = 0;

 protected:
  ~ITurretVisualizer() = default;
};

class IFiredVisualizer {
 public:
  virtual void Fired() = 0;

 protected:
  ~IFiredVisualizer() = default;
};

/// Gets the values of a component of class T around the view's time. `delta` goes from 0 to 1.
template <class T>
class IComponentVisualizer {
 public:
  virtual void Show(const T& before, const T& after, float delta) = 0;

 protected:
  ~IComponentVisualizer() = default;
};

/// Is told by the graphic's destructor when the entity is gone and the graphic begins to play its end.
class IDestroyInteractor {
 public:
  virtual void DestroyStarted() = 0;

 protected:
  ~IDestroyInteractor() = default;
};

}  // namespace game

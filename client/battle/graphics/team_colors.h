#pragma once

#include <optional>
#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/graphics/draw_list.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/math/color.h"

namespace game {

class ModelRenderer;

/// Paints the models on and below its object blue for the local player and red for all others, also after the entity
/// has changed sides. With a radius, `TeamRings` draws a ring and a shadow on the ground below it.
///
///     TeamColors: {ringRadius: 0.9}
class TeamColors final : public SceneComponent, public IViewItemInteractor, public IDestroyInteractor {
 public:
  static constexpr Color OWN = {0.184f, 0.49f, 1, 1};
  static constexpr Color ENEMY = {0.941f, 0.204f, 0.235f, 1};

  void Describe(Fields& fields) override;
  void SetViewItem(const Ref<GameViewItem>& viewItem) override;
  void DestroyStarted() override;

  bool IsOwn() const { return isOwn_; }
  float RingRadius() const { return ringRadius_; }
  /// The ring fades with the model, and when the entity is gone.
  float RingOpacity() const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Paint();

  float ringRadius_ = 0;
  bool isOwn_ = false;
  Ref<ModelRenderer> firstModel_;
  std::optional<double> deathTime_;
};

/// Draws the rings and shadows of all `TeamColors` in one call. A friend's ring is smooth and an enemy's has spikes, so
/// that nobody has to tell blue from red. The battle's scene has one.
///
///     TeamRings: {material: rings.yaml}
class TeamRings final : public Drawable {
 public:
  void Describe(Fields& fields) override;
  void AddDrawCalls(DrawList& list) override;

 private:
  Ref<Material> material_;
  Owned<Mesh> mesh_;
};

}  // namespace game

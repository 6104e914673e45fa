#pragma once

#include "client/battle/previews/post_render_drawer.h"
#include "client/flow/screen_parts.h"
#include "engine/math/color.h"
#include "simulation/match/game_command.h"

namespace game {

class GameCamera;
class GameFacade;
class GameViewItem;
class Material;

/// Draws the player's deployment zone on the ground while a unit's card is dragged, and where the zone never reaches.
///
///     DeploymentAreaVisualization:
///       deploymentAreaMaterial: zone.yaml
///       deploymentAreaColor: "#5CE4FF"
///       blockedAreaMaterial: blocked_zone.yaml
///       blockedAreaColor: "#F0343C"
class DeploymentAreaVisualization final : public PostRenderDrawer, public IDataInteractor {
 public:
  static constexpr float FADE_IN_SPEED = 3.5f;
  static constexpr float MIN_AREA_THICKNESS = 2;
  static constexpr float EDGE_THICKNESS = 10;

  void Describe(Fields& fields) override;

  /// From 0, hidden, to 1.
  float Progress() const { return animProgress_; }

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnPostRender() override;

  void OnCommand(const GameCommand& command);
  void OnPreview(GameViewItem& preview);
  void OnPreviewFinished();
  Routine AnimateOut();

  Ref<Material> deploymentAreaMaterial_;
  Ref<Material> blockedAreaMaterial_;
  Color deploymentAreaColor_ = WHITE;
  Color blockedAreaColor_ = WHITE;

  Owned<Material> deploymentAreaCopy_;
  Owned<Material> blockedAreaCopy_;
  Ref<GameFacade> gameFacade_;
  Ref<GameCamera> gameCamera_;
  Ref<GameViewItem> preview_;
  RoutineHandle animateOut_;
  float animProgress_ = 0;
  float targetProgress_ = 0;
};

}  // namespace game

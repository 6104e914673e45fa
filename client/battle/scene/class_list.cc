#include "client/battle/scene/class_list.h"

#include "client/battle/scene/battle_graphics_quality_manager.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/scene/match_helpers.h"
#include "client/battle/scene/render_scale.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleScene(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ActiveInZoziz>("ActiveInZoziz");
  classes.Register<BattleGraphicsQualityManager>("BattleGraphicsQualityManager");
  classes.Register<GameCamera>("GameCamera");
  classes.Register<GameCameraRenderTextureHandler>("GameCameraRenderTextureHandler");
  classes.Register<GamePauser>("GamePauser");
  classes.Register<GameRenderTexture>("GameRenderTexture");
  classes.Register<PauseGameButton>("PauseGameButton");
  classes.Register<SceneObjectActiveInZoziz>("SceneObjectActiveInZoziz");
}

}  // namespace game

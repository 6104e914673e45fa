#include "client/battle/scene/class_list.h"

#include "client/battle/scene/battle_graphics_quality_manager.h"
#include "client/battle/scene/camera_intro.h"
#include "client/battle/scene/camera_matcher.h"
#include "client/battle/scene/camera_procedural_anim.h"
#include "client/battle/scene/camera_shake.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/scene/gate_spawn_display.h"
#include "client/battle/scene/graphics_preloader.h"
#include "client/battle/scene/match_helpers.h"
#include "client/battle/scene/render_scale.h"
#include "client/battle/scene/scene_description.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleScene(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<BattleGraphicsQualityManager>();
  classes.Register<CameraIntro>();
  classes.Register<CameraMatcher>();
  classes.Register<CameraProceduralAnim>();
  classes.Register<CameraShake>();
  classes.Register<CameraShakeFX>();
  classes.Register<GameCamera>();
  classes.Register<GameCameraRenderTextureHandler>();
  classes.Register<GameRenderTexture>();
  classes.Register<GateSpawnController>();
  classes.Register<GateSpawnDisplay>();
  classes.Register<GraphicsPreloader>();
  classes.Register<LastGateFall>();
  classes.Register<SceneDescription>();
  classes.Register<SceneObjectActiveInZoziz>();
  classes.Register<TutorialGameCameraEffectStarter>();
}

}  // namespace game

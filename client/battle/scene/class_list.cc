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
  classes.Register<ActiveInZoziz>("ActiveInZoziz");
  classes.Register<BattleGraphicsQualityManager>("BattleGraphicsQualityManager");
  classes.Register<CameraIntro>("CameraIntro");
  classes.Register<CameraMatcher>("CameraMatcher");
  classes.Register<CameraProceduralAnim>("CameraProceduralAnim");
  classes.Register<CameraShake>("CameraShake");
  classes.Register<CameraShakeFX>("CameraShakeFX");
  classes.Register<GameCamera>("GameCamera");
  classes.Register<GameCameraRenderTextureHandler>("GameCameraRenderTextureHandler");
  classes.Register<GamePauser>("GamePauser");
  classes.Register<GameRenderTexture>("GameRenderTexture");
  classes.Register<GateSpawnController>("GateSpawnController");
  classes.Register<GateSpawnDisplay>("GateSpawnDisplay");
  classes.Register<GraphicsPreloader>("GraphicsPreloader");
  classes.Register<LastGateFall>("LastGateFall");
  classes.Register<PauseGameButton>("PauseGameButton");
  classes.Register<SceneDescription>("SceneDescription");
  classes.Register<SceneObjectActiveInZoziz>("SceneObjectActiveInZoziz");
  classes.Register<TutorialGameCameraEffectStarter>("TutorialGameCameraEffectStarter");
}

}  // namespace game

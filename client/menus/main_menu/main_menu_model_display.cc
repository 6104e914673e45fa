#include "client/menus/main_menu/main_menu_model_display.h"

#include <algorithm>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/content/resource_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "client/units/gacha_sounds.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/graphics/camera.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

constexpr double SECONDS_AT_EASE = 7;
constexpr float FADE_TIME = 0.2f;

}  // namespace

const Entity* MainMenuModelDisplay::FindChosenUnit() {
  const auto library = GetDocument<EntityLibrary>();
  if (const std::shared_ptr<PlayerArmy> army = Services::Get<PlayerDataService>().ActiveArmy()) {
    for (const std::string& id : army->UnitIds()) {
      const Entity* unit = library->Get(id);
      if (unit && IsHero(unit)) return unit;
    }
  }
  return library->Get(DEFAULT_CHOSEN_ENTITY);
}

void MainMenuModelDisplay::Describe(Fields& fields) {
  fields.Add("portraitType", portraitType_);
  fields.Add("modelTemplate", modelTemplate_);
  fields.Add("modelCamera", modelCamera_);
}

void MainMenuModelDisplay::OnStart() {
  if (portraitType_ == PortraitType::SpecificModelTemplate) return DisplayModel();
  PlayerDataService& player = Services::Get<PlayerDataService>();
  Follow<&MainMenuModelDisplay::ShowChosenUnit>(player.ActiveArmyChanged, player.ArmiesUpdated);
}

void MainMenuModelDisplay::ShowChosenUnit() { SetupModel(GetGachaModel(FindChosenUnit())); }

void MainMenuModelDisplay::SetupModel(const std::string& modelId, Vector3 cameraPosition, Vector3 cameraRotation,
                                      float cameraFov) {
  loading_.Stop();
  if (modelId.empty() || modelId == loadedModelId_) return;
  if (cameraPosition != Vector3(0)) modelCamera_->GetTransform().SetPosition(cameraPosition);
  if (cameraRotation != Vector3(0)) modelCamera_->GetTransform().SetEulerAngles(cameraRotation);
  if (cameraFov > 0) modelCamera_->SetFieldOfView(cameraFov);
  loading_ = Start(LoadModel(modelId));
}

Routine MainMenuModelDisplay::LoadModel(std::string modelId) {
  ResourceManagerService::Request<Ref<SceneObject>> request;
  Guard(this, "LoadModel", [&] { request = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(modelId); });
  while (request && !request->IsFinished()) co_await NextFrame();
  if (request) {
    modelTemplate_ = request->GetAsset();
    loadedModelId_ = modelId;
    DisplayModel();
  }
  Loaded.Raise();
}

void MainMenuModelDisplay::DisplayModel() {
  Clear();
  if (!modelTemplate_) return Log::Warning("[MainMenuModelDisplay] trying to show empty model!");
  model_ = Instantiate(*modelTemplate_, &Owner());
  Reset(model_->GetTransform());
  if (const auto audio = model_->GetComponentInChildren<GachaUnitAudio>()) audio->Destroy();
  acting_ = Start(ActNowAndThen(model_->GetComponentInChildren<ClipPlayer>()));
}

Routine MainMenuModelDisplay::ActNowAndThen(Ref<ClipPlayer> player) {
  while (player && player->DefaultState() && player->States().size() > 1) {
    co_await Seconds(SECONDS_AT_EASE);
    if (!player) co_return;
    const ClipState* byDefault = player->DefaultState();
    const ClipState& action =
        *std::ranges::find_if(player->States(), [byDefault](const ClipState& state) { return &state != byDefault; });
    player->CrossFade(action.Name(), FADE_TIME);
    co_await Seconds(action.Length() - FADE_TIME);
    if (player) player->CrossFade(byDefault->Name(), FADE_TIME);
  }
}

void MainMenuModelDisplay::Clear() {
  acting_.Stop();
  if (model_) model_->Destroy();
  model_ = nullptr;
}

}  // namespace game

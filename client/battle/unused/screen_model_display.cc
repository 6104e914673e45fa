/*
 * Loads the model that a unit's graphic names and puts it under the owner in place of the old one.
 * New data cancels the load under way, notes the wanted graphic and starts a routine, or clears
 * the display if nothing is wanted. The wanted name outlasts a wait for activation and is dropped
 * once the asset has arrived.
 */
#include "client/battle/unused/screen_model_display.h"

#include "client/battle/graphics/destructors.h"
#include "client/content/resource_manager_service.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {

void ScreenModelDisplay::Clear() {
  loadingRoutine_.Stop();
  wantedGraphic_.clear();
  DestroyChildrenImmediate(Owner());
}

void ScreenModelDisplay::OnDataChanged() {
  // A load still running for the old data would block `LoadIfWanted` and could later show the
  // wrong model.
  loadingRoutine_.Stop();
  wantedGraphic_.clear();
  BaseUnitComponentDisplay::OnDataChanged();
  wantedGraphic_.empty() ? Clear() : LoadIfWanted();
}

bool ScreenModelDisplay::TryDisplayData(const GraphicComponent& component) {
  wantedGraphic_ = component.Graphic();
  return true;
}

// An inactive object can't run routines, so the load may have to wait for `OnEnabled`.
void ScreenModelDisplay::LoadIfWanted() {
  if (!wantedGraphic_.empty() && Owner().IsActive() && !loadingRoutine_.IsRunning())
    loadingRoutine_ = Start(LoadModel());
}

Routine ScreenModelDisplay::LoadModel() {
  const auto request = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(wantedGraphic_);
  while (!request->IsFinished()) co_await NextFrame();
  // Without this, the next enabling would load the same model again.
  wantedGraphic_.clear();
  DestroyChildrenImmediate(Owner());
  const Ref<SceneObject> model = Instantiate(*request->GetAsset(), &Owner());
  if (!model) co_return;
  Reset(model->GetTransform());
  if (const Ref<SpawnOnDestruction> debris = model->GetComponent<SpawnOnDestruction>()) debris->SetIsActive(false);
}

}  // namespace game

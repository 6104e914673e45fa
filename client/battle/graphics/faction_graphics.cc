#include "client/battle/graphics/faction_graphics.h"

#include <algorithm>

#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

void SetSceneObjectsEnable(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) object->SetActive(isActive);
  }
}

}  // namespace

void ObjectsContainer::Describe(Fields& fields) {
  fields.Add("eventToTrigger", EventToTrigger);
  fields.Add("objectsToEnable", ObjectsToEnable);
  fields.Add("objectsToDisable", ObjectsToDisable);
}

void ObjectsContainer::Enable() {
  EventToTrigger.Raise();
  SetSceneObjectsEnable(ObjectsToEnable, true);
  SetSceneObjectsEnable(ObjectsToDisable, false);
}

void FactionDependentBehaviour::Describe(Fields& fields) {
  fields.Add("localFactionBehaviour", localFactionBehaviour_);
  fields.Add("notLocalFactionBehaviour", notLocalFactionBehaviour_);
}

void FactionDependentBehaviour::OnFrame() {
  if (!ViewItem()) return;
  SetEnabled(false);
  const bool isLocal = ViewItem()->GetInterpolator<FactionInterpolator>().LocalFaction();
  (isLocal ? localFactionBehaviour_ : notLocalFactionBehaviour_).Enable();
}

void FactionDependentMaterial::Describe(Fields& fields) {
  fields.Add("renderer", renderer_);
  fields.Add("materials", materials_);
}

void FactionDependentMaterial::OnFrame() {
  if (!ViewItem()) return;
  SetEnabled(false);
  const auto* faction = ViewItem()->TryGetInterpolator<FactionInterpolator>();
  if (!faction || !renderer_ || materials_.empty()) return;

  const int last = static_cast<int>(materials_.size()) - 1;
  renderer_->SetSharedMaterial(materials_[static_cast<size_t>(std::clamp(faction->FactionID() + 1, 0, last))]);
  for (const Ref<MaterialParamModifier>& modifier : renderer_->GetComponents<MaterialParamModifier>()) {
    modifier->UpdateMaterial(&renderer_->OwnMaterial());
  }
}

}  // namespace game

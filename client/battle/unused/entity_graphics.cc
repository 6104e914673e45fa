#include "client/battle/unused/entity_graphics.h"

#include <algorithm>

#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/previews/deploy_area_effects.h"
#include "client/battle/runner/view_faction.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/transform.h"

namespace game {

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

void AreaTargetterRadiusScaler::OnLateFrame() { GetTransform().SetLocalScale(Vector3(static_cast<float>(radius_))); }

void DeployAreaRotation::Describe(Fields& fields) { fields.Add("angleOffset", angleOffset_); }

void DeployAreaRotation::OnStart() {
  if (!ViewItem()) return;
  GetTransform().SetRotation(TurnWithZone(ViewItem()->View().LocalPlayer()->DeployArea(), angleOffset_));
}

}  // namespace game

#include "client/battle/graphics/faction_graphics.h"

#include "client/battle/graphics/team_colors.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/ribbon_renderer.h"
#include "engine/scene/scene_object.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/entities/entity.h"

namespace game {

namespace {

void SetSceneObjectsEnable(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) object->SetActive(isActive);
  }
}

void Tint(ColorGradient* gradient, Color color) {
  if (gradient->Keys.empty()) gradient->Keys.push_back({0, WHITE});
  for (ColorGradient::Key& key : gradient->Keys) key.Value = {color.r, color.g, color.b, key.Value.a};
}

}  // namespace

FactionInterpolator& GetSide(GameViewItem& item) {
  const auto* shot = item.GetComponent<ProjectileComponent>();
  GameViewItem* shooter = shot && shot->Instigator ? item.View().GetViewItem(shot->Instigator->UID()) : nullptr;
  return (shooter ? *shooter : item).GetInterpolator<FactionInterpolator>();
}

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
  (GetSide(*ViewItem()).LocalFaction() ? localFactionBehaviour_ : notLocalFactionBehaviour_).Enable();
}

void TeamTint::SetViewItem(const Ref<GameViewItem>& viewItem) {
  IViewItemInteractor::SetViewItem(viewItem);
  if (viewItem) Follow<&TeamTint::Paint>(GetSide(*viewItem).Updated);
}

void TeamTint::Paint() {
  const Color color = GetSide(*ViewItem()).LocalFaction() ? TeamColors::OWN : TeamColors::ENEMY;
  if (const Ref<RibbonRenderer> ribbon = GetComponent<RibbonRenderer>()) {
    ColorGradient colors = ribbon->Colors();
    Tint(&colors, color);
    ribbon->SetColors(colors);
  }
  if (const Ref<ParticleSystem> particles = GetComponent<ParticleSystem>()) {
    Tint(&particles->Settings().StartColor, color);
  }
}

}  // namespace game

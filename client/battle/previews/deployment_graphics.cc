#include "client/battle/previews/deployment_graphics.h"

#include <algorithm>
#include <variant>

#include "base/log.h"
#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/runner/view_faction.h"
#include "client/battle/view/game_view.h"
#include "client/content/load_request.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/math/rotations.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

namespace {

/// Gives the ghost the first model of a graphic, with its place and its idle clip. The graphic itself isn't copied,
/// because its sounds and effects would play.
void TakeLook(const SceneObject& graphic, ModelRenderer* ghost) {
  // The search includes inactive objects, so a model that is switched off in the graphic is found
  // too.
  const Ref<ModelRenderer> original = graphic.GetComponentInChildren<ModelRenderer>(Inactive::Include);
  if (!original) return;
  ghost->SetModel(original->GetModel());
  ghost->GetTransform().SetLocalPosition(original->GetTransform().LocalPosition());
  ghost->GetTransform().SetLocalRotation(original->GetTransform().LocalRotation());
  ghost->GetTransform().SetLocalScale(original->GetTransform().LocalScale());

  // The model and its place are already set here, so a graphic without an idle clip still gives a
  // ghost; only the animation is left out.
  const Ref<ClipPlayer> clips = original->GetComponent<ClipPlayer>();
  const Ref<ClipPlayer> player = ghost->GetComponent<ClipPlayer>();
  const ClipState* idle = clips && player ? clips->FindState("idle") : nullptr;
  if (!idle || !idle->Clip()) return;
  player->SetDefaultClip(const_cast<AnimationClip&>(*idle->Clip()));  // the player only reads it
  player->PlayDefault();
}

}  // namespace

void DeploymentGraphics::Describe(Fields& fields) {
  fields.Add("ghostDeployColor", ghostDeployColor_);
  fields.Add("deployReadyColor", deployReadyColor_);
  fields.Add("materializeCurve", materializeCurve_);
  fields.Add("pedestalTemplate", pedestalTemplate_);
  fields.Add("pedestalScale", pedestalScale_);
  fields.Add("modelInstance", modelInstance_);
}

Routine DeploymentGraphics::ShowGhosts() {
  while (!InventoryEntity() || !ViewItem()) co_await NextFrame();
  if (!modelInstance_ || !pedestalTemplate_) {
    Log::Error("[DeploymentGraphics] {} has no '{}' assigned!", Owner().Name(),
               modelInstance_ ? "pedestalTemplate" : "modelInstance");
    co_return;
  }
  BuildModels();

  // A map may preview a unit for a faction that is no player's, and that has no cooldown.
  const IViewFaction* faction = ViewItem()->View().GetFaction(FactionID());
  // Without a faction this loop is skipped, and the glow starts at once. If a command came before
  // the ghosts were built, the flag is already set and the same happens.
  while (faction && !deployed_ && ViewItem()) {
    // A command takes effect only after the input delay, so readiness is judged for that moment.
    // At time 10 with a delay of 0.2, a cooldown that ends at 10.1 counts as ready, while one that
    // ends at 10.3 doesn't.
    const bool canDeploy = faction->NextUnitDeploymentTime < ViewItem()->View().Time() + Fixed(GetInputDelay());
    Tint(canDeploy ? deployReadyColor_ : ghostDeployColor_);
    co_await NextFrame();
  }
  // The loop also ends when the view item goes away, and then there is no configuration from which
  // to read the input delay.
  if (ViewItem()) SpawnCommandReceived();
}

void DeploymentGraphics::BuildModels() {
  GameView& view = ViewItem()->View();
  const Vector3 center = GetTransform().Position();
  // Turns the squad towards the origin, with height left out: from (3, 0, 4) it looks along (-3,
  // 0, -4).
  const Quaternion rotation = LookRotation(Vector3(-center.x, 0, -center.z));
  const float pedestalSize = static_cast<float>(GetDeployRadiusSingleUnit(InventoryEntity())) * pedestalScale_;
  const std::string graphic = GetGraphic(InventoryEntity()).value_or("");

  // The offsets are in the squad's own frame, so they are rotated before they are added to its
  // centre.
  for (const Fixed3& offset : GetDeploymentOffsets(InventoryEntity())) {
    const Vector3 position = center + rotation * ToVector3(offset);
    // The first member uses the assigned instance itself and the others are clones of it, so a
    // squad of three adds only two models.
    const Ref<SceneObject> model = unitRenderers_.empty() ? modelInstance_ : Instantiate(*modelInstance_, &Owner());
    model->GetTransform().SetPosition(position);
    model->GetTransform().SetRotation(rotation);
    unitRenderers_.push_back(model->GetComponentInChildren<ModelRenderer>());

    const Ref<SceneObject> pedestal = Instantiate(*pedestalTemplate_, position, rotation, &Owner());
    pedestal->GetTransform().SetLocalScale(Vector3(pedestalSize));
    for (const Ref<Renderer>& part : pedestal->GetComponentsInChildren<Renderer>()) pedestalRenderers_.push_back(part);
  }

  for (const Ref<ModelRenderer>& ghost : unitRenderers_) {
    ghost->SetTeamColor(FactionID() == view.LocalPlayerID() ? TeamColors::OWN : TeamColors::ENEMY);
    // A ghost that brings its own model keeps it. One whose load yields nothing stays without a
    // model, and gets no glow later.
    auto* request = ghost->GetModel() || graphic.empty() ? nullptr : view.LoadGraphic(graphic);
    if (!request) continue;
    request->Finished(ghost.Get(), [ghost](const Ref<SceneObject>& loaded) {
      if (loaded) TakeLook(*loaded, ghost.Get());
    });
  }
}

void DeploymentGraphics::Tint(Color color) {
  Color ring = color;
  // Only the pedestal is tinted for another faction. The models already show their side through
  // the team colour set in BuildModels.
  if (ViewItem() && FactionID() != ViewItem()->View().LocalPlayerID()) ring = ring * TeamColors::ENEMY;
  for (const Ref<ModelRenderer>& model : unitRenderers_) model->SetTint(color);
  for (const Ref<Renderer>& pedestal : pedestalRenderers_) pedestal->Values().SetColor("_BlendColor", ring);
}

void DeploymentGraphics::PreviewCommand(const GameCommand& command) {
  if (std::holds_alternative<core::DeployCommand>(command)) deployed_ = true;
}

void DeploymentGraphics::SpawnCommandReceived() {
  Tint(WHITE);
  // The last key is changed below, so an empty curve has to leave here, with the ghosts already
  // white.
  if (materializeCurve_.Keys.empty()) return;
  // The curve ends just as the simulation spawns the unit.
  Curve curve = materializeCurve_;
  // With keys at 0, 0.05 and 1 and a delay of 0.2, the last moves to 0.2 and the others stay. With
  // a delay of 0.03, the middle one is pulled to 0.03 as well, so that no key lies behind the
  // last.
  curve.Keys.back().Time = GetInputDelay();
  for (Curve::Key& key : curve.Keys) {
    key.Time = std::min(key.Time, GetInputDelay());
    key.InTangent = key.OutTangent = 0;
  }

  // A modifier can't be in the template, because the ghost has no material until it has a model.
  for (const Ref<ModelRenderer>& model : unitRenderers_) {
    if (!model->GetModel()) continue;
    const auto modifier = model->Owner().AddComponent<MaterialParamModifier>();
    modifier->SetCurve(curve);
    modifier->Play(Highlight::Type::Info);
  }
}

// Needs a view item, which callers check first. Four frames of 0.05 seconds give 0.2.
float DeploymentGraphics::GetInputDelay() const {
  const GameConfig& config = ViewItem()->View().Config();
  return static_cast<float>(config.Stored().inputframedelay() * config.FrameDuration());
}

}  // namespace game

/*
 * Lets a siege engine be aimed while it is still a preview, then passes that aim on to the group
 * that its deployment created. Each SetValue looks for a group that the engine would join, and
 * without one it can select the preview and simulate its shot. PreviewCommand keeps the aim state
 * that SetValue draws from and that Dispose turns into recorded commands. FindPairingPartners
 * holds the pairing rule apart from this, as a free function that needs no preview.
 */
#include "client/battle/previews/zoziz_engine_preview_interpolator.h"

#include <limits>
#include <variant>

#include "base/log.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/player_controllers.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/state_interpolators.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/scene/scene_object.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

std::vector<PairingPartner> FindPairingPartners(const GameView& view, const Entity& blueprint, int32_t factionID,
                                                const Fixed3& position) {
  // Gets one entry for each member in reach, so a group with two near members appears twice. It
  // stays empty for a blueprint without the engine component.
  std::vector<PairingPartner> partners;
  const auto* engine = blueprint.TryGetComponent<ZozizEngineComponent>();
  if (!engine) return partners;
  const Fixed radius = GetDeployRadius(&blueprint);
  for (AimGroupInterpolator* group : view.GetInterpolators<AimGroupInterpolator>()) {
    if (!group->Component() || group->FactionID() != factionID) continue;
    if (!AimGroupComponent::ArePairable(group->Component()->Stored(), engine->Stored().saimgroupdata())) continue;
    for (ZozizEngineInterpolator* member : group->Members()) {
      if (member->IsWithinPairDistance(position, radius)) partners.push_back({group, member});
    }
  }
  return partners;
}

ZozizEnginePreviewInterpolator::ZozizEnginePreviewInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      transformInterpolator_(viewItem.GetInterpolator<TransformInterpolator>()),
      previewInterpolator_(viewItem.GetInterpolator<PreviewInfoInterpolator>()) {
  auto& graphics = viewItem.GetInterpolator<GraphicsInterpolator>();
  graphics.GraphicLoaded.Subscribe<&ZozizEnginePreviewInterpolator::OnGraphicLoaded>(this);
}

void ZozizEnginePreviewInterpolator::OnGraphicLoaded(GraphicsInterpolator& graphics) {
  aimGroupVisualizers_ = graphics.Graphic()->GetComponentsInChildren<IAimGroupVisualizer>();
  shown_.FindVisualizers(*graphics.Graphic());
  // Switched on as soon as the graphic is there, whereas a deployed engine first checks that its
  // group lists it as a member.
  shown_.SetTrajectoriesActive(true);
}

bool ZozizEnginePreviewInterpolator::Selected() const { return View().SelectedItem() == &ViewItem(); }

Vector3 ZozizEnginePreviewInterpolator::Center() const { return transformInterpolator_.Position(); }

float ZozizEnginePreviewInterpolator::GetDistance(Vector3 worldPosition) const {
  // While linked it reports the largest float, so that it compares as farther away than anything
  // else that can be aimed.
  return linkedGroup_ ? std::numeric_limits<float>::max() : glm::distance(worldPosition, Center());
}

void ZozizEnginePreviewInterpolator::PreviewCommand(const GameCommand& command) {
  // An aim that began before it was linked must still be able to end.
  if (std::holds_alternative<core::StopAimCommand>(command)) aiming_ = false;
  // From here on, a linked preview ignores commands, so its target stays what it was before the
  // link.
  if (linkedGroup_) return;
  if (std::holds_alternative<core::StartAimCommand>(command)) aiming_ = true;
  if (const auto* aim = std::get_if<core::AimCommand>(&command)) aimTarget_ = ToFixed(aim->starget());
}

void ZozizEnginePreviewInterpolator::SetValue(const ZozizEnginePreviewComponent& value) {
  const Entity* blueprint = previewInterpolator_.InventoryEntity();
  if (!blueprint) return;
  const ZozizEngineComponent& engine = value.ZozizEngineData;
  const Fixed3 position = ToFixed3(Center());
  minDistance_ = ToFixed(engine.Stored().saimgroupdata().smindistance());
  maxDistance_ = ToFixed(engine.Stored().saimgroupdata().smaxdistance());

  const int32_t factionID = previewInterpolator_.FactionID();
  const std::vector<PairingPartner> partners = FindPairingPartners(View(), *blueprint, factionID, position);
  // With several partners the first one decides, even if a later one is nearer.
  linkedGroup_ = partners.empty() ? nullptr : partners.front().Group;
  // It selects itself only until it has a target. After that, a deselection is not undone by the
  // next update.
  if (!linkedGroup_ && !aimTarget_) View().SelectItem(&ViewItem(), true);
  if (linkedGroup_ && !previewInterpolator_.DeployHasStarted()) View().DeselectItem(true);

  if (Selected() && aiming_ && aimTarget_) {
    shown_.Aim(engine, position, *aimTarget_, *this);
    View().GameController().ExecuteOnModel([&](GameModel& model) { shown_.SimulateFlight(model, factionID); });
  }
  // A preview is shown as a battery of one that has not fired and is fully loaded, hence 1, false
  // and 1.
  shown_.Show(View(), Selected(), 1, false, 1);
  for (const auto& visualizer : aimGroupVisualizers_) {
    if (visualizer) visualizer->UpdateVisuals({Selected(), true, aimTarget_, {}, minDistance_, maxDistance_});
  }
}

// Drops the preview's own selection first, because the new group may take it below. If the
// deployment never started, or the engine joins an existing group, there is no aim to hand over.
void ZozizEnginePreviewInterpolator::Dispose() {
  if (Selected()) View().DeselectItem(true);
  if (!previewInterpolator_.DeployHasStarted() || linkedGroup_) return;
  GameViewItem* group = FindSpawnedGroup();
  if (!group) return;

  if (aimTarget_) RecordCommands(*group);
  // The group is selected if the aim is still going on or no target was ever set. An aim that was
  // finished leaves it unselected.
  if (aiming_ || !aimTarget_) View().SelectItem(group, true);
  if (auto* interpolator = group->TryGetInterpolator<AimGroupInterpolator>()) interpolator->RefreshWithMembers();
}

GameViewItem* ZozizEnginePreviewInterpolator::FindSpawnedGroup() const {
  const Entity* blueprint = previewInterpolator_.InventoryEntity();
  const GameViewItem* spawned =
      blueprint ? GetLatestInstanceOfBlueprint(View(), blueprint->UID(), previewInterpolator_.FactionID()) : nullptr;
  // If the simulation refused the deployment, the latest is an older engine, whose aim must stay as it is.
  if (!spawned || spawned->TimeCreated < ViewItem().TimeCreated) return nullptr;
  if (const auto* engine = spawned->GetComponent<ZozizEngineComponent>())
    return View().GetViewItem(engine->AimGroupID());
  Log::Error(
      "[AimGroupPreviewInterpolator] Spawned-entity doesn't have a 'ZozizEngineComponent' this is required for aiming: "
      "{}",
      spawned->ID);
  return nullptr;
}

void ZozizEnginePreviewInterpolator::RecordCommands(const GameViewItem& group) const {
  auto* player = dynamic_cast<LocalPlayerController*>(View().LocalPlayer());
  if (!player) {
    return Log::Error(
        "[AimGroupPreviewInterpolator] LocalPlayer of the GameView is not a 'LocalPlayerController' this means that we "
        "are probably watching a replay and we can't record new commands");
  }
  // Takes the command by value, since it writes the group's ID and time zero into it before
  // recording.
  const auto record = [&](auto command) {
    command.set_sentity(group.ID);
    *command.mutable_stime() = ToStored(Fixed::Zero);
    player->RecordCommand(command);
  };
  // Needs a target, which Dispose checks before it calls this.
  core::AimCommand aim;
  *aim.mutable_starget() = ToStored(*aimTarget_);
  // The order is that of a real aim: start, target, stop. The stop is left out while the player is
  // still aiming, so that the group's aim stays open.
  record(core::StartAimCommand());
  record(aim);
  if (!aiming_) record(core::StopAimCommand());
}

}  // namespace game

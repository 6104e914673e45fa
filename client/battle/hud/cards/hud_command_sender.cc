#include "client/battle/hud/cards/hud_command_sender.h"

#include "base/log.h"
#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/hud_unit_recharge_effect.h"
#include "client/battle/hud/cards/power_decorator.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/state_interpolators.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/match/playable_army.h"

namespace game {

void HudCommandSender::Describe(Fields& fields) {
  fields.Add("GameStart", GameStart);
  fields.Add("UnitDeployed", UnitDeployed);
  fields.Add("PowerDeployed", PowerDeployed);
  fields.Add("gameStartType", gameStartType_);
  fields.Add("unitParentTransform", unitParentTransform_);
  fields.Add("rechargeEffect", rechargeEffect_);
  fields.Add("deployAudio", deployAudio_);
}

bool HudCommandSender::IsRecharging() const { return rechargeEffect_->IsRecharging(); }

bool HudCommandSender::AcceptsInput() const {
  return IsActiveAndEnabled() && IsInteractive && game_ && gameCamera_ && !game_->Controller().GameFinished();
}

bool HudCommandSender::CanDeployUnit() const {
  const GameConfig& config = game_->Configuration();
  const HumanPlayerController& player = game_->HumanPlayer();
  // Whatever shortens the cooldown can be destroyed while the command is on its way. The match would ignore a unit that
  // comes too early, and its card would be lost.
  const int32_t framesAhead = player.CooldownMultiplier < Fixed::One ? 0 : config.Stored().inputframedelay() - 1;
  return player.NextUnitDeploymentTime < game_->Controller().CurrentTime() + framesAhead * config.FrameDuration();
}

std::optional<Fixed3> HudCommandSender::GetSpawnPoint(const Fixed3& worldPosition, const Entity& entity) const {
  const DeploymentArea& area = game_->HumanPlayer().DeployArea();
  const Fixed cameraAngle = -Fixed::ToSignedAngle(Fixed(gameCamera_->Angle()) * Fixed::Deg2Rad);
  const Fixed2 point = area.Clamp(worldPosition.XZ(), &entity, cameraAngle);
  std::optional<Fixed3> spawn;
  game_->Controller().ExecuteOnModel([&](GameModel& model) {
    try {
      spawn = area.GetSpawnPointSmooth(point, &entity, *model.ActiveEntities(), model.Navigation()).X0Y();
    } catch (const NoDeploySpaceError&) {
      spawn.reset();
    }
  });
  return spawn;
}

void HudCommandSender::OnFrame() {
  if (!game_) return;
  if (!gameCamera_) gameCamera_ = dataChannel_->Get(GAME_CAMERA);
  if (gameCamera_ && gameStartType_ == GameStartType::StartAutomatically) StartGame();
  if (!waitingUnit_ || !game_) return;
  if (game_->Controller().GameFinished() || !waitingUnit_->Deployer) return ReturnWaitingUnit();
  if (CanDeployUnit()) SendWaitingUnit();
}

void HudCommandSender::StartGame() {
  if (std::exchange(gameStarted_, true)) return;
  // A match that starts by itself has the army that the server was told, and a running one must keep its army.
  if (gameStartType_ == GameStartType::WaitForDeployment && game_->Controller().CurrentFrame() < 0) {
    const PlayerDataService& player = Services::Get<PlayerDataService>();
    if (const auto army = player.ActiveArmy()) game_->HumanPlayer().UpdateArmy(player.MakePlayableArmy(*army));
  }
  SendEvent(START_GAME_EVENT);
  GameStart.Raise();
}

template <class Command>
void HudCommandSender::Record(const Entity& entity, const Fixed3& position) {
  if (!game_) return;  // the cards outlive the match by a moment
  Command command;
  command.set_sentity(entity.UID());
  *command.mutable_stime() = ToStored(game_->CurrentFrameProgress());
  if constexpr (requires { command.mutable_sposition(); }) *command.mutable_sposition() = ToStored(position);
  game_->HumanPlayer().RecordCommand(command);
}

void HudCommandSender::PreviewDeploy(const Entity& entity, const Fixed3& worldPosition) {
  if (!gameStarted_) return StartGame();
  const bool isUnit = !IsPower(&entity);
  if (isUnit && waitingUnit_) return;
  Record<core::PreviewDeployCommand>(entity, worldPosition);
  DeployPreview.Raise(entity);
  if (isUnit && gameCamera_) gameCamera_->ZoomOut();
}

void HudCommandSender::CancelDeploy(const Entity& entity) {
  if (!IsPower(&entity) && waitingUnit_) return;
  Record<core::CancelPreviewCommand>(entity);
  DeployPreviewCancelled.Raise(entity);
}

bool HudCommandSender::CompleteDeploy(CardDeployer& deployer, const Fixed3& worldPosition) {
  const Shared<Entity> entity = deployer.GetEntity();
  const bool isPower = IsPower(entity.get());
  if (!isPower && waitingUnit_) return false;

  DeployStarted(*entity);
  if (isPower) {
    DeployPower(deployer, worldPosition);
  } else {
    rechargeEffect_->StartDeploy();
    waitingUnit_ = {&deployer, worldPosition};
    if (CanDeployUnit()) SendWaitingUnit();
  }
  DeployPreviewFinished.Raise(*entity);
  (isPower ? PowerDeployed : UnitDeployed).Raise();
  return true;
}

void HudCommandSender::DeployStarted(const Entity& entity) {
  const GameViewItem* item = game_->View().GetViewItem(entity.UID());
  if (auto* preview = item ? item->TryGetInterpolator<PreviewInfoInterpolator>() : nullptr) {
    preview->SignalDeployStarted();
  }
}

void HudCommandSender::DeployPower(CardDeployer& deployer, const Fixed3& position) {
  const Entity& power = *deployer.GetEntity();
  Record<core::DeployCommand>(power, position);
  const int32_t level = GetLevel(game_->HumanPlayer().PlayerData().army(), power.UID(), game_->Entities());
  const Fixed rechargeEnd = game_->Controller().FrameEndTime() + GetDeployCooldown(&power, level);
  deployer.GetComponent<PowerDecorator>()->Recharge(game_, rechargeEnd);
}

void HudCommandSender::SendWaitingUnit() {
  const WaitingUnit unit = *std::exchange(waitingUnit_, std::nullopt);
  Record<core::DeployCommand>(*unit.Deployer->GetEntity(), unit.Position);
  RemoveDeployer(*unit.Deployer);
  if (unitParentTransform_->GetComponentInChildren<CardDeployer>(Inactive::Include)) {
    rechargeEffect_->Recharge(game_);
  } else {
    rechargeEffect_->OutOfUnits();
  }
  if (deployAudio_) AudioManager::Play(deployAudio_);
}

void HudCommandSender::ReturnWaitingUnit() {
  const std::optional<WaitingUnit> unit = std::exchange(waitingUnit_, std::nullopt);
  if (!unit) return;
  if (const Ref<CardDeployer> card = unit->Deployer) {
    CancelDeploy(*card->GetEntity());
    card->CancelDrag.Raise(*card);
  }
  if (rechargeEffect_) rechargeEffect_->AbortDeploy();
}

void HudCommandSender::RemoveDeployer(CardDeployer& deployer) {
  const Ref<StackDecorator> stack = deployer.GetComponentInParents<StackDecorator>();
  (stack->CardCount() > 0 ? deployer.Owner() : stack->Owner()).DestroyImmediate();
}

}  // namespace game

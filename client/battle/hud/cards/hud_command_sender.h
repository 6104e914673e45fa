// Turns what the player does with the cards into commands, and starts the match. It stands on the HUD's root.
//
//     HudCommandSender:
//       gameStartType: StartAutomatically    # otherwise the first preview starts the match
//       unitParentTransform: Stacks
//       rechargeEffect: Hand
//       deployAudio: deploy.yaml
//       GameStart: [Hint.Hide]               # also UnitDeployed and PowerDeployed
#pragma once

#include <optional>

#include "client/battle/hud/hud_component.h"
#include "engine/assets/wired_event.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

class AudioAsset;
class CardDeployer;
class Entity;
class GameCamera;
class HudUnitRechargeEffect;

class HudCommandSender final : public HudComponent, public IEventSender, public IInteractivityObserver {
 public:
  enum class GameStartType { WaitForDeployment, StartAutomatically };
  friend constexpr const char* EnumNames(GameStartType) { return "WaitForDeployment StartAutomatically"; }

  static constexpr const char* START_GAME_EVENT = "Start";

  void Describe(Fields& fields) override;

  const Ref<GameFacade>& Game() const { return game_; }
  const Ref<GameCamera>& Rig() const { return gameCamera_; }
  bool GameStarted() const { return gameStarted_; }
  bool IsRecharging() const;
  /// Whether there is a match that isn't decided, and no popup covers it.
  bool AcceptsInput() const;
  /// Whether the units' cooldown will be over when a command that is given now takes effect.
  bool CanDeployUnit() const;
  /// The nearest point at which the entity can be deployed. None if the player's zone is full.
  std::optional<Fixed3> GetSpawnPoint(const Fixed3& worldPosition, const Entity& entity) const;

  /// Does nothing the second time.
  void StartGame();

  // For the cards. While a unit waits for the cooldown, other units are ignored.

  void PreviewDeploy(const Entity& entity, const Fixed3& worldPosition);
  void CancelDeploy(const Entity& entity);
  /// Returns whether the deployment was accepted.
  bool CompleteDeploy(CardDeployer& deployer, const Fixed3& worldPosition);
  void ReturnDeploy(const Entity& entity) { DeployPreviewReturned.Raise(entity); }

  WiredEvent<> GameStart;
  WiredEvent<> UnitDeployed;
  WiredEvent<> PowerDeployed;
  Signal<const Entity&> DeployPreview;
  Signal<const Entity&> DeployPreviewCancelled;
  /// A deployment was accepted.
  Signal<const Entity&> DeployPreviewFinished;
  /// A drag ended without a deployment.
  Signal<const Entity&> DeployPreviewReturned;

 private:
  /// A unit that was released, and whose command waits for the cooldown.
  struct WaitingUnit {
    Ref<CardDeployer> Deployer;
    Fixed3 Position;
  };

  void OnFrame() override;
  void OnDisabled() override { ReturnWaitingUnit(); }

  template <class Command>
  void Record(const Entity& entity, const Fixed3& position = {});
  void DeployStarted(const Entity& entity);
  void DeployPower(CardDeployer& deployer, const Fixed3& position);
  void SendWaitingUnit();
  void ReturnWaitingUnit();
  static void RemoveDeployer(CardDeployer& deployer);

  GameStartType gameStartType_ = GameStartType::WaitForDeployment;
  Ref<SceneObject> unitParentTransform_;
  Ref<HudUnitRechargeEffect> rechargeEffect_;
  Ref<AudioAsset> deployAudio_;

  Ref<GameCamera> gameCamera_;
  bool gameStarted_ = false;
  std::optional<WaitingUnit> waitingUnit_;
};

}  // namespace game

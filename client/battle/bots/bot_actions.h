// What a bot does over several frames, as a person would with a finger.
#pragma once

#include <string>

#include "simulation/math/fixed_vectors.h"
#include "simulation/math/rng.h"

namespace game {

class DeploymentArea;
class ICommandRecorder;

class IBotAction {
 public:
  virtual ~IBotAction() = default;

  /// True until the action has given its last command.
  virtual bool IsRunning() const = 0;
  /// Called once a frame, with the seconds of match time since the action started.
  virtual void Execute(Fixed time) = 0;
};

/// Drags a preview from the outer rim of the deployment area to the point, and deploys there.
class DeployBotAction final : public IBotAction {
 public:
  DeployBotAction(ICommandRecorder* recorder, RNG& rng, std::string inventoryEntityID, const Fixed3& deployPoint,
                  const DeploymentArea& deployArea, bool showsPreview = true);

  bool IsRunning() const override { return isRunning_; }
  void Execute(Fixed time) override;

 private:
  ICommandRecorder* recorder_;
  std::string inventoryEntityID_;
  Fixed3 origin_;
  Fixed3 deployPoint_;
  Fixed previewTime_;
  bool showsPreview_;
  bool isRunning_ = true;
};

/// Holds the aim of a group of siege engines on the target for a moment, and then lets them fire.
class AimBotAction final : public IBotAction {
 public:
  /// Starts aiming at once.
  AimBotAction(ICommandRecorder* recorder, RNG& rng, std::string entityID, const Fixed3& aimTarget);

  bool IsRunning() const override { return isRunning_; }
  void Execute(Fixed time) override;

 private:
  ICommandRecorder* recorder_;
  std::string entityID_;
  Fixed3 aimTarget_;
  Fixed aimTime_;
  bool isRunning_ = true;
};

}  // namespace game

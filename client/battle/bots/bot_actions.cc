/*
 * Spreads a bot's decision over several frames as recorded commands. Each action draws its length
 * when it is made, and `Execute` compares the time since the start with it. Once the last command
 * is given, the running flag is cleared. The caller has to heed it, since `Execute` doesn't check
 * it and would record commands again.
 */
#include "client/battle/bots/bot_actions.h"

#include <utility>

#include "client/battle/runner/player_controllers.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/sieges/deployment_area.h"

namespace game {
namespace {

constexpr Fixed MIN_PREVIEW_TIME = Fixed::One / 4;
constexpr Fixed MAX_PREVIEW_TIME = Fixed::One / 3;
constexpr Fixed MIN_AIM_TIME = Fixed::One / 3;
constexpr Fixed MAX_AIM_TIME = Fixed::Half;

/// A command for the entity that takes effect at the end of its frame.
template <class Command>
Command CreateBotCommand(const std::string& entityId) {
  Command command;
  command.set_sentity(entityId);
  *command.mutable_stime() = ToStored(Fixed::One);
  return command;
}

// Goes from the centre through the point out to the rim: with a `MaxRadius` of 10, the point (3,
// 4) gives (6, 8). The centre itself has no direction, so the area's offset angle supplies one.
Fixed3 GetDragOrigin(const Fixed3& deployPoint, const DeploymentArea& area) {
  const Fixed2 point = deployPoint.XZ();
  const Fixed2 direction = point == Fixed2::Zero ? Fixed2::Down.Rotate(area.OffsetAngle) : point.Normalized();
  return (direction * area.MaxRadius).X0Y();
}

}  // namespace

// The preview time is drawn and waited for even without previews, so hiding them changes neither
// the moment of deployment nor the later draws.
DeployBotAction::DeployBotAction(ICommandRecorder* recorder, RNG& rng, std::string inventoryEntityID,
                                 const Fixed3& deployPoint, const DeploymentArea& deployArea, bool showsPreview)
    : recorder_(recorder),
      inventoryEntityID_(std::move(inventoryEntityID)),
      origin_(GetDragOrigin(deployPoint, deployArea)),
      deployPoint_(deployPoint),
      previewTime_(RNGUtils::RandomBetween(rng, MIN_PREVIEW_TIME, MAX_PREVIEW_TIME)),
      showsPreview_(showsPreview) {}

void DeployBotAction::Execute(Fixed time) {
  if (time <= previewTime_) {
    if (!showsPreview_) return;
    auto preview = CreateBotCommand<core::PreviewDeployCommand>(inventoryEntityID_);
    // Runs up to 1: with a preview time of 0.3, a time of 0.1 gives 1 - 0.2 / 0.3, a third of the
    // way.
    const Fixed progress = 1 - (previewTime_ - time) / previewTime_;
    *preview.mutable_sposition() = ToStored(Fixed3::Lerp(origin_, deployPoint_, progress));
    recorder_->RecordCommand(preview);
    return;
  }
  auto deploy = CreateBotCommand<core::DeployCommand>(inventoryEntityID_);
  *deploy.mutable_sposition() = ToStored(deployPoint_);
  recorder_->RecordCommand(deploy);
  isRunning_ = false;
}

AimBotAction::AimBotAction(ICommandRecorder* recorder, RNG& rng, std::string entityID, const Fixed3& aimTarget)
    : recorder_(recorder),
      entityID_(std::move(entityID)),
      aimTarget_(aimTarget),
      aimTime_(RNGUtils::RandomBetween(rng, MIN_AIM_TIME, MAX_AIM_TIME)) {
  recorder_->RecordCommand(CreateBotCommand<core::StartAimCommand>(entityID_));
}

void AimBotAction::Execute(Fixed time) {
  auto aim = CreateBotCommand<core::AimCommand>(entityID_);
  *aim.mutable_starget() = ToStored(aimTarget_);
  recorder_->RecordCommand(aim);
  // The aim above goes out in the last frame too, so the stop always follows an aim at the target.
  if (time < aimTime_) return;
  recorder_->RecordCommand(CreateBotCommand<core::StopAimCommand>(entityID_));
  isRunning_ = false;
}

}  // namespace game

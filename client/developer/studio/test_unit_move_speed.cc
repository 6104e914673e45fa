#include "client/developer/studio/test_unit_move_speed.h"

#include <fmt/format.h>

#include "client/developer/studio/combat_stat_row.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void TestUnitMoveSpeed::Describe(Fields& fields) {
  fields.Add("setScaleToOne", setScaleToOne_);
  fields.Add("unitTemplate", unitTemplate_);
  fields.Add("unitSpeed", unitSpeed_);
  fields.Add("unitMoveAnimationName", unitMoveAnimationName_);
  fields.Add("startingPoint", startingPoint_);
  fields.Add("endingPoint", endingPoint_);
  fields.Add("speedRow", speedRow_);
  fields.Add("resultRow", resultRow_);
  fields.Add("SetMoveAnimationSpeed", &TestUnitMoveSpeed::SetMoveAnimationSpeed);
}

void TestUnitMoveSpeed::OnStart() {
  GetTransform().SetPosition(startingPoint_->Position());
  unitInstance_ = Instantiate(*unitTemplate_, &Owner());
  unitAnimation_ = unitInstance_->GetComponentInChildren<ClipPlayer>();
  if (setScaleToOne_) unitAnimation_->GetTransform().SetLocalScale(Vector3(1));
  unitAnimation_->Play(unitMoveAnimationName_);
  SetMoveAnimationSpeed(1);
}

void TestUnitMoveSpeed::SetMoveAnimationSpeed(float speed) {
  ClipState* move = unitAnimation_ ? unitAnimation_->FindState(unitMoveAnimationName_) : nullptr;
  if (!move) return;
  move->Speed = speed;
  speedRow_->SetData("Speed of the clip", fmt::format("{:.2f}", speed), "", false);
  resultRow_->SetData("For each m/s", fmt::format("{:.3f}", speed / unitSpeed_), "", false);
}

void TestUnitMoveSpeed::OnFrame() {
  Vector3 position = GetTransform().Position();
  position.z += unitSpeed_ * Time().DeltaTime();
  const float beyond = position.z - endingPoint_->Position().z;
  if (beyond > 0) position = startingPoint_->Position() + WORLD_FORWARD * beyond;
  GetTransform().SetPosition(position);
}

void TestUnitMoveSpeed::OnDisabled() {
  if (unitInstance_) unitInstance_->Destroy();
}

}  // namespace game

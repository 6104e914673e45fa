#include "client/battle/hud/help/sequence_system.h"
#include "client/battle/input/world_marker.h"
#include "client/battle/scene/game_camera.h"
#include "client/toolkit/sequence_action.h"
#include "engine/animation/clip_player.h"
#include "tests/client/battle/hud/played_siege.h"

// Further conditions and actions that lessons can be made of.

namespace game {
namespace {

constexpr char PARTS[] = R"(
RectTransform: {}
/InHand: {HasUnitInDeckSequenceCondition: {entityUID: berserker}}
/Ready: {ReadyToDeployUnitSequenceCondition: {}}
/OneBombard: {EntityCloneInSceneSequenceCondition: {entityID: bombard, amount: 1}}
/OneEngine: {EntityInSceneSequenceCondition: {componentTypeName: Game.Core.ZozizEngineComponent, amount: 1}}
/AllFire: {AllAimGroupsFireingSequenceCondition: {}}
/Selected: {HasItemSelectedSequenceCondition: {}}
/Turned: {RotateCameraSequenceCondition: {targetDegrees: 30, deadzone: 10}}
/Wave: {PlayAnimationAction: {animation: Hand}}
/Rest: {StopAnimationAction: {animation: Hand}}
/Point: {UpdateWorldMarkerAction: {worldMarker: Hand, worldPosition: [1, 2, 3]}}
/Hand:
  RectTransform: {}
  WorldMarker: {}
  ClipPlayer: {clip: menus/tutorial/tapping.yaml, playAutomatically: false}
)";

class SequencePartsTest : public testing::Test {
 protected:
  SequencePartsTest() {
    siege_.Enter("start_2");
    parts_ = Instantiate(*App::Current().GetAssets().Load<SceneObject>("parts.yaml"), &siege_.Hud().Owner());
    for (const auto& part : parts_->GetComponentsInChildren<IDataInteractor>()) {
      part->RegisterDataChannel(siege_.Layer->GetDataChannel());
    }
    siege_.Player.Wait(0.1);
  }

  /// The names of the conditions that hold.
  std::string Holding() const {
    std::string names;
    for (const auto& condition : parts_->GetComponentsInChildren<ISequenceCondition>()) {
      if (condition->CheckCondition()) names += dynamic_cast<SceneComponent&>(*condition).Owner().Name() + " ";
    }
    return names;
  }
  void Do(const char* action) { parts_->FindChild(action)->GetComponent<ISequenceAction>()->Execute(); }

  PlayedSiege siege_{{.Drawing = Draws::Never}, {{"parts.yaml", PARTS}}};
  Ref<SceneObject> parts_;
};

TEST_F(SequencePartsTest, ConditionsFollowTheBattle) {
  EXPECT_EQ(Holding(), "InHand Ready AllFire ");
  siege_.Deploy("bombard");
  siege_.Player.Wait(0.5);
  EXPECT_EQ(Holding(), "InHand OneBombard OneEngine Selected ");
  siege_.WaitForRecharge();
  EXPECT_EQ(Holding(), "InHand Ready OneBombard OneEngine Selected ");
  siege_.Layer->GetDataChannel()->Get(GAME_CAMERA)->LockRotation(30, 0);
  siege_.Player.Wait(3);
  EXPECT_EQ(Holding(), "InHand Ready OneBombard OneEngine Selected Turned ");
  siege_.Deploy("berserker");
  siege_.Player.Wait(0.5);
  EXPECT_EQ(Holding(), "OneBombard OneEngine Selected Turned ");
}

TEST_F(SequencePartsTest, ActionsMoveAndAnimateHints) {
  const Ref<SceneObject> hand = parts_->FindChild("Hand");
  Do("Point");
  EXPECT_EQ(hand->GetComponent<WorldMarker>()->WorldPosition(), Vector3(1, 2, 3));
  Do("Wave");
  EXPECT_TRUE(hand->GetComponent<ClipPlayer>()->IsPlaying());
  Do("Rest");
  EXPECT_FALSE(hand->GetComponent<ClipPlayer>()->IsPlaying());
}

}  // namespace
}  // namespace game

#include "client/menus/tutorial/tutorial_step.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/scene/hierarchy.h"
#include "engine/text/label.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

/// The thing has all that behaviours change.
constexpr char SCREEN[] = R"(
RectTransform: {}
Canvas: {}
GraphicRaycaster: {}
/Thing:
  RectTransform: {anchors: TopLeft, position: [200, -100], size: [300, 80]}
  CanvasGroup: {alpha: 0.8}
  Image: {color: "#10203080", type: Filled, fillAmount: 0.25}
  Animator: {controller: states.yaml}
  LockableButton: {}
  /Text: {Label: {style: fonts/text.yaml}, DynamicLocalize: {term: army_title}}
/Last: {RectTransform: {}}
)";

constexpr const char* BEHAVIOURS[] = {
    "TutorialBehaviourSetSceneObjectActive: {target: Thing, isActive: false}",
    "TutorialBehaviourSetButtonInteractable: {target: Thing, interactable: false}",
    "TutorialBehaviourSetCanvasGroupSettings: {target: Thing, alpha: 0.1, interactable: false}",
    "TutorialBehaviourSetImageSettings: {target: Thing, fillAmount: 1, color: '#FFFFFF', alpha: 1}",
    "TutorialBehaviourSetTextSettings: {target: Thing, vertexColor: '#FF000080'}",
    "TutorialBehaviourSetLocalizeTerm: {target: Thing, term: store_title}",
    "TutorialBehaviourModifyAnimatedButton: {target: Thing, interactable: false, animationParameter: "
    "{optionIsActive: true, parameterName: Open, parameterValue: true}}",
    "TutorialBehaviourModifyHighlightable: {target: Thing, highlighted: true}",
    "TutorialBehaviourModifyLockable: {target: Thing, locked: true}",
    "TutorialBehaviourInstantiate: {target: Thing, templateToInstantiate: sign.yaml}",
    "TutorialBehaviourAttachSceneObject: {target: Thing, sceneObjectToAttach: Lent, matchOffsets: true, "
    "localPositionOffset: [5, 5, 5]}",
    "TutorialBehaviourTooltip: {target: Thing, tooltipData: {text: army_title}, "
    "tooltipTemplate: menus/tutorial/line.yaml, createHighlight: true, "
    "highlightTemplate: menus/tutorial/highlight.yaml}",
};

std::string MakeSteps() {
  std::string steps = "RectTransform: {}\n";
  for (size_t i = 0; i < std::size(BEHAVIOURS); ++i) {
    steps += fmt::format(
        "/Step#{}: {{RectTransform: {{}}, TutorialStep: {{stepID: any}}, {}, /Before: {{}}, "
        "/Lent: {{RectTransform: {{anchors: Right, position: [7, 8], size: [30, 40]}}}}, /After: {{}}}}\n",
        i, BEHAVIOURS[i]);
  }
  return steps;
}

/// All that behaviours can change, as a text.
std::string Describe(const SceneObject& root) {
  std::string text;
  for (const Ref<SceneObject>& object : GetAllChildren(&root)) {
    const Vector3 place = object->GetTransform().LocalPosition();
    text += fmt::format("{} {} {},{},{}", object->Path(), object->IsActive(), place.x, place.y, place.z);
    if (const auto* rect = FindRectTransform(*object)) {
      text += fmt::format(" {}x{} {}", rect->Size().x, rect->Size().y, rect->AnchorMin().x);
    }
    if (const auto group = object->GetComponent<CanvasGroup>()) {
      text += fmt::format(" {} {}", group->Alpha(), group->IsInteractable());
    }
    if (const auto button = object->GetComponent<LockableButton>()) {
      text += fmt::format(" {} {} {}", button->IsInteractableSelf(), button->Highlighted(), button->GetLocked());
    }
    if (const auto animator = object->GetComponent<Animator>(); animator && animator->IsActiveAndEnabled()) {
      text += fmt::format(" {}", animator->GetBool("Open"));
    }
    if (const auto graphic = object->GetComponent<Graphic>())
      text += fmt::format(" {:X}", ToColor32(graphic->GetColor()).Pack());
    if (const auto image = object->GetComponent<Image>()) text += fmt::format(" {}", image->FillAmount());
    if (const auto words = object->GetComponent<DynamicLocalize>()) text += " " + words->GetTerm();
    text += "\n";
  }
  return text;
}

class TutorialBehavioursTest : public testing::Test {
 protected:
  std::string DescribeAll() const { return Describe(*screen_) + Describe(*steps_); }

  ClientApp app_{{{"screen.yaml", SCREEN},
                  {"states.yaml", "AnimatorController: {parameters: {Open: false}, states: {Idle: {}}}"},
                  {"sign.yaml", "{RectTransform: {size: 10}, /Part: {active: false}}"},
                  {"steps.yaml", MakeSteps()}}};
  Ref<SceneObject> screen_ = app_.Spawn("screen.yaml");
  Ref<SceneObject> steps_ = app_.Spawn("steps.yaml");
};

TEST_F(TutorialBehavioursTest, EachIsUndoneExactly) {
  app_.Frames(2);
  const std::string before = DescribeAll();
  for (size_t i = 0; const auto& step : steps_->GetComponentsInChildren<TutorialStep>()) {
    step->Deactivate();
    EXPECT_EQ(DescribeAll(), before) << "without an activation: " << BEHAVIOURS[i];
    for (int round = 0; round < 2; ++round) {
      step->Activate();
      EXPECT_NE(DescribeAll(), before) << BEHAVIOURS[i];
      step->Deactivate();
      EXPECT_EQ(DescribeAll(), before) << BEHAVIOURS[i];
    }
    ++i;
  }
}

TEST_F(TutorialBehavioursTest, EachEndsWellWhenItsTargetIsGone) {
  for (size_t i = 0; const auto& step : steps_->GetComponentsInChildren<TutorialStep>()) {
    step->Activate();
    screen_->FindChild("Thing")->DestroyImmediate();
    app_.Frames(2);
    step->Deactivate();
    step->Activate();
    step->Deactivate();
    EXPECT_THAT(app_.TakeErrors(), testing::IsEmpty()) << BEHAVIOURS[i++];
    screen_->DestroyImmediate();
    screen_ = app_.Spawn("screen.yaml");
  }
}

}  // namespace
}  // namespace game

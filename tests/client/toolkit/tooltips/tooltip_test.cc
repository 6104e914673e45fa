#include "client/toolkit/tooltips/tooltip.h"

#include "client/toolkit/object_display.h"
#include "client/toolkit/tooltips/tooltip_content.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/input/input.h"
#include "simulation/entities/entity.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

TEST(TooltipPlacementTest, ChoosesTheSideWithMoreRoomAndStaysInsideTheMargins) {
  using enum TooltipAlignment;
  const Rect screen = {-200, -100, 400, 200};
  const Rect allowed = {-190, -90, 380, 170};
  const struct {
    TooltipAlignment Alignment;
    Vector2 Owner, Body, Center;
    float Angle;
  } cases[] = {
      {Horizontal, {0, 0}, {60, 40}, {45, 0}, 0},  // ties
      {Vertical, {0, 0}, {60, 40}, {0, 35}, 90},          {Horizontal, {1, 0}, {60, 40}, {-44, 0}, 180},
      {Vertical, {0, 1}, {60, 40}, {0, -34}, 270},        {Auto, {50, 60}, {60, 40}, {5, 60}, 180},
      {Auto, {50, 75}, {60, 40}, {50, 40}, 270},  // the owner reaches into a margin
      {Auto, {180, -85}, {60, 40}, {160, -50}, 90},       {Horizontal, {-50, -80}, {60, 40}, {-5, -70}, 0},
      {Horizontal, {50, 70}, {500, 300}, {60, -70}, 180},  // too large: the top and left edges are seen
  };
  for (const auto& [alignment, at, body, center, angle] : cases) {
    const Rect owner = Rect::FromMinMax(at - 10.0f, at + 10.0f);
    const auto placement = PlaceTooltip(ChooseTooltipSide(alignment, owner, screen, allowed), owner, body, 5, allowed);
    EXPECT_EQ(placement.BodyCenter, center) << at.x << ", " << at.y;
    EXPECT_EQ(placement.PointerAngle, angle) << at.x << ", " << at.y;
  }
}

class SlowTooltipPart final : public SceneComponent, public ITooltipComponent {
 public:
  void SetTooltipData(const TooltipData&) override {}
  bool IsContentReady() const override { return IsReady; }

  bool IsReady = false;
};

class TooltipEntityProbe final : public BaseObjectDisplay<Shared<Entity>> {
  void OnDataChanged() override {}
};

/// The owners, 100 x 100, are at (300, 360) and (300, 100) of the screen. A body is 200 x 100.
class TooltipScene {
 public:
  explicit TooltipScene(const std::string& fields = "")
      : App({{"body.yaml", "{RectTransform: {size: [200, 100], pivot: 0}, Image: {}, TooltipContent: {}}"},
             {"slow.yaml", "{use: body.yaml, SlowTooltipPart: {}}"},
             {"power.yaml", R"(
use: body.yaml
TooltipComponentPower: {powerOwnerDisplay: A, powerDisplay: B, powerComponents: C}
/A: {Probe: {}}
/B: {Probe: {}}
/C: {Probe: {}}
/Entity: {TooltipComponentEntity: {}, /D: {Probe: {}}}
)"},
             {"owner.yaml",
              "{RectTransform: {anchors: BottomLeft, position: [250, 310], size: 100}, "
              "Tooltip: {tooltipTemplate: body.yaml}}"},
             {"scene.yaml",
              "{RectTransform: {}, Canvas: {}, GraphicRaycaster: {}, /First: {use: owner.yaml, Tooltip: {" + fields +
                  "}}, /Second: {use: owner.yaml, RectTransform: {position: [250, 50]}}}"}},
            {.Drawing = Draws::Never,
             .Register =
                 [](const Registries& all) {
                   all.Classes.Register<SlowTooltipPart>();
                   all.Classes.Register<TooltipEntityProbe>("Probe");
                 },
             .LoadsContent = false}) {}

  bool IsAnythingLeft() const { return Root->Children().back() != &Second->Owner(); }

  ClientApp App;
  Ref<SceneObject> Root = App.Spawn("scene.yaml");
  Ref<Tooltip> First = Root->FindChild("First")->GetComponent<Tooltip>();
  Ref<Tooltip> Second = Root->FindChild("Second")->GetComponent<Tooltip>();
  ScriptedPlayer Player{*App};
};

const Vector2 ON_OWNER{300, 360}, ON_BODY{470, 360}, ELSEWHERE{900, 600};

TEST(TooltipTest, ClosesByItsRule) {
  const std::pair<Vector2, Vector2> strokes[] = {
      {ON_OWNER, ON_OWNER}, {ON_BODY, ON_BODY}, {ELSEWHERE, ELSEWHERE}, {ON_BODY, ELSEWHERE}, {ELSEWHERE, ON_BODY}};
  const std::pair<std::string, std::string> cases[] = {
      {"Everywhere", "xxxxx"},       {"ExcludeTooltip", "x-xxx"},
      {"ExcludeOwner", "-xxxx"},     {"ExcludeTooltipAndOwner", "--xxx"},
      {"ExternalCallOnly", "-----"}, {"InsideTooltip", "-x---"}};
  for (const auto& [rule, wanted] : cases) {
    TooltipScene scene("closeType: " + rule);
    std::string closed;
    for (const auto& [from, to] : strokes) {
      scene.First->OpenTooltip();
      scene.Player.Drag(from, to, 0.05);
      closed += scene.First->IsClosed() ? 'x' : '-';
    }
    EXPECT_EQ(closed, wanted) << rule;
  }
}

TEST(TooltipTest, OnlyAShortTapOnTheOwnerOpensIt) {
  TooltipScene scene;
  scene.Player.Hold(ON_OWNER, 0.6);
  scene.Player.Drag(ON_OWNER, ELSEWHERE, 0.05);
  scene.Player.Press(ON_OWNER);
  Input::Current().CancelAll();
  scene.Player.Release();
  EXPECT_TRUE(scene.First->IsClosed());

  scene.First->InputBlocked = true;
  scene.Player.Tap(ON_OWNER);
  EXPECT_TRUE(scene.First->IsClosed());
  scene.First->InputBlocked = false;
  for (const bool isClosed : {false, true, false}) {
    scene.Player.Tap(ON_OWNER);
    EXPECT_EQ(scene.First->IsClosed(), isClosed);
  }
  EXPECT_EQ(scene.Player.Locate("body"), ON_BODY);
}

TEST(TooltipTest, KeepsItsMarginsAndFollowsItsOwner) {
  // The side margins are those of a screen of 3:2, whatever its real width.
  for (const auto& [fields, left] :
       {std::pair("worldMarginLeft: 0.25", 270.0f), std::pair("margingType: Pixels, worldMarginLeft: 320", 270.0f)}) {
    TooltipScene scene(std::string("constantPositionUpdate: true, sideOverride: Left, ") + fields);
    scene.First->OpenTooltip();
    EXPECT_NEAR(scene.Player.Locate("body").x, left + 100, 0.01);
    GetRectTransform(*scene.First).SetAnchoredPosition({900, 310});
    scene.App.Frames(1);
    EXPECT_NEAR(scene.Player.Locate("body").x, 780, 0.01);
  }
}

TEST(TooltipTest, OpeningClosesTheOthersUnlessTheyBlockInput) {
  TooltipScene scene;
  int closings = 0;
  scene.First->TooltipClosed.Subscribe(&scene.App, [&] { ++closings; });
  scene.First->OpenTooltip();
  scene.Second->OpenTooltip();
  EXPECT_EQ(closings, 1);

  scene.First->OpenTooltip();
  scene.First->SetBlockInput(true);
  EXPECT_THROW(scene.Player.Tap("Second"), ScriptedPlayerError);
  EXPECT_EQ(scene.Root->Children().back()->Name(), "body") << "The block lies behind it";
  scene.Second->OpenTooltip();
  EXPECT_FALSE(scene.First->IsClosed());
  Tooltip::CloseOpenTooltips(false);
  EXPECT_EQ(closings, 2);
  EXPECT_FALSE(scene.IsAnythingLeft());
}

TEST(TooltipTest, ItsInputBlockStaysAroundTheOwner) {
  TooltipScene scene("blockInput: true, openType: ExternalCallOnly, closeType: ExternalCallOnly");
  const Ref<SceneObject> below = scene.First->Owner().Parent()->FindChild("Second");
  scene.First->OpenTooltip();
  GetRectTransform(*scene.First).SetAnchoredPosition(GetRectTransform(*below).AnchoredPosition());
  scene.App.Frames(2);
  below->SetSiblingIndex(1);
  EXPECT_NO_THROW(scene.Player.Tap("Second")) << "the opening is where the owner is now";
  EXPECT_FALSE(scene.Second->IsClosed());
}

TEST(TooltipTest, WaitsOutOfSightForSlowContent) {
  TooltipScene scene;
  scene.First->OpenTooltip();
  scene.First->SetTooltipTemplate(scene.App->GetAssets().Load<SceneObject>("slow.yaml"));
  scene.App.Frames(3);
  EXPECT_FALSE(scene.Player.Sees("body") || scene.Player.Sees("slow"));
  scene.Root->GetComponentInChildren<SlowTooltipPart>()->IsReady = true;
  scene.App.Frames(1);
  EXPECT_EQ(scene.Player.Locate("slow"), ON_BODY);
}

TEST(TooltipTest, NeverLeavesItsInputBlockBehind) {
  for (const std::string body : {"body.yaml", "slow.yaml"}) {
    TooltipScene scene("blockInput: true, darkenInputBlockArea: true, tooltipTemplate: " + body);
    scene.First->OpenTooltip();
    scene.First->Owner().SetActive(false);
    EXPECT_FALSE(scene.IsAnythingLeft()) << body;
    scene.First->OpenTooltip();
    scene.App.Frames(1);
    EXPECT_FALSE(scene.IsAnythingLeft()) << body;

    scene.First->Owner().SetActive(true);
    scene.First->OpenTooltip();
    EXPECT_TRUE(scene.IsAnythingLeft()) << body;
    scene.First->Owner().DestroyImmediate();
    EXPECT_FALSE(scene.IsAnythingLeft()) << body;

    scene.Second->OpenTooltip();
    scene.Root->DestroyImmediate();
    scene.App.Frames(1);
  }
}

TEST(TooltipTest, HandsAPowerAndItsOwnerToTheirDisplays) {
  TooltipScene scene("tooltipTemplate: power.yaml");
  const auto power = std::make_shared<const Entity>("power"), hero = std::make_shared<const Entity>("hero");
  scene.First->ContentData()->TooltipEntity = power;
  scene.First->ContentData()->TooltipEntitySecondary = hero;
  scene.First->OpenTooltip();
  std::vector<Shared<Entity>> shown;
  for (const auto& probe : scene.Root->GetComponentsInChildren<TooltipEntityProbe>()) shown.push_back(probe->Data());
  EXPECT_THAT(shown, testing::ElementsAre(hero, power, hero, power));
  EXPECT_FALSE(scene.App.Spawn("scene.yaml")->GetComponentInChildren<Tooltip>()->ContentData()->TooltipEntity);
}

}  // namespace
}  // namespace game

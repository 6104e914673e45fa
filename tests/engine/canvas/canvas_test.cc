/*
 * Builds canvases from YAML templates, changes them through their components and checks pixels,
 * draw calls and the counters of CanvasSystem. Those counters tell apart making a graphic's mesh
 * again and assembling a canvas from its meshes, so the tests can hold a change to the least work
 * it needs. PixelAt and DrawCalls of CanvasApp run a frame themselves, so a change made before
 * them is already included. PixelAt counts from the middle of the 640 x 360 screen, whereas
 * Picture::At counts from the bottom left corner. Masks have a group of tests of their own at the
 * end.
 */
#include "engine/canvas/canvas.h"

#include <gmock/gmock.h>

#include <functional>
#include <utility>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/masks.h"
#include "engine/canvas/mesh_modifier.h"
#include "engine/canvas/screen_points.h"
#include "tests/engine/canvas/canvas_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Lets a test run any code while a mesh is made.
class ScriptedModifier final : public MeshModifier {
 public:
  // Calling an empty std::function throws, so Action has to be set before a mesh is made.
  void ModifyMesh(CanvasMesh& mesh) override { Action(mesh); }

  std::function<void(CanvasMesh&)> Action;
};

// Sets the action right after adding the component, with no frame in between that could call it
// while it is empty. The returned reference lets a test disable the modifier later.
Ref<ScriptedModifier> AddModifier(const SceneMember& member, std::function<void(CanvasMesh&)> action) {
  const Ref<ScriptedModifier> modifier = member.Owner().AddComponent<ScriptedModifier>();
  modifier->Action = std::move(action);
  return modifier;
}

TEST(CanvasTest, DrawsParentsFirstAndTheLastChildOnTop) {
  CanvasApp app(R"(
Image: {color: "#0000FF"}
/Red: {RectTransform: {size: 100}, Image: {color: "#FF0000"}}
/Green: {RectTransform: {size: 100, position: [50, 0]}, Image: {color: "#00FF00"}}
/Button: {RectTransform: {anchors: TopLeft, size: [200, 96]}, Image: {sprite: ui/button_gold.svg}}
)");
  const Picture picture = app.TakePicture();
  EXPECT_THAT(picture.At(5, 5), IsColor(0x0000FF));
  // Red spans x from 270 to 370 and Green from 320 to 420. So 300 shows Red alone, while 340 lies
  // in both and shows the later child.
  EXPECT_THAT(picture.At(300, 180), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(340, 180), IsColor(0x00FF00));
  EXPECT_THAT(picture.At(100, 360 - 86), IsColor(0xB0560F));  // the button's lip
  // Plain colours and a sprite still go into a single draw call.
  EXPECT_EQ(app.DrawCalls(), 1);

  app.Get("Red").Owner().SetAsLastSibling();
  // This point, at x = 340, lies in both boxes, so it shows in turn the new order, the disabled
  // Red and the destroyed Green.
  EXPECT_THAT(app.PixelAt(20, 0), IsColor(0xFF0000));
  app.Get("Red").SetEnabled(false);
  EXPECT_THAT(app.PixelAt(20, 0), IsColor(0x00FF00));
  app.Get("Green").Owner().DestroyImmediate();
  EXPECT_THAT(app.PixelAt(20, 0), IsColor(0x0000FF));
}

TEST(CanvasTest, ANestedCanvasKeepsItsPlaceUnlessItHasASortingOrder) {
  CanvasApp app(R"(
CanvasGroup: {}
/Nested: {RectTransform: {size: 100}, Canvas: {}, /Red: {RectTransform: {size: 100}, Image: {color: "#FF0000"}}}
/Green: {RectTransform: {size: 50}, Image: {color: "#00FF00"}}
)");
  Canvas& nested = app.Get<Canvas>("Nested");
  // Without a sorting order the nested canvas is drawn at its place among its siblings. Green
  // comes later and covers the middle 50 pixels, and Red shows around it.
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x00FF00));
  EXPECT_THAT(app.PixelAt(40, 0), IsColor(0xFF0000));
  // Only a root canvas takes the size of the screen; a nested one keeps its own.
  EXPECT_EQ(GetRectTransform(nested).Size(), Vector2(100));
  // Graphics below a disabled canvas vanish; they don't move up to the root canvas.
  nested.SetEnabled(false);
  EXPECT_THAT(app.PixelAt(40, 0), IsColor(0));

  nested.SetEnabled(true);
  nested.SetSortingOrder(1);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF0000));
  nested.SetSortingOrder(-1);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x00FF00));

  Canvas& root = *app.Root->GetComponent<Canvas>();
  // Even an order equal to the root's takes the nested canvas out of its place among the siblings.
  // It is then drawn after the whole root canvas, and so above Green.
  nested.SetSortingOrder(root.SortingOrder());
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF0000));
  // Enabling the root again could put it behind the nested canvas in the drawing order if equal
  // orders were settled by the time of enabling.
  root.SetEnabled(false);
  root.SetEnabled(true);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF0000)) << "it is still drawn after its root";

  // A group on the root still reaches into a nested canvas that has its own order: half of 0xFF is
  // 0x80. Disabling the root hides the nested canvas as well.
  app.Root->GetComponent<CanvasGroup>()->SetAlpha(0.5f);
  EXPECT_THAT(app.PixelAt(40, 0), IsColor(0x800000));
  root.SetEnabled(false);
  EXPECT_EQ(app.DrawCalls(), 0);
}

TEST(CanvasTest, AGraphicLivesWithoutACanvasAndMovesBetweenCanvases) {
  CanvasApp app(R"(/Red: {RectTransform: {size: 100}, Image: {color: "#FF0000"}})");
  const Ref<SceneObject> other = SceneObject::Create<RectTransform>("Other");
  other->AddComponent<Canvas>();
  other->AddComponent<CanvasScaler>();  // half size
  Image& red = app.Get("Red");
  EXPECT_THAT(app.PixelAt(40, 0), IsColor(0xFF0000));

  red.Owner().SetParent(nullptr);
  // The colour is changed while no canvas holds the graphic, and must show once it joins one.
  red.SetColor({0, 1, 0, 1});
  EXPECT_EQ(app.DrawCalls(), 0);
  red.Owner().SetParent(other.Get());
  // At half size the box of 100 covers 25 pixels on each side of the middle, so 20 is inside and
  // 40 outside.
  EXPECT_THAT(app.PixelAt(20, 0), IsColor(0x00FF00));
  EXPECT_THAT(app.PixelAt(40, 0), IsColor(0));
}

TEST(CanvasTest, TheScalerExpandsTheCanvasAlongOneAxis) {
  struct Case {
    PixelSize Screen;
    float Factor;
    Vector2 Size;
  };
  CanvasApp app("CanvasScaler: {}");
  const Canvas& canvas = *app.Root->GetComponent<Canvas>();
  EXPECT_EQ(canvas.RootRect().Size(), Vector2(1280, 720)) << "already before the first frame";
  // The smaller of the two ratios wins. For 2340 x 1080 these are 2340 / 1280 = 1.83 and 1080 /
  // 720 = 1.5, so the factor is 1.5 and the width grows to 2340 / 1.5 = 1560. For 1024 x 768 the
  // width decides with 0.8, and the height grows to 960.
  for (const Case& test : {Case{{2340, 1080}, 1.5f, {1560, 720}}, Case{{1024, 768}, 0.8f, {1280, 960}}}) {
    CurrentScreen().SetNativeSize(test.Screen);
    app.Frames(1);
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), test.Factor);
    EXPECT_LT(glm::distance(canvas.RootRect().Size(), test.Size), 0.01f);
    EXPECT_LT(glm::distance(Vector2(canvas.RootRect().WorldCorners()[2]), Vector2(test.Screen)), 0.01f);
    EXPECT_EQ(canvas.PixelRect().Size(), Vector2(test.Screen));
  }
  // A reference of zero gives no usable ratio, so the factor falls back to 1.
  app.Root->GetComponent<CanvasScaler>()->SetReferenceResolution({0, 0});
  app.Frames(1);
  EXPECT_EQ(canvas.ScaleFactor(), 1);
}

TEST(CanvasTest, ACanvasFollowsItsCameraWithoutWork) {
  CanvasApp app(R"(/Red: {RectTransform: {anchors: TopRight, size: 100}, Image: {color: "#FF0000"}})");
  const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
  Canvas& canvas = *app.Root->GetComponent<Canvas>();
  canvas.SetMode(Canvas::Mode::Camera);
  // Until it has a camera, a canvas in camera mode acts as an overlay.
  EXPECT_EQ(canvas.GetMode(), Canvas::Mode::Overlay);
  canvas.SetCamera(camera);
  app.Frames(1);
  // Taken after the first frame with the camera, so that only work caused by moving the camera
  // would count below.
  const int64_t assemblies = CanvasSystem::Current().Counted().Assemblies;

  for (const float orthographicSize : {0.0f, 1.0f}) {
    camera->SetOrthographicSize(orthographicSize);
    camera->GetTransform().SetPosition({5, 70 * orthographicSize, -3});
    camera->GetTransform().SetEulerAngles({40, 29, 0});
    // The box starts at x = 540 and y = 260. The two points lie at 542 and 538, on either side of
    // its left edge, and must stay so wherever the camera goes.
    EXPECT_THAT(app.PixelAt(222, 82), IsColor(0xFF0000));
    EXPECT_THAT(app.PixelAt(218, 82), IsColor(0));
    const RectTransform& red = app.Get<RectTransform>("Red");
    // The local point counts from the top right corner of the screen at (640, 360): 600 - 640 =
    // -40 and 300 - 360 = -60.
    EXPECT_LT(glm::distance(ScreenPointToLocalPoint(red, {600, 300}).value(), Vector2(-40, -60)), 0.05f);
    EXPECT_LT(glm::distance(LocalPointToScreenPoint(red, {-40, -60}), Vector2(600, 300)), 0.05f);
  }
  EXPECT_EQ(CanvasSystem::Current().Counted().Assemblies, assemblies);

  // A camera below the canvas would move with the canvas that follows it. Two frames must give one
  // error, not one for each frame.
  camera->Owner().SetParent(app.Root.Get());
  app.Frames(2);
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("can't use a camera on or below")));
}

TEST(CanvasTest, RenderingOnDemandShowsTheLatestChanges) {
  CanvasApp app(R"(/Half: {RectTransform: {anchors: [0, 0, 0.5, 1]}, Image: {}})");
  const Owned<RenderTarget> target = CreateAsset<RenderTarget>();
  target->Configure({{{20, 10}}, true});
  const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
  // Disabled, the camera draws only when Render is called. No frame runs between setting the
  // colour and rendering, so Render itself has to bring the canvas up to date.
  camera->SetEnabled(false);
  camera->SetTarget(target.get());
  app.Root->GetComponent<Canvas>()->SetMode(Canvas::Mode::Camera);
  app.Root->GetComponent<Canvas>()->SetCamera(camera);
  app.Get("Half").SetColor({1, 0, 0, 1});
  camera->Render();
  const Picture picture = Graphics::Current().ReadPixels(*target);
  // The image fills the left half of a target 20 pixels wide, which is x from 0 to 9.
  EXPECT_THAT(picture.At(9, 5), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(10, 5), IsColor(0));
}

TEST(CanvasTest, ACanvasInTheWorldStaysWhereItIsPut) {
  ScreenApp app({{"world.yaml", R"(
/Camera: {tag: MainCamera, Camera: {orthographicSize: 1.8}}
/Sign:
  RectTransform: {position: [1, 0], z: 5, size: 100, scale: 0.01}
  Canvas: {mode: World}
  Image: {color: "#FF0000"}
)"}});
  RectTransform& sign = GetRectTransform(*app.Spawn("world.yaml")->FindChild("Sign"));
  const Picture picture = app.TakePicture();
  // The camera shows 2 x 1.8 = 3.6 units over 360 pixels, so a unit has 100 pixels. The sign is
  // 100 x 0.01 = 1 unit wide around x = 1 and covers 370 to 470.
  EXPECT_THAT(picture.At(375, 180), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(365, 180), IsColor(0));
  EXPECT_TRUE(ContainsScreenPoint(sign, {375, 180}));
  EXPECT_FALSE(ContainsScreenPoint(sign, {365, 180}));

  // Now the sign lies behind the camera: no screen point maps onto it, and it costs no draw call.
  sign.SetLocalPosition({1, 0, -5});
  EXPECT_FALSE(ScreenPointToLocalPoint(sign, {375, 180}));
  app.Frames(1);
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 0);
}

TEST(CanvasTest, OnlyWhatChangedIsMeshedAgain) {
  CanvasApp app(R"(
/Group: {RectTransform: {}, CanvasGroup: {}, /First: {RectTransform: {size: 100}, Image: {sprite: ui/panel.svg}}}
/Last: {RectTransform: {size: 50, position: [200, 0]}, Image: {color: "#00FF00"}}
)");
  Image& first = app.Get("First");
  // Returns how many meshes were made and how many times a canvas was assembled because of the
  // change. The pixel check in the middle also runs the frame in which that work happens, so it
  // can't be left out.
  const auto countWork = [&](const std::function<void()>& change) {
    const CanvasSystem::Statistics before = CanvasSystem::Current().Counted();
    change();
    EXPECT_THAT(app.PixelAt(200, 0), IsColor(0x00FF00));
    const CanvasSystem::Statistics after = CanvasSystem::Current().Counted();
    return std::pair<int, int>(after.Meshings - before.Meshings, after.Assemblies - before.Assemblies);
  };
  EXPECT_EQ(countWork([] {}), std::pair(2, 1));
  // The sprite was already null, and setting the same value again causes no work.
  EXPECT_EQ(countWork([&] { app.Get("Last").SetSprite(nullptr); }), std::pair(0, 0));
  EXPECT_EQ(countWork([&] { first.SetType(Image::Type::Simple); }), std::pair(1, 1));
  EXPECT_EQ(countWork([&] { first.SetType(Image::Type::Sliced); }), std::pair(1, 1));
  // Tint, position and group alpha are applied when the canvas is assembled, so the meshes are
  // kept.
  EXPECT_EQ(countWork([&] { first.SetTint({1, 0, 0, 1}); }), std::pair(0, 1));
  EXPECT_EQ(countWork([&] { app.Get<RectTransform>("Group").SetAnchoredPosition({1, 2}); }), std::pair(0, 1));
  EXPECT_EQ(countWork([&] { app.Get<CanvasGroup>("Group").SetAlpha(0); }), std::pair(0, 1));
  // The new colour of an invisible graphic is only remembered. Its mesh is made in the next step,
  // when the group can be seen again.
  EXPECT_EQ(countWork([&] { first.SetColor({1, 1, 0, 1}); }), std::pair(0, 0)) << "while it can't be seen";
  EXPECT_EQ(countWork([&] { app.Get<CanvasGroup>("Group").SetAlpha(1); }), std::pair(1, 1));
}

TEST(CanvasTest, ColourTintAndGroupsMultiply) {
  CanvasApp app(R"(
CanvasGroup: {alpha: 0.5}
/Box: {RectTransform: {size: 100}, CanvasGroup: {alpha: 0.5}, Image: {color: "#FFFF00"}}
)");
  app.Get("Box").SetTint({1, 0.5f, 1, 1});
  // Both groups give 0.5 x 0.5 = 0.25. Red is 255 x 0.25 = 0x40, green is halved once more by the
  // tint to 0x20, and blue is 0 from the colour.
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x402000));
  app.Get<CanvasGroup>("Box").SetIgnoreParentGroups(true);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x804000));
  // Alpha above 1 counts as 1, so nothing gets brighter than its own colour.
  app.Get<CanvasGroup>("Box").SetAlpha(1.2f);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF8000));
  // A disabled group loses its say entirely, its wish to ignore parents included, so the root's
  // 0.5 applies again.
  app.Get<CanvasGroup>("Box").SetEnabled(false);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x804000));
}

TEST(CanvasTest, AGroupTellsItsListenersWhenTheyMayBeUsedOrNot) {
  // Notes the state at the moment of each call, so both the number and the order of the calls are
  // tested.
  struct Listener final : SceneComponent, ICanvasGroupListener {
    void OnCanvasGroupChanged() override { Seen.push_back(GetGroupState(*this).IsInteractable); }
    std::vector<bool> Seen;
  };
  CanvasApp app("/Outer: {CanvasGroup: {}, /Inner: {CanvasGroup: {}}}");
  CanvasGroup &outer = app.Get<CanvasGroup>("Outer"), &inner = app.Get<CanvasGroup>("Inner");
  const Ref<Listener> listener = inner.Owner().AddComponent<Listener>();
  outer.SetAlpha(0.5f);
  outer.OnFieldsAnimated();
  outer.SetInteractable(false);
  inner.SetIgnoreParentGroups(true);
  inner.SetEnabled(false);
  outer.DestroyImmediate();
  // Alpha and an animation that changes nothing relevant make no call. The four entries come from
  // the outer group being switched off, the inner one ignoring it, the inner one being disabled so
  // that the outer one counts again, and the outer one being destroyed.
  EXPECT_THAT(listener->Seen, ElementsAre(false, true, false, true));
}

TEST(CanvasTest, IsPreparedUnseenOverSeveralFrames) {
  CanvasApp app(R"(
CanvasGroup: {alpha: 0}
/First: &image {RectTransform: {size: 80}, Image: {}}
/Second: *image
/Third: *image
)");
  // Owns the sprites until the end of the test, as the images are given plain pointers.
  std::vector<Owned<Sprite>> sprites;
  for (const char* name : {"First", "Second", "Third"}) {
    Picture large({600, 600});
    std::ranges::fill(large.Pixels, Color32{255, 0, 0, 255});
    app.Get(name).SetSprite(sprites.emplace_back(Sprite::Create(std::move(large))).get());
  }
  Canvas& canvas = *app.Root->GetComponent<Canvas>();
  canvas.SetPreparing(true);
  // Three pictures of 600 x 600 are too much for one frame, so the canvas is ready only after the
  // second. PixelAt runs one frame in each round.
  for (const bool isPrepared : {false, true}) {
    EXPECT_THAT(app.PixelAt(0, 0), IsColor(0));
    EXPECT_EQ(canvas.IsPrepared(), isPrepared);
  }
  // Preparing keeps the canvas unseen even at full alpha, until it is switched off.
  app.Root->GetComponent<CanvasGroup>()->SetAlpha(1);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0));
  canvas.SetPreparing(false);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF0000));
}

TEST(CanvasTest, AnOwnMaterialLeavesTheOthersAsTheyAre) {
  CanvasApp app(R"(
/Left: {RectTransform: {size: 50, position: [-50, 0]}, Image: &red {color: "#FF0000", material: materials/desaturation.yaml}}
/Right: {RectTransform: {size: 50, position: [50, 0]}, Image: *red}
)");
  EXPECT_EQ(app.DrawCalls(), 1);
  Image& left = app.Get("Left");
  ASSERT_TRUE(left.GetMaterial().HasProperty("_Desaturation"));
  // OwnMaterial gives Left a material of its own, so the value set here doesn't reach Right, which
  // shares the same material from the template. Pure red without saturation becomes 0.299 x 255 =
  // 76, or 0x4C.
  left.OwnMaterial().Values().SetFloat("_Desaturation", 1);
  EXPECT_THAT(app.PixelAt(-50, 0), IsColor(0x4C4C4C));
  EXPECT_THAT(app.PixelAt(50, 0), IsColor(0xFF0000));
  // Without a shared material the image goes back to one that lacks this property.
  left.SetSharedMaterial(nullptr);
  EXPECT_FALSE(left.GetMaterial().HasProperty("_Desaturation"));
  EXPECT_THAT(app.PixelAt(-50, 0), IsColor(0xFF0000));
}

TEST(CanvasTest, GlyphsShareTheDrawCallAndStaySharpWhenEnlarged) {
  /// Its distance rises from left to right, so its right half is covered.
  struct Glyph final : Graphic {
    Texture* GlyphTexture() const override { return Distances; }
    void PopulateMesh(CanvasMesh& mesh) override {
      mesh.AddRect({-100, -20, 200, 40}, {255, 0, 0, 255});
      // Marks the vertices as a glyph whose edge lies where the distance reaches 0.5.
      for (CanvasVertex& vertex : mesh.Vertices) vertex.GlyphEdge = 0.5f;
    }
    Texture* Distances = nullptr;
  };
  CanvasApp app(R"(
Image: {color: "#0000FF"}
/Glyph: {RectTransform: {}}
/Coin: {RectTransform: {anchors: Top, size: 64}, Image: {sprite: ui/icons/coin.svg}}
)");
  Owned<Texture> distances = CreateAsset<Texture>();
  distances->Reset({{2, 1}, TextureSpec::Format::Channel});
  // Two texels are stretched over 200 pixels. The distance passes 0.5 in the middle, and the
  // colour has to change within the 3 pixels between the points checked below, not fade over the
  // whole width.
  distances->Write({0, 0}, {2, 1}, std::vector<uint8_t>{0, 255});
  app.Root->FindChild("Glyph")->AddComponent<Glyph>()->Distances = distances.get();
  EXPECT_THAT(app.PixelAt(-2, 0), IsColor(0x0000FF));
  EXPECT_THAT(app.PixelAt(1, 0), IsColor(0xFF0000));
  EXPECT_EQ(app.DrawCalls(), 1);

  app.Get<RectTransform>("Coin").SetSizeDelta({1000, 300});
  EXPECT_EQ(app.DrawCalls(), 2) << "a large image isn't made to read glyphs";
  app.Get("Coin").SetEnabled(false);
  // Assembles the canvas without the coin first, so that the destroyed texture is the only
  // difference in the next picture.
  app.Frames(1);
  distances.reset();
  EXPECT_THAT(app.PixelAt(1, 0), IsColor(0x0000FF)) << "the rest of that draw call stays";
}

TEST(CanvasTest, ALargePlainImageKeepsItsColourAmongSprites) {
  CanvasApp app(R"(
/Below: &dot {RectTransform: {size: 20}, Image: {sprite: ui/shapes/circle.svg}}
/Shade: {RectTransform: {size: 2000}, Image: {color: "#0000FF80"}}
/Above: {<<: *dot, RectTransform: {size: 20, position: [50, 0]}}
)");
  // The shade has an alpha of 128 / 255. Over white that leaves 127 = 0x7F of red and green, and
  // over the black background it gives 0x80 of blue.
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x7F7FFF));
  EXPECT_THAT(app.PixelAt(50, 0), IsColor(0xFFFFFF));
  EXPECT_THAT(app.PixelAt(-300, 100), IsColor(0x000080));
}

TEST(CanvasTest, ModifiersWorkInTheirOrderWhileTheyAreEnabled) {
  CanvasApp app("/Box: {RectTransform: {size: 100}, Image: {}}");
  const auto paint = [](Color32 color) {
    return [color](CanvasMesh& mesh) {
      for (CanvasVertex& vertex : mesh.Vertices) vertex.Tint = color;
    };
  };
  // The first frame makes the mesh without modifiers, so adding them later has to cause a new one.
  app.Frames(1);
  AddModifier(app.Get("Box"), paint({255, 0, 0, 255}));
  const Ref<ScriptedModifier> last = AddModifier(app.Get("Box"), paint({0, 255, 0, 255}));
  // Both modifiers write the same tint, so the one added last wins, and disabling it brings back
  // the colour of the first.
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x00FF00));
  last->SetEnabled(false);
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0xFF0000));
}

TEST(CanvasTest, SurvivesWhateverHappensWhileAMeshIsMade) {
  const std::string boxes = R"(
/First: {RectTransform: {size: 50, position: [-100, 0]}, Image: {}}
/Middle: {RectTransform: {size: 50}, Image: {}}
/Last: {RectTransform: {size: 50, position: [100, 0]}, Image: {}}
)";
  {
    CanvasApp app(boxes);
    // While its own mesh is being made, this changes a graphic drawn earlier, destroys one drawn
    // later and leaves an index far beyond the vertices.
    AddModifier(app.Get("Middle"), [&](CanvasMesh& mesh) {
      app.Get("First").SetColor({1, 0, 0, 1});
      app.Get("Last").Owner().DestroyImmediate();
      mesh.Indices = {0, 1, 99};
    });
    const Picture picture = app.TakePicture();
    // The change to First shows in this very picture, while Middle is left out because of its bad
    // index.
    EXPECT_THAT(picture.At(220, 180), IsColor(0xFF0000));
    EXPECT_THAT(picture.At(320, 180), IsColor(0));
    EXPECT_THAT(picture.At(420, 180), IsColor(0));
    app.Frames(2);
    // The broken mesh is reported once, not again in each of the three frames.
    EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("don't make triangles")));
  }
  CanvasApp app(boxes);
  // Here the whole canvas goes away while it is being worked on, along with the graphic whose mesh
  // is being made.
  AddModifier(app.Get("Middle"), [&](CanvasMesh&) { app.Root->DestroyImmediate(); });
  EXPECT_EQ(app.DrawCalls(), 0);
  app.Frames(1);
}

TEST(CanvasMaskTest, RectMasksClipInOneDrawCallAndCullWhatIsOutside) {
  CanvasApp app(R"(
/Outer:
  RectTransform: {size: [200, 100]}
  RectMask: {}
  /Inner:
    RectTransform: {size: 141.4, position: [100, 0], rotation: [0, 0, 45], scale: [-1, 1, 1]}
    RectMask: {}
    /Red: {RectTransform: {size: 400}, Image: {color: "#FF0000"}}
  /Far: {RectTransform: {size: 96, position: [-200, 0]}, Image: {sprite: ui/panel.svg}}
/Free: {RectTransform: {anchors: TopLeft, size: 10}, Image: {}}
)");
  // Turned by 45 degrees, Inner is a diamond around (100, 0) that reaches 100 pixels each way, and
  // Outer cuts it off at x = 100 and y = 50. A point is in the diamond if its distances in x and y
  // add up to at most 100: (30, 25) gives 95 and (30, 35) gives 105. The negative scale mirrors
  // the mask, which must not turn its inside out.
  EXPECT_THAT(app.PixelAt(98, 48), IsColor(0xFF0000));
  EXPECT_THAT(app.PixelAt(102, 0), IsColor(0));
  EXPECT_THAT(app.PixelAt(30, 25), IsColor(0xFF0000));
  EXPECT_THAT(app.PixelAt(30, 35), IsColor(0));
  EXPECT_EQ(app.DrawCalls(), 1);

  app.Get<RectTransform>("Outer").SetSizeDelta({220, 100});
  EXPECT_THAT(app.PixelAt(102, 0), IsColor(0xFF0000));
  // A mask of negative width lets nothing through, so only the two triangles of Free remain.
  app.Get<RectTransform>("Outer").SetSizeDelta({-220, 100});
  app.Frames(1);
  EXPECT_EQ(Graphics::Current().Counted().Triangles, 2);
  app.Get<RectMask>("Outer").SetEnabled(false);
  EXPECT_THAT(app.PixelAt(150, 0), IsColor(0xFF0000));
}

TEST(CanvasMaskTest, ClippingLeavesThePixelsInsideAsTheyWere) {
  CanvasApp app(R"(
/Mask: {RectTransform: {size: [40, 30]}, RectMask: {}, /Coin: {RectTransform: {size: 128}, Image: {sprite: ui/icons/coin.svg}}}
)");
  const Picture clipped = app.TakePicture();
  app.Get<RectMask>("Mask").SetEnabled(false);
  const Picture whole = app.TakePicture();
  // The mask shows x from 300 to 340 and y from 165 to 195, so this row runs across it just below
  // the top edge. The shift drops the alpha, which IsColor doesn't take.
  for (int x = 300; x < 340; ++x) EXPECT_THAT(clipped.At(x, 190), IsColor(whole.At(x, 190).Pack() >> 8));
}

TEST(CanvasMaskTest, ShapeMasksNestAndEndWithTheirObject) {
  CanvasApp app(R"(
/Circle:
  RectTransform: {size: 200}
  Image: {sprite: ui/shapes/circle.svg, color: "#0000FF"}
  Mask: {}
  /Right:
    RectTransform: {size: 200, position: [100, 0]}
    Image: {color: "#FFFFFF00"}
    Mask: {}
    /Red: {RectTransform: {size: 900}, Image: {color: "#FF0000"}}
  /Green: {RectTransform: {size: [900, 10]}, Image: {color: "#00FF00"}}
/White: {RectTransform: {size: [900, 10], position: [0, -50]}, Image: {}}
)");
  // Right masks by its shape although its own colour is fully transparent. Red therefore shows
  // only where the circle and Right's square, which starts at x = 320, overlap.
  const Picture picture = app.TakePicture();
  EXPECT_THAT(picture.At(370, 230), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(410, 270), IsColor(0)) << "in the circle's corner";
  EXPECT_THAT(picture.At(270, 230), IsColor(0x0000FF));
  // Green follows Right as a sibling, so it is clipped by the circle alone and also shows at 270,
  // left of Right's square.
  for (const int x : {270, 370}) EXPECT_THAT(picture.At(x, 180), IsColor(0x00FF00));
  EXPECT_THAT(picture.At(450, 180), IsColor(0));
  // White comes after the circle in the tree, and its pixel at 100 lies far outside it, so no mask
  // may still be in force.
  for (const int x : {100, 270, 370}) EXPECT_THAT(picture.At(x, 130), IsColor(0xFFFFFF));

  // The hidden circle no longer paints its blue but goes on clipping its children.
  app.Get<Mask>("Circle").SetShowGraphic(false);
  EXPECT_THAT(app.PixelAt(-50, 50), IsColor(0));
  EXPECT_THAT(app.PixelAt(50, 50), IsColor(0xFF0000));
}

}  // namespace
}  // namespace game

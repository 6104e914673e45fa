#include "client/toolkit/effects/border_graphic.h"
#include "client/toolkit/effects/colorizable.h"
#include "client/toolkit/effects/evaluated_properties.h"
#include "client/toolkit/effects/gradient.h"
#include "client/toolkit/effects/multi_image_fill.h"
#include "client/toolkit/effects/ui_texture.h"
#include "client/toolkit/unused/activation_helpers.h"
#include "client/toolkit/unused/animated_desaturation.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/material.h"
#include "engine/text/label.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

std::vector<uint32_t> GetVertexColors(Graphic& graphic) {
  std::vector<uint32_t> colors;
  for (const CanvasVertex& vertex : graphic.GetMesh().Vertices) colors.push_back(vertex.Tint.Pack());
  return colors;
}

TEST(MeshColorTest, ModifiersRecolourTheCornersInTheirOrder) {
  // From the bottom left, clockwise.
  const std::pair<const char*, std::vector<uint32_t>> cases[] = {
      {"Gradient: {}", {0x000000FF, 0xFFFFFFFF, 0xFFFFFFFF, 0x000000FF}},
      {"Gradient: {topRight: '#0000FF', uRange: 0.5}", {0x000000FF, 0x7F7FFFFF, 0x7F7FFFFF, 0x000000FF}},
      {"Gradient: {}, MultiplyColor: {color: [1, 1, 1, 0.5]}", {0x0000007F, 0xFFFFFF7F, 0xFFFFFF7F, 0x0000007F}}};
  for (const auto& [modifiers, colors] : cases) {
    PageApp app(fmt::format("/Quad: {{RectTransform: {{size: 10}}, Image: {{color: '#FF000080'}}, {}}}", modifiers));
    EXPECT_EQ(GetVertexColors(app.Get<Image>("Quad")), colors) << modifiers;
  }
}

TEST(MeshColorTest, ALocalGradientShowsItsPartOfTheParent) {
  PageApp app(R"(
/Parent:
  RectTransform: {size: 100}
  /Right: {RectTransform: {anchors: [0.5, 0, 1, 0.25]}, Image: {}, LocalRectGradient: {}}
)");
  const Gradient& gradient = app.Get<Gradient>("Right");
  EXPECT_EQ(Vector4(gradient.URange(), gradient.VRange()), Vector4(0.5f, 1, 0, 0.25f));
  app.RectOf("Parent").SetSizeDelta({0, 100});
  app.Frames(1);
  EXPECT_EQ(Vector4(gradient.URange(), gradient.VRange()), Vector4(0));
}

TEST(BorderGraphicTest, SurroundsItsRectangleAndEasesToNewSettings) {
  PageApp app(
      "/Border: {RectTransform: {pivot: 0, size: [100, 50]}, BorderGraphic: {sprite: ui/pip.svg, innerTop: 4}}");
  BorderGraphic& border = app.Get<BorderGraphic>("Border");
  const std::vector<CanvasVertex> vertices = border.GetMesh().Vertices;
  EXPECT_EQ(vertices[0].Position, Vector2(-10, -10));
  EXPECT_EQ(vertices[2].Position, Vector2(110, 60));
  EXPECT_EQ(vertices[6].Position, Vector2(100, 46));
  EXPECT_THAT(vertices[6].Uv, IsNear(Vector2(110 / 120.0f, 56 / 70.0f)));

  border.AnimateSettings({}, {.OuterOffset = 500}, 5);
  border.AnimateSettings({.OuterOffset = 0}, {.OuterOffset = 100}, 1, 0.5f);
  app.Frames(50);
  EXPECT_NEAR(border.Settings().OuterOffset, 75, 2.5);
  app.Frames(30);
  EXPECT_EQ(border.GetMesh().Vertices[0].Position, Vector2(-100));
}

class ColorizableProbe final : public SceneComponent, public IColorizable {
 public:
  Color CurrentColor() const override { return color_; }
  void SetCurrentColor(Color color) override { color_ = color; }

 private:
  Color color_{0.5f, 0.25f, 0, 0.5f};
};

TEST(AnimatedDesaturationTest, GreysOnlyItsTargets) {
  PageApp app(R"(
/Card:
  AnimatedDesaturation: {enabled: false, manualTargets: [Effect]}
  /Inside: &grey {active: false, RectTransform: {}, Image: {material: materials/desaturation.yaml}}
/Outside: *grey
/Effect: {}
)");
  const Ref<ColorizableProbe> effect = app.Find("Effect").AddComponent<ColorizableProbe>();
  app.Get<AnimatedDesaturation>("Card").SetDesaturation(1);
  app.Get<AnimatedDesaturation>("Card").SetDesaturation(0.5f);
  EXPECT_EQ(app.Get<Image>("Inside").GetMaterial().GetFloat("_Desaturation"), 0.5f);
  EXPECT_EQ(app.Get<Image>("Outside").GetMaterial().GetFloat("_Desaturation"), 0);
  EXPECT_EQ(effect->CurrentColor(), (Color{0.5f, 0.375f, 0.25f, 1}));
}

TEST(MultiImageFillTest, OneLineRunsAcrossAllImages) {
  PageApp app(R"(
/Bar:
  RectTransform: {size: [240, 10]}
  MultiImageFill: {images: [Left, ~, Right]}
  /Left: {RectTransform: {anchors: LeftEdge, size: [100, 0]}, Image: {}}
  /Right: {RectTransform: {anchors: RightEdge, size: [100, 0], scale: [-1, 1, 1]}, Image: {}}
)");
  using enum MultiImageFill::FillOriginType;
  const struct {
    MultiImageFill::FillOriginType Origin;
    float Amount;
    Vector2 Fills;
  } cases[] = {{Left, 0.5f, {1, 0}}, {Left, 0.75f, {1, 0.4f}}, {Right, 0.75f, {0.4f, 1}}, {Top, 0.25f, {0, 0.6f}}};
  const Image &left = app.Get<Image>("Left"), &right = app.Get<Image>("Right");
  for (const auto& [origin, amount, fills] : cases) {
    app.Get<MultiImageFill>("Bar").SetFillOrigin(origin);
    app.Get<MultiImageFill>("Bar").SetFillAmount(amount);
    EXPECT_THAT(Vector2(left.FillAmount(), right.FillAmount()), IsNear(fills));
    EXPECT_EQ(left.FillOrigin(), origin == Left ? 0 : 1);
    EXPECT_NE(right.FillOrigin(), left.FillOrigin());
  }
}

TEST(UITextureTest, TilesByCanvasScreenOrPhysicalSize) {
  // The sprite has 128 x 128 pixels, and the screen 100 in an inch.
  const std::pair<const char*, std::optional<Vector2>> cases[] = {
      {"uvMatch: MatchCanvasPixels", Vector2(5, 360 / 128.0f)},
      {"uvMatch: MatchScreenPixels", Vector2(5, 2.5f)},
      {"uvMatch: PhysicalSize, physicalSize: 2.54, unitOfMeasure: Centimetre", Vector2(6.4f, 3.6f)},
      {"uvMatch: PhysicalSize", std::nullopt}};
  for (const auto& [settings, tiles] : cases) {
    PageApp app("/Tiles: {RectTransform: {size: [640, 360]}, UITexture: {texture: ui/pip.svg, repeatTexture: true, " +
                    std::string(settings) + "}}",
                "{}", [](AppOptions& options) { options.Screen.Dpi = 100; });
    const std::vector<CanvasVertex>& vertices = app.Get<UITexture>("Tiles").GetMesh().Vertices;
    ASSERT_EQ(vertices.size(), tiles ? 4u : 0u) << settings;
    if (!tiles) continue;
    EXPECT_THAT(vertices[2].Uv, IsNear(*tiles)) << settings;
  }
}

TEST(EvaluatedPropertiesTest, TurnANumberIntoALook) {
  PageApp app(R"(
/Item:
  RectTransform: {size: 10, rotation: [0, 30, 0]}
  Image: {}
  Gradient: {}
  ClipPlayer: {clip: other.yaml}
  EvaluatedRotation: {}
  EvaluatedScale: {}
  EvaluatedGradientColor: {color: "#800000"}
  EvaluatedAnimation: {}
  EvaluatedImageColor: {}
)",
              "AnimationClip: {tracks: {.: {position.x: {linear: [[0, 0], [1, 100]]}}}}");
  const auto set = [&](float value) {
    for (const auto& property : app.Find("Item").GetComponents<IAnimatedProperty>()) property->SetValue(value);
    app.Frames(2);
  };
  set(-1);
  EXPECT_FALSE(app.Find("Item").IsActive());
  set(0.2f);
  const RectTransform& item = app.RectOf("Item");
  EXPECT_THAT(item.EulerAngles(), IsNear(Vector3(0, 30, 22.5f)));
  EXPECT_THAT(item.LocalScale(), IsNear(Vector3(0.8f)));
  EXPECT_NEAR(item.AnchoredPosition().x, 20, 0.001);
  EXPECT_EQ(GetVertexColors(app.Get<Image>("Item"))[1], 0x800000FF);
}

TEST(EvaluatedPropertiesTest, ALabelsShadowIsTintedFromItsFirstColour) {
  PageApp app(R"(
/Name:
  RectTransform: {}
  Label: {shadowColor: [0.5, 1, 1, 1]}
  EvaluatedRichTextFontColorize: {colorizeBorder: true, border: ["#FFFFFF", "#000000"]}
)");
  for (const float value : {1.0f, -0.5f}) app.Get<IAnimatedProperty>("Name").SetValue(value);
  EXPECT_EQ(app.Get<Label>("Name").ShadowColor(), (Color{0.25f, 0.5f, 0.5f, 1}));
}

TEST(ParticlePlayOnEnableTest, PlaysWhileItIsEnabled) {
  PageApp app("/Sparks: {ParticleSystem: {playOnEnable: false}, ParticlePlayOnEnable: {}}");
  EXPECT_TRUE(app.Get<ParticleSystem>("Sparks").IsPlaying());
  app.Get<ParticlePlayOnEnable>("Sparks").SetEnabled(false);
  EXPECT_FALSE(app.Get<ParticleSystem>("Sparks").IsPlaying());
}

TEST(DelayedAnimationPlayTest, HoldsTheFirstFrameUntilTheDelayIsOver) {
  PageApp app(R"(
/Soon: {ClipPlayer: {clip: other.yaml}, DelayedAnimationPlay: {playAutomaticallyDelay: 0.5}}
/Never: {ClipPlayer: {clip: other.yaml}, DelayedAnimationPlay: {}}
)",
              "AnimationClip: {tracks: {.: {position.x: [[0, 7], [0.1, 100]]}}}");
  app.Frames(20);
  EXPECT_EQ(app.Get<Transform>("Soon").LocalPosition().x, 7);
  app.Frames(20);
  EXPECT_FLOAT_EQ(app.Get<Transform>("Soon").LocalPosition().x, 100);
  EXPECT_EQ(app.Get<Transform>("Never").LocalPosition().x, 7);
}

}  // namespace
}  // namespace game

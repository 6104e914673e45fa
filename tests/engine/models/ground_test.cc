#include "engine/models/ground.h"

#include <algorithm>

#include "engine/models/live_shadows.h"
#include "engine/models/model_renderer.h"
#include "engine/models/scatter.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

/// An island with a bay in the north and a road from west to east, seen from above. Shadows fall to the east, and are
/// as long as things are high. Only the sun is red, so the red of a pixel tells whether the sun reaches it.
constexpr const char* BAY_ISLAND = R"(
Lighting: {sunAngles: [45, 90], sun: [1.19, 0, 0], sky: [0, 1.19, 1.19], fogColor: "#00000000", vignette: 0}
Ground:
  size: 64
  resolution: 256
  shore: [[-20, -20], [-20, 20], [-8, 20], [-8, 6], [8, 6], [8, 20], [20, 20], [20, -20]]
  roads: [{path: [[-20, 0], [20, 0]], width: 6}]
  colors: {_DarkGrass: &grass "#80C000", _LightGrass: *grass, _ShoreGrass: *grass,
           _DarkDirt: &dirt "#C04000", _LightDirt: *dirt, _ShallowWater: &water "#1000FF", _Water: *water, _DeepWater: *water}
/Camera:
  Transform: {position: [0, 30, 0], rotation: [90, 0, 0]}
  Camera: {orthographicSize: 32}
)";

class GroundTest : public testing::Test {
 protected:
  Color32 PixelAt(float x, float z) {
    return app_.TakePicture().At(static_cast<int>(x * 2 + 64), static_cast<int>(z * 2 + 64));
  }
  bool IsShaded(float x, float z) { return PixelAt(x, z).r < 20; }
  Ref<ModelRenderer> Place(const char* model) {
    const Ref<ModelRenderer> renderer = SceneObject::Create("Block")->AddComponent<ModelRenderer>();
    renderer->SetModel(app_->GetAssets().Load<Model>(model));
    renderer->GetTransform().SetPosition({0, 0, -10});
    return renderer;
  }

  ScreenApp app_{{{"bay.yaml", BAY_ISLAND},
                  {"unit.model", "blob: 5\nparts: [{box: [2, 8, 4], at: [0, 4, 0], color: team}]"},
                  {"pillar.model", "use: unit.model\nstyle: scenery\nblob: 0"},
                  {"wood.yaml", R"(Scatter:
                                     keepClear: [[-30, -30, 30, 30]]
                                     groups: [{model: pillar.model, count: 500, radius: 1, inland: [2, 99], scale: .5,
                                               colors: ["#0000FF"]}])"},
                  {"grove.yaml", "Scatter: {groups: [{model: pillar.model, count: 16, clumps: 1, radius: .3}]}"}},
                 {128, 128}};
  Ref<SceneObject> island_ = app_.Spawn("bay.yaml");
};

TEST_F(GroundTest, IsPaintedByItsPlanEvenAfterSkippedFrames) {
  app_.Frames(3);
  EXPECT_THAT(PixelAt(0, -10), IsColor(0x80C000, 6));
  EXPECT_THAT(PixelAt(14, 12), IsColor(0x80C000, 6));
  EXPECT_THAT(PixelAt(-12, 0), IsColor(0xC04000, 6));
  for (const Color32 water : {PixelAt(0, 22), PixelAt(-30, -30)}) EXPECT_THAT(water, IsColor(0x0000F0, 30));
}

TEST_F(GroundTest, ShadowsOfSceneryComeAndGoWithIt) {
  EXPECT_FALSE(IsShaded(6, -10));
  const Ref<ModelRenderer> pillar = Place("pillar.model");
  app_.Frames(1);
  EXPECT_TRUE(IsShaded(6, -10));
  EXPECT_FALSE(IsShaded(11, -10));
  EXPECT_FALSE(IsShaded(-6, -10));
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 3);  // nothing is painted again

  pillar->GetTransform().SetPosition({-10, 0, -10});
  island_->GetComponent<Ground>()->RepaintShadows();
  EXPECT_TRUE(IsShaded(-4, -10));

  // Only its surroundings are painted again, and the rest stays.
  Place("pillar.model");
  EXPECT_TRUE(IsShaded(6, -10));
  pillar->Owner().SetActive(false);
  EXPECT_FALSE(IsShaded(-4, -10));
  EXPECT_TRUE(IsShaded(6, -10));
}

TEST_F(GroundTest, ShadowsAtTheBorderOfThePaintingAreNotDrawnOut) {
  island_->FindChild("Camera")->GetTransform().SetPosition({32, 30, 0});
  const Color32 water = PixelAt(16, -10);  // the painting ends in the middle of the picture
  Place("pillar.model")->GetTransform().SetPosition({30, 0, -10});
  EXPECT_EQ(PixelAt(16, -10), water);
}

TEST_F(GroundTest, UnitsHaveBlobsOrLiveShadows) {
  const int lit = PixelAt(0, -12.75f).g;
  Place("unit.model");
  EXPECT_LT(PixelAt(0, -12.75f).g, lit - 20);
  EXPECT_FALSE(IsShaded(7.5f, -10));

  ShadowQuality::Current() = {.Resolution = 1024, .Distance = 40};
  island_->FindChild("Camera")->AddComponent<LiveShadows>();
  EXPECT_EQ(PixelAt(0, -12.75f).g, lit);
  EXPECT_TRUE(IsShaded(7.5f, -10));
  ShadowQuality::Current().IsOn = false;
  EXPECT_FALSE(IsShaded(7.5f, -10));
}

TEST_F(GroundTest, ScatterKeepsOffWaterRoadsAndEachOther) {
  const Ref<Scatter> wood = app_.Spawn("wood.yaml", island_.Get())->GetComponent<Scatter>();
  const std::vector<Scatter::Spot>& spots = wood->Spots();
  ASSERT_GT(spots.size(), 30u);
  for (const Scatter::Spot& spot : spots) {
    const Vector2 at = spot.Position;
    EXPECT_TRUE(std::abs(at.x) <= 18 && std::abs(at.y) >= 4 && (at.x >= 0 || at.y > 0) &&
                (at.y < 6 || std::abs(at.x) > 5));
    const auto isNear = [&](const Scatter::Spot& other) { return glm::distance(other.Position, at) < 2; };
    EXPECT_EQ(std::ranges::count_if(spots, isNear), 1);
  }
  EXPECT_THAT(PixelAt(spots[0].Position.x, spots[0].Position.y), IsColor(0x0000E8, 24));
  app_.TakePicture();
  EXPECT_LE(Graphics::Current().Counted().DrawCalls, 6);
  EXPECT_EQ(Instantiate(*wood, island_.Get())->Spots().back().Position, spots.back().Position);
}

TEST_F(GroundTest, ScatteredModelsCanStandTogether) {
  const Ref<Scatter> grove = app_.Spawn("grove.yaml", island_.Get())->GetComponent<Scatter>();
  ASSERT_EQ(grove->Spots().size(), 16u);
  for (const Scatter::Spot& spot : grove->Spots()) {
    EXPECT_LE(glm::distance(spot.Position, grove->Spots()[0].Position), 2.41f);
  }
}

}  // namespace
}  // namespace game

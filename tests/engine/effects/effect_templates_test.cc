// Plays the finished effects as the battle's camera sees them, and saves strips of their frames for people to look at.
#include <algorithm>
#include <cmath>
#include <functional>
#include <string>

#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

// Films effects over a ground that is one big triangle in a single colour, so what differs from
// that colour belongs to the effect. The members are built in their order: app_ has to exist
// before the stage is spawned in it.
class EffectTemplatesTest : public testing::Test {
 protected:
  static constexpr int TILE = 300;
  static constexpr int COLUMNS = 5;
  static constexpr int ROWS = 2;
  // Has to equal the _Color in grass.yaml, or Film() would count bare ground as covered.
  static constexpr Color32 GRASS{0x80, 0xB0, 0x50, 0xFF};

  EffectTemplatesTest() {
    ground_->Edit().Positions = {{-99, 0, -99}, {0, 0, 99}, {99, 0, -99}};
    ground_->Edit().Indices = {0, 1, 2};
    stage_->GetComponent<MeshRenderer>()->SetMesh(ground_.get());
    CurrentScreen().SetSamples(4);
    // A tile is a piece of a screen that is 1080 pixels high, with a field of view of 31 degrees.
    const Ref<Camera> camera = stage_->GetComponentInChildren<Camera>();
    // tan(15.5°) is about 0.277 and 300/1080 of that is 0.077, the tangent of 4.4 degrees. The
    // tile therefore sees about 8.8 degrees, at the scale of the full screen.
    camera->SetFieldOfView(2 * glm::degrees(std::atan(std::tan(glm::radians(15.5f)) * TILE / 1080)));
  }

  /// Returns the largest share of a frame that the effect covers.
  float Film(const std::string& name, int framesPerTile, const std::function<Vector3(float seconds)>& path = {}) {
    effect_ = app_.Spawn("effects/" + name);
    Picture strip({TILE * COLUMNS, TILE * ROWS});
    std::ptrdiff_t mostCovered = 0;
    for (int tile = 0; tile < COLUMNS * ROWS; ++tile) {
      // The first tile shows the effect after two frames. With 6 frames for each other tile a
      // strip spans 2 + 9 * 6 = 56 frames, a bit less than a second.
      for (int frame = 0; frame < (tile == 0 ? 2 : framesPerTile); ++frame) {
        if (path) effect_->GetTransform().SetPosition(path(static_cast<float>(Time().GameTime())));
        app_->Frame(1.0 / 60);
      }
      Picture picture = app_.TakePicture();
      for (int y = 0; y < TILE; ++y) {
        // The first five tiles take the rows with the higher y, from left to right: tile 7 goes to
        // x = 600, y = 0.
        std::copy_n(&picture.At(0, y), TILE, &strip.At(tile % COLUMNS * TILE, (ROWS - 1 - tile / COLUMNS) * TILE + y));
      }
      // Only exact matches count as ground, so a pixel with the slightest tint is covered.
      mostCovered = std::max(mostCovered, TILE * TILE - std::ranges::count(picture.Pixels, GRASS));
    }
    ReplaceFile(SourceFolder() / "build/pictures" / ("effect_" + name + ".png"), EncodePng(strip));
    return static_cast<float>(mostCovered) / (TILE * TILE);
  }

  ScreenApp app_{{{"grass.shader", R"(uniform vec4 _Color = vec4(1);
#ifdef VERTEX
void main() { gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1); }
#else
void main() { outColor = _Color; }
#endif)"},
                  {"grass.yaml", "Material: {shader: grass.shader, properties: {_Color: '#80B050'}}"},
                  {"stage.yaml", R"(
MeshRenderer: {material: grass.yaml}
/Pivot:
  Transform: {position: [0, 2, 0], rotation: [40, 29, 0]}
  /Eye: {Transform: {position: [0, 0, -74]}, Camera: {}})"}},
                 {TILE, TILE}};
  Owned<Mesh> ground_ = CreateAsset<Mesh>();
  Ref<SceneObject> stage_ = app_.Spawn("stage");
  Ref<SceneObject> effect_;
};

TEST_F(EffectTemplatesTest, ShortEffectsShowAndThenDestroyThemselves) {
  for (const std::string name : {"explosion", "dust"}) {
    EXPECT_THAT(Film(name, name == "dust" ? 4 : 6), testing::AllOf(testing::Gt(0.03f), testing::Lt(0.8f))) << name;
    app_.Frames(3, 1);
    EXPECT_FALSE(effect_) << name;
  }
}

TEST_F(EffectTemplatesTest, LastingEffectsShowUntilTheyAreStopped) {
  // An arc that starts at (-5, 1) and is highest, at about y = 4.1, after 0.44 seconds.
  const auto fly = [](float seconds) { return Vector3(seconds * 13 - 5, 1 + seconds * (14 - seconds * 16), 0); };
  for (const std::string name : {"burning_shot", "flame", "sparkles"}) {
    const float covered = name == "burning_shot" ? Film(name, 5, fly) : Film(name, 5);
    EXPECT_THAT(covered, testing::AllOf(testing::Gt(0.02f), testing::Lt(0.5f))) << name;
    // A single frame of a whole minute, after which there must still be particles.
    app_.Frames(1, 60);
    const Ref<ParticleSystem> system = effect_->GetComponent<ParticleSystem>();
    EXPECT_FALSE(system->Particles().empty()) << name;
    system->Stop();
    app_.Frames(3, 1);
    // The three seconds above let the remaining particles die after Stop(). Effects from earlier
    // turns of the loop would be counted here too.
    EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 1) << "only the ground is left of " << name;
  }
}

TEST_F(EffectTemplatesTest, ScalingEnlargesAllOfAFlame) {
  effect_ = app_.Spawn("effects/flame");
  effect_->GetTransform().SetLocalScale(Vector3(4));
  effect_->GetTransform().SetPosition({0, 1, 0});
  app_.Frames(1);
  // The ground's red is 0x80, which is 128, so a value above 230 can't come from bare ground.
  const Color32 core = app_.TakePicture("effect_flame_close").At(TILE / 2, TILE / 2 + 40);
  EXPECT_THAT(core.r, testing::Gt(230));
}

}  // namespace
}  // namespace game

// These draw the game's models, and leave the pictures in build/pictures/ for people to judge.
#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/models/live_shadows.h"
#include "engine/models/model_renderer.h"
#include "tests/engine/sample/silent_unit.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

constexpr const char* STUDIO = R"(
Transform: {rotation: [15, 0, 0]}
Camera: {farClip: 20, background: "#38325F"}
Lighting: {sunAngles: [43, 39], sun: [.92, .76, .54], sky: [.38, .42, .6], bounce: [.32, .25, .3], rim: [.6, .85, 1.2],
           vignette: .3}
)";

/// The names of the game's models in a folder, without their extension.
std::vector<std::string> ListModels(const std::string& folder) {
  std::vector<std::string> names;
  for (const std::filesystem::path& file : ListFiles(SourceFolder() / "content/assets/models" / folder)) {
    if (file.extension() == ".model") names.push_back("models/" + folder + "/" + file.stem().string());
  }
  return names;
}

/// Shows models side by side, in rows from the top.
class ModelSheet : public ScreenApp {
 public:
  ModelSheet(int columns, size_t cells, PixelSize cellPixels, float cellHeight)
      : ScreenApp({{"studio.yaml", STUDIO}}, {640, 360}, Draws::ForPictures, SilentUnit::Register),
        grid_(columns, (static_cast<int>(cells) + columns - 1) / columns) {
    CurrentScreen().SetNativeSize(grid_ * cellPixels);
    CurrentScreen().SetSamples(4);
    camera_->SetOrthographicSize(cellHeight * static_cast<float>(grid_.y) / 2);
  }

  /// Takes a model or a template with one.
  Ref<ModelRenderer> Add(const std::string& asset, int cell, float yaw) {
    const Ref<SceneObject> object = asset.ends_with(".yaml") ? Spawn(asset) : SceneObject::Create(asset);
    const Ref<ModelRenderer> renderer = RequireComponent<ModelRenderer>(*object);
    if (!renderer->GetModel()) renderer->SetModel((*this)->GetAssets().Load<Model>(asset));
    const Vector2 place = (Vector2(cell % grid_.x, cell / grid_.x) + Vector2(0.5f, 0.82f)) / Vector2(grid_);
    object->GetTransform().SetPosition(camera_->ViewportToWorldPoint({place.x, 1 - place.y, 15}));
    object->GetTransform().SetLocalEulerAngles({0, yaw, 0});
    return renderer;
  }

  Camera& GetCamera() { return *camera_; }

 private:
  Ref<Camera> camera_ = Spawn("studio.yaml")->GetComponent<Camera>();
  glm::ivec2 grid_;
};

void ShrinkToFit(ModelRenderer& renderer, float size) {
  const Vector3 actual = renderer.WorldBounds().Size();
  renderer.GetTransform().SetLocalScale(Vector3(size / std::max({actual.x, actual.y, size})));
}

size_t CountTriangles(const Model& model, Detail detail) { return model.GetMesh(detail).Data().Indices.size() / 3; }

TEST(ArtTest, UnitsKeepToTheirBudgetOfTriangles) {
  const std::vector<std::string> units = ListModels("units");
  ModelSheet sheet(5, units.size(), {288, 290}, 3.9f);
  sheet.GetCamera().Owner().AddComponent<LiveShadows>();
  size_t coarse = 0, fine = 0;
  for (int cell = 0; const std::string& name : units) {
    const Ref<ModelRenderer> plinth = sheet.Add("models/scenery/pedestal.model", cell, 0);
    const Ref<ModelRenderer> unit = sheet.Add(name + ".yaml", cell++, 160);
    if (!unit->FindJoint("Hips")) unit->GetTransform().SetLocalEulerAngles({0, 128, 0});
    ShrinkToFit(*unit, 3.1f);
    for (const Ref<ModelRenderer>& shown : {plinth, unit}) {
      shown->SetDetail(Detail::Fine);
      if (cell % 2 == 1) shown->SetTeamColor({0.94f, 0.2f, 0.24f, 1});
    }
    coarse += CountTriangles(*unit->GetModel(), Detail::Coarse);
    fine += CountTriangles(*unit->GetModel(), Detail::Fine);
  }
  sheet.Frames(1);
  sheet.TakePicture("units");
  EXPECT_LT(coarse / units.size(), 900u);
  EXPECT_LT(fine / units.size(), 2800u);
}

TEST(ArtTest, SceneryAndPropsAreDrawn) {
  std::vector<std::string> models = ListModels("scenery");
  std::ranges::copy(ListModels("props"), std::back_inserter(models));
  ModelSheet sheet(6, models.size(), {220, 220}, 4);
  for (int cell = 0; const std::string& name : models) ShrinkToFit(*sheet.Add(name + ".model", cell++, 150), 3.1f);
  sheet.TakePicture("scenery");
  EXPECT_GE(Graphics::Current().Counted().DrawCalls, std::ssize(models));
}

TEST(ArtTest, UnitsMoveInTheirClips) {
  constexpr int STEPS = 6;
  const std::vector<std::string> units = ListModels("units");
  for (const std::string clip : {"move", "death"}) {
    ModelSheet sheet(STEPS, units.size() * STEPS, {130, 110}, 3.6f);
    for (int cell = 0; const std::string& name : units) {
      std::vector<Bounds> poses;
      for (int step = 0; step < STEPS; ++step) {
        const Ref<ModelRenderer> unit = sheet.Add(name + ".yaml", cell++, 115);
        ShrinkToFit(*unit, 3);
        unit->Values().SetFloat("_OutlineWidth", 0.6f);  // outlines grow with the height of the picture
        const Ref<ClipPlayer> player = unit->GetComponent<ClipPlayer>();
        const ClipState* state = player->FindState(clip);
        if (!state) break;  // constructs stand still
        const Bounds rest = unit->WorldBounds();
        player->SampleClip(*state->Clip(), state->Length() * static_cast<float>(step) / STEPS);
        poses.push_back({unit->WorldBounds().Min - rest.Min, unit->WorldBounds().Max - rest.Max});
      }
      const auto differsFromFirst = [&](const Bounds& pose) { return glm::distance(pose.Max, poses[0].Max) > 0.005f; };
      EXPECT_TRUE(poses.empty() || std::ranges::any_of(poses, differsFromFirst)) << name << " " << clip;
    }
    sheet.TakePicture("clips_" + clip);
  }
}

TEST(ArtTest, TheIslandTakesFewDrawCallsBesideItsUnits) {
  ScreenApp app({}, {1280, 720}, Draws::ForPictures, SilentUnit::Register);
  const Ref<SceneObject> island = app.Spawn("island.yaml");
  app.Frames(17);
  app.TakePicture("island_unsmoothed");
  CurrentScreen().SetSamples(4);
  const Picture picture = app.TakePicture("island");
  const Color32 sea = picture.At(60, 660), meadow = picture.At(60, 120);
  EXPECT_GT(sea.b, sea.g);
  EXPECT_GT(meadow.g, meadow.b);
  EXPECT_LT(Graphics::Current().Counted().DrawCalls - 3 * std::ssize(island->GetComponentsInChildren<ClipPlayer>()),
            100);
}

TEST(ArtTest, ACloseUpHasLiveShadowsAndGhosts) {
  ScreenApp app({}, {960, 540}, Draws::ForPictures, SilentUnit::Register);
  const Ref<SceneObject> island = app.Spawn("island.yaml");
  CurrentScreen().SetSamples(4);
  for (const Ref<ModelRenderer>& model : island->GetComponentsInChildren<ModelRenderer>())
    model->SetDetail(Detail::Fine);
  island->FindChild("RedArmy/CultistSquad/Unit")->GetComponent<ModelRenderer>()->SetOpacity(0.5f);
  island->FindChild("RedFortress/LeftBrazier")->GetComponent<ModelRenderer>()->SetOpacity(0.5f);
  const Ref<Camera> camera = Camera::Main();
  camera->SetClipDistances(1, 200);
  camera->GetTransform().SetPosition({-3, 8, -12});
  camera->GetTransform().LookAt({2, 2, 8});
  app.Frames(17);
  const Picture withBlobs = app.TakePicture();
  camera->Owner().AddComponent<LiveShadows>();
  ShadowQuality::Current().Distance = 35;
  EXPECT_TRUE(app.TakePicture("close_up").Pixels != withBlobs.Pixels);
}

TEST(ArtTest, CopiesOfAModelShareDrawCallsAndLookAsTheyWouldAlone) {
  ScreenApp app({{"camera.yaml", "{Transform: {position: [14, 1, -20]}, Camera: {fieldOfView: 50}}"},
                 {"raider.yaml", "ModelRenderer: {model: models/units/raider.model, castsShadow: false}"}});
  app.Spawn("camera.yaml");
  std::vector<Ref<ModelRenderer>> crowd;
  for (float i = 0; i < 14; ++i) {
    ModelRenderer& unit = *crowd.emplace_back(app.Spawn("raider.yaml")->GetComponent<ModelRenderer>());
    unit.GetTransform().SetPosition({2 * i, 0, 0});
    unit.FindJoint("Body")->GetTransform().SetLocalEulerAngles({0, 25 * i, 0});
    unit.SetTeamColor({i / 14, 0, 1 - i / 14, 1});
    unit.SetFlash({1, 1, 0, i / 28});
  }
  const Picture together = app.TakePicture();
  EXPECT_LE(Graphics::Current().Counted().DrawCalls, 9);

  for (const Ref<ModelRenderer>& unit : crowd) unit->Values().SetColor(MAIN_COLOR, WHITE);
  EXPECT_TRUE(app.TakePicture().Pixels == together.Pixels);
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 3 * std::ssize(crowd));
}

}  // namespace
}  // namespace game

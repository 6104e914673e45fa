// These leave pictures of the game's models in build/pictures/.
#include <fmt/format.h>

#include <string>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/models/model_renderer.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

const std::vector<std::string> UNIT_MODELS = {"berserker",   "pyromancer",  "raider",  "bombard",  "warden",
                                              "shieldman",   "crossbowman", "oracle",  "monk",     "wolf",
                                              "plague_lord", "ghoul",       "cultist", "trebuchet"};

constexpr const char* STUDIO = R"(
Transform: {rotation: [15, 0, 0]}
Camera: {orthographicSize: 5, nearClip: 45, farClip: 75, background: "#352F5E"}
Lighting: {sunAngles: [43, 39], sun: [.86, .72, .52], sky: [.36, .4, .58], bounce: [.3, .23, .3], rim: [.6, .85, 1.2],
           fogColor: "#00000000"}
)";

/// Shows models side by side, in rows from the top.
class ModelSheet {
 public:
  ModelSheet(PixelSize size, int columns, int rows, float rowHeight)
      : app_({{"studio.yaml", STUDIO}}, size), grid_(columns, rows) {
    CurrentScreen().SetSamples(4);
    camera_->SetOrthographicSize(rowHeight * grid_.y / 2);
  }

  Ref<ModelRenderer> Add(const std::string& model, int cell, float yaw, float scale) {
    const Ref<SceneObject> object = model.ends_with(".yaml") ? app_.Spawn(model) : SceneObject::Create(model);
    const Ref<ModelRenderer> renderer = RequireComponent<ModelRenderer>(*object);
    if (!renderer->GetModel()) renderer->SetModel(app_->GetAssets().Load<Model>(model));
    renderer->SetDetail(Detail::Fine);
    const Vector2 place =
        Vector2(cell % static_cast<int>(grid_.x), cell / static_cast<int>(grid_.x)) + Vector2(0.5f, 0.84f);
    object->GetTransform().SetPosition(camera_->ViewportToWorldPoint({place.x / grid_.x, 1 - place.y / grid_.y, 60}));
    object->GetTransform().SetLocalEulerAngles({0, yaw, 0});
    object->GetTransform().SetLocalScale(Vector3(scale));
    return renderer;
  }

  ScreenApp& App() { return app_; }

 private:
  ScreenApp app_;
  Ref<Camera> camera_ = app_.Spawn("studio.yaml")->GetComponent<Camera>();
  Vector2 grid_;
};

TEST(ArtTest, Units) {
  ModelSheet sheet({1920, 1080}, 5, 3, 3.8f);
  for (int cell = 0; const std::string& name : UNIT_MODELS) {
    const bool isLong = name == "bombard" || name == "trebuchet" || name == "wolf";
    const Color team = cell < 4 || (cell >= 10 && !isLong) ? Color{0.94f, 0.2f, 0.24f, 1} : Color{0.18f, 0.49f, 1, 1};
    const Ref<ModelRenderer> unit =
        sheet.Add("models/units/" + name + ".yaml", cell, isLong ? 130 : 162, name == "trebuchet" ? 0.8f : 1);
    unit->SetTeamColor(team);
    unit->SetCastsShadow(false);
    sheet.Add("models/props/plinth.model", cell++, 0, 1)->SetTeamColor(team);
    EXPECT_LT(unit->GetModel()->GetMesh(Detail::Coarse).Data().Indices.size() / 3, 1400u) << name;
  }
  sheet.App().Frames(1);
  sheet.App().TakePicture("units");
}

TEST(ArtTest, Island) {
  ScreenApp app({}, {1280, 720});
  app.Spawn("island.yaml");
  app.Frames(17);
  app.TakePicture("island_unsmoothed");
  CurrentScreen().SetSamples(4);
  const Picture picture = app.TakePicture("island");
  const Color32 sea = picture.At(60, 660), meadow = picture.At(60, 120);
  EXPECT_GT(sea.b, sea.g);
  EXPECT_GT(meadow.g, meadow.b);
}

}  // namespace
}  // namespace game

#include "client/battle/scene/graphics_preloader.h"

#include <algorithm>
#include <optional>
#include <string>
#include <unordered_set>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "engine/canvas/canvas_system.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/models/model.h"
#include "engine/models/model_resources.h"
#include "engine/scene/scene_graph.h"
#include "engine/text/glyph_atlas.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"

namespace game {

namespace {

std::vector<std::optional<std::string>> GetGraphicNames(const Entity* blueprint) {
  std::vector<std::optional<std::string>> names = {GetGraphic(blueprint), GetPreviewGraphic(blueprint)};
  if (const auto* engine = blueprint->TryGetComponent<ZozizEngineComponent>()) {
    names.emplace_back(engine->Stored().saimgrouppreviewgraphic());
  }
  return names;
}

/// Finds the materials and models that objects refer to, also through other templates.
class LookCollector {
 public:
  void Visit(DescribedObject* object) {
    if (!object || !seen_.insert(object).second) return;
    if (const auto* material = dynamic_cast<Material*>(object)) Materials.push_back(material);
    if (const auto* model = dynamic_cast<Model*>(object)) Models.push_back(model);
    if (const auto* sceneObject = dynamic_cast<SceneObject*>(object)) {
      for (SceneComponent* component : sceneObject->Components()) Visit(component);
      for (SceneObject* child : sceneObject->Children()) Visit(child);
    }
    object->VisitRefs([this](RefBase& reference) { Visit(dynamic_cast<DescribedObject*>(reference.Target())); });
  }

  std::vector<const Material*> Materials;
  std::vector<const Model*> Models;

 private:
  std::unordered_set<const DescribedObject*> seen_;
};

/// One triangle, in a view that has shrunk to a point. Drivers finish a shader only when something is drawn with it.
void DrawNothing(const Mesh& mesh, const Material& material, const Properties* values = nullptr) {
  if (!material.GetShader()) return;
  for (int pass = 0; const Shader::Pass& described : material.GetShader()->Passes()) {
    if (!described.IsManual) {
      Graphics::Current().Draw({.Geometry = &mesh, .Look = &material, .Pass = pass, .Own = values, .IndexCount = 3});
    }
    ++pass;
  }
}

void WarmUpModel(const Model& model) {
  const ModelResources& resources = ModelResources::Current();
  const ModelStyle style = model.Traits().Style;
  const Mesh& mesh = model.GetMesh(Detail::Coarse);

  Properties values;
  values.SetKeyword(SKINNED_KEYWORD, model.Traits().BoneCount > 0);
  DrawNothing(mesh, resources.Faded(style), &values);
  if (style == ModelStyle::Unit) {
    DrawNothing(mesh, resources.Solid(style), &values);  // as the ghost of a card that is dragged
    values.SetKeyword(SKINNED_KEYWORD, false);
    values.SetKeyword(DrawList::INSTANCED_KEYWORD, true);
  }
  DrawNothing(mesh, resources.Solid(style), &values);
}

void WarmUp(const LookCollector& found) {
  // With the same lists as the meshes of effects and previews, or drivers would compile the shaders again for those.
  const Owned<Mesh> triangle = CreateAsset<Mesh>();
  MeshData& data = triangle->Edit();
  data.Positions.assign(3, Vector3(0));
  data.Normals.assign(3, WORLD_UP);
  data.Colors.resize(3);
  data.Uv0.assign(3, Vector4(0));
  data.Indices = {0, 1, 2};

  Graphics& graphics = Graphics::Current();
  const Matrix4 view = graphics.View(), projection = graphics.Projection();
  graphics.SetView(view, Matrix4(0));
  const Material& unitLook = ModelResources::Current().Solid(ModelStyle::Unit);  // which `WarmUpModel` draws with
  Properties batched;  // many sprites in one draw call, so from their atlas
  batched.SetTexture(MAIN_TEXTURE, CanvasSystem::Current().Atlas().Find(nullptr, 1).Holder);
  for (const Material* material : found.Materials) {
    const bool isBatched = material->Values().HasKeyword("BATCHED");
    if (material != &unitLook) DrawNothing(*triangle, *material, isBatched ? &batched : nullptr);
  }
  for (const Model* model : found.Models) WarmUpModel(*model);
  // Text in the world is hidden by what is before it, unlike that on the screen.
  Properties text;
  text.SetKeyword("GLYPHS", true);
  text.SetTexture("_GlyphTex", GlyphAtlas::Current().GetTexture());
  DrawNothing(*triangle, CanvasSystem::Current().DefaultMaterial(), &text);
  graphics.SetView(view, projection);
}

}  // namespace

void GraphicsPreloader::OnFrame() {
  if (game_) return;
  game_ = FindData(GAME);
  if (!game_) return;

  requests_.clear();
  for (const Entity* blueprint : game_->Entities()) {
    for (const std::optional<std::string>& name : GetGraphicNames(blueprint)) {
      const auto* request = name && !name->empty() ? game_->View().LoadGraphic(*name) : nullptr;
      if (request) requests_.push_back(request);
    }
  }
}

void GraphicsPreloader::OnAfterRender(Camera&) {
  if (!game_ || !Graphics::Current().IsDrawing()) return;
  if (!std::ranges::all_of(requests_, &BaseLoadRequest::IsFinished)) return;
  SetEnabled(false);

  LookCollector found;
  for (const auto* request : requests_) found.Visit(request->GetAsset().Get());
  for (SceneObject* root : CurrentScene().Roots()) found.Visit(root);
  WarmUp(found);
}

}  // namespace game

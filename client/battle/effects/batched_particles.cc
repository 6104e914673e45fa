#include "client/battle/effects/batched_particles.h"

#include <algorithm>
#include <deque>
#include <span>
#include <vector>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/sprite_atlas.h"
#include "engine/effects/particle_geometry.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/draw_list.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/rendering.h"

namespace game {

struct BatchedParticles::Batches final : Object {
  struct Batch {
    Ref<Material> Look;
    Ref<Texture> Image;
    Owned<Mesh> Geometry = CreateAsset<Mesh>();
    Properties Values = {};
  };

  Batches() { Rendering::Current().AddingBatches.Subscribe<&Batches::AddDrawCalls>(this); }

  void AddDrawCalls(DrawList& list) {
    // Effects have no shadows. A camera that paints some while another one draws mustn't rebuild that one's mesh.
    if (!list.GetCamera().OnlyPass().empty()) return;
    for (Batch& batch : All) batch.Geometry->Edit().Clear();
    for (const BatchedParticles* member : Members) member->AddTo(list);
    for (const Batch& batch : All) {
      if (!batch.Look || batch.Geometry->Data().Indices.empty()) continue;
      list.Add({.Geometry = batch.Geometry.get(), .Look = batch.Look.Get(), .Own = &batch.Values}, Vector3(0));
    }
  }

  MeshData& Open(const Ref<Material>& look, Texture* image) {
    for (Batch& batch : All) {
      if (batch.Look.Get() == look.Get() && batch.Image.Get() == image) return batch.Geometry->Edit();
    }
    Batch& added = All.emplace_back(Batch{look, image});
    added.Values.SetTexture(MAIN_TEXTURE, image);
    return added.Geometry->Edit();
  }

  std::vector<const BatchedParticles*> Members;  // in the order of drawing
  std::deque<Batch> All;                         // draw calls point into it while it grows
};

void BatchedParticles::Describe(Fields& fields) {
  fields.Add("material", material_);
  fields.Add("sprite", sprite_);
  fields.Add("additive", additive_);
  fields.Add("depthOffset", depthOffset_);
}

void BatchedParticles::OnEnabled() {
  system_ = GetComponent<ParticleSystem>();
  Rendering::Current().Remove(system_.Get());
  order_ = system_->SortingOrder();
  batches_ = &App::Current().Global<Batches>();
  auto& members = batches_->Members;
  members.insert(std::ranges::upper_bound(members, order_, {}, &BatchedParticles::order_), this);
}

void BatchedParticles::OnDisabled() {
  std::erase(batches_->Members, this);
  if (batches_->Members.empty()) batches_->All.clear();
}

void BatchedParticles::AddTo(DrawList& list) const {
  if (!system_ || system_->Particles().empty() || !material_) return;
  const int layer = Owner().Layer();
  if (layer == HIDDEN_LAYER || !list.GetCamera().Layers().Contains(layer)) return;
  const ParticleGeometry geometry(system_->Particles(), system_->Settings(), system_->SpaceToWorld());
  const Bounds bounds = geometry.Measure();
  if (!list.IsVisible(bounds)) return;
  // The order of solids can't be seen. A camera with a material of its own couldn't draw the copies.
  if (!list.GetCamera().Replacement() && geometry.AddInstances(list, *material_, bounds)) return;
  const SpriteAtlas::Region region = CanvasSystem::Current().Atlas().Find(sprite_.Get(), 1);
  MeshData& mesh = batches_->Open(material_, region.Holder);
  const size_t first = mesh.Uv0.size();
  geometry.Build(list.GetCamera(), &mesh);
  for (Vector4& uv : std::span(mesh.Uv0).subspan(first)) {
    uv = {glm::mix(region.Uv.Min(), region.Uv.Max(), Vector2(uv)), additive_, depthOffset_};
  }
}

}  // namespace game

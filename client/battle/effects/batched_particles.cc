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
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace game {

struct BatchedParticles::Batches {
  struct Batch {
    int Layer;
    Ref<Material> Look;
    Ref<Texture> Image;
    Owned<Mesh> Geometry = CreateAsset<Mesh>();
    Properties Values = {};
  };

  MeshData& Open(int layer, const Ref<Material>& look, Texture* image) {
    for (Batch& batch : All) {
      if (batch.Layer == layer && batch.Look.Get() == look.Get() && batch.Image.Get() == image)
        return batch.Geometry->Edit();
    }
    Batch& added = All.emplace_back(Batch{layer, look, image});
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
  Drawable::OnEnabled();
  system_ = GetComponent<ParticleSystem>();
  order_ = system_->SortingOrder();
  batches_ = &App::Current().Global<Batches>();
  auto& members = batches_->Members;
  members.insert(std::ranges::upper_bound(members, order_, {}, &BatchedParticles::order_), this);
}

void BatchedParticles::OnDisabled() {
  Drawable::OnDisabled();
  std::erase(batches_->Members, this);
  if (batches_->Members.empty()) batches_->All.clear();
}

void BatchedParticles::AddDrawCalls(DrawList& list) {
  // Effects have no shadows. A camera that paints some while another one draws mustn't rebuild that one's mesh.
  if (!list.GetCamera().OnlyPass().empty()) return;
  const int layer = Owner().Layer();
  const auto isOnLayer = [layer](const BatchedParticles* member) { return member->Owner().Layer() == layer; };
  const auto first = std::ranges::find_if(batches_->Members, isOnLayer);
  if (first == batches_->Members.end() || *first != this) return;

  for (Batches::Batch& batch : batches_->All) {
    if (batch.Layer == layer) batch.Geometry->Edit().Clear();
  }
  for (const BatchedParticles* member : batches_->Members) {
    if (isOnLayer(member)) member->AddTo(list);
  }
  for (const Batches::Batch& batch : batches_->All) {
    if (batch.Layer != layer || !batch.Look || batch.Geometry->Data().Indices.empty()) continue;
    list.Add({.Geometry = batch.Geometry.get(), .Look = batch.Look.Get(), .Own = &batch.Values}, Vector3(0));
  }
}

void BatchedParticles::AddTo(DrawList& list) const {
  if (!material_ || !system_ || system_->Particles().empty()) return;
  const ParticleGeometry geometry(system_->Particles(), system_->Settings(), system_->SpaceToWorld());
  const Bounds bounds = geometry.Measure();
  if (!list.IsVisible(bounds)) return;
  // The order of solids can't be seen. A camera with a material of its own couldn't draw the copies.
  if (!list.GetCamera().Replacement() && geometry.AddInstances(list, *material_, bounds)) return;
  const SpriteAtlas::Region region = CanvasSystem::Current().Atlas().Find(sprite_.Get(), 1);
  MeshData& mesh = batches_->Open(Owner().Layer(), material_, region.Holder);
  const size_t first = mesh.Uv0.size();
  geometry.Build(list.GetCamera(), &mesh);
  for (Vector4& uv : std::span(mesh.Uv0).subspan(first)) {
    uv = {glm::mix(region.Uv.Min(), region.Uv.Max(), Vector2(uv)), additive_, depthOffset_};
  }
}

}  // namespace game

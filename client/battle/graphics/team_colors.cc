#include "client/battle/graphics/team_colors.h"

#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view_item.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

constexpr float RING_FADE_SECONDS = 0.4f;
/// The square of a ring, in radii. It has room for the spikes and the shadow.
constexpr float RING_EXTENT = 1.35f;

struct RingBearers {
  static std::vector<const TeamColors*>& All() { return App::Current().Global<RingBearers>().Enabled; }

  std::vector<const TeamColors*> Enabled;
};

void AddRing(const TeamColors& unit, MeshData* mesh) {
  const Color team = unit.IsOwn() ? TeamColors::OWN : TeamColors::ENEMY;
  const Color32 color = ToColor32({team.r, team.g, team.b, unit.RingOpacity()});
  const Vector3 middle = unit.GetTransform().Position();
  const float radius = unit.RingRadius() * unit.GetTransform().WorldScale().x;

  const auto first = static_cast<uint32_t>(mesh->Positions.size());
  for (const Vector2 corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
    const Vector2 offset = corner * RING_EXTENT;
    mesh->Positions.emplace_back(middle.x + offset.x * radius, 0, middle.z + offset.y * radius);
    mesh->Uv0.emplace_back(offset, unit.IsOwn() ? 0 : 1, 0);
    mesh->Colors.push_back(color);
  }
  for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh->Indices.push_back(first + corner);
}

}  // namespace

void TeamColors::Describe(Fields& fields) { fields.Add("ringRadius", ringRadius_); }

void TeamColors::SetViewItem(const Ref<GameViewItem>& viewItem) {
  IViewItemInteractor::SetViewItem(viewItem);
  if (viewItem) Follow<&TeamColors::Paint>(viewItem->GetInterpolator<FactionInterpolator>().Updated);
}

void TeamColors::Paint() {
  isOwn_ = ViewItem()->GetInterpolator<FactionInterpolator>().LocalFaction();
  const std::vector<Ref<ModelRenderer>> models = GetComponentsInChildren<ModelRenderer>(Inactive::Include);
  for (const Ref<ModelRenderer>& model : models) model->SetTeamColor(isOwn_ ? OWN : ENEMY);
  firstModel_ = models.empty() ? nullptr : models.front();
}

void TeamColors::DestroyStarted() { deathTime_ = Time().GameTime(); }

float TeamColors::RingOpacity() const {
  const float faded = deathTime_ ? Clamp01(static_cast<float>(Time().GameTime() - *deathTime_) / RING_FADE_SECONDS) : 0;
  return (firstModel_ ? firstModel_->Tint().a : 1) * (1 - faded);
}

void TeamColors::OnEnabled() {
  if (ringRadius_ > 0) RingBearers::All().push_back(this);
}

void TeamColors::OnDisabled() { std::erase(RingBearers::All(), this); }

void TeamRings::Describe(Fields& fields) { fields.Add("material", material_); }

void TeamRings::AddDrawCalls(DrawList& list) {
  if (!material_ || RingBearers::All().empty()) return;
  if (!mesh_) mesh_ = CreateAsset<Mesh>();

  MeshData& mesh = mesh_->Edit();
  mesh.Clear();
  for (const TeamColors* unit : RingBearers::All()) AddRing(*unit, &mesh);
  list.Add({.Geometry = mesh_.get(), .Look = material_.Get()}, Vector3(0));
}

}  // namespace game

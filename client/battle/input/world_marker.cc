/*
 * Keeps an element of the HUD over a point of the world. In each late frame the marker projects
 * its world point through the camera to the screen, and converts the result to the local space of
 * its parent. The entity variant first writes the entity's position plus an offset into that world
 * point, then runs the same step. It searches the view's items only while it has no target.
 */
#include "client/battle/input/world_marker.h"

#include <optional>

#include "base/log.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/flow/data_channel.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/camera.h"
#include "simulation/entities/type_cache.h"

namespace game {

void PlaceOverWorldPoint(RectTransform& rect, const Camera& worldCamera, Vector3 worldPoint) {
  const SceneObject* parent = rect.Owner().Parent();
  // The new position is local to the parent, so without a parent on a canvas the rectangle stays
  // where it is.
  if (!parent || !FindCanvas(*parent)) return;
  const Vector2 screenPoint = WorldToScreenPoint(worldPoint, &worldCamera);
  if (const std::optional<Vector2> local = ScreenPointToLocalPoint(parent->GetTransform(), screenPoint)) {
    rect.SetLocalPosition(Vector3(*local, 0));
  }
}

void WorldMarker::Describe(Fields& fields) { fields.Add("worldPosition", worldPosition_); }

void WorldMarker::UpdatePosition() {
  if (!worldCamera_) {
    const Ref<GameCamera> rig = FindData(GAME_CAMERA);
    worldCamera_ = rig ? rig->Camera() : Camera::Main();
  }
  RectTransform* rect = FindRectTransform(*this);
  if (worldCamera_ && rect) PlaceOverWorldPoint(*rect, *worldCamera_, worldPosition_);
}

void ZozizEntityMarker::Describe(Fields& fields) {
  WorldMarker::Describe(fields);
  fields.Add("componentTypeName", componentTypeName_);
  fields.Add("worldOffset", worldOffset_);
  fields.Add("filterFaction", filterFaction_);
  fields.Add("faction", faction_);
  fields.Add("filterLocation", filterLocation_);
  fields.Add("location", location_);
  fields.Add("locationThreshold", locationThreshold_);
}

void ZozizEntityMarker::UpdatePosition() {
  if (!zozizTransform_) FindEntity();
  // As long as no entity is found, the marker stands over the world's origin.
  SetWorldPosition(zozizTransform_ ? zozizTransform_->Position() + worldOffset_ : Vector3(0));
  WorldMarker::UpdatePosition();
}

void ZozizEntityMarker::FindEntity() {
  const Ref<GameFacade> game = FindData(GAME);
  if (!game) return;
  const ComponentType* type = TypeCache::Get(componentTypeName_);
  if (!type) return Log::Error("[ZozizEntityMarker] Invalid component type specified: {}", componentTypeName_);

  const auto found = game->View().GetViewItems(
      [&](const GameViewItem& item) { return item.HasComponent(*type) && PassesFilters(item); });
  if (!found.empty()) zozizTransform_ = found.front()->TryGetInterpolator<TransformInterpolator>();
}

bool ZozizEntityMarker::PassesFilters(const GameViewItem& item) const {
  const auto* transform = item.TryGetInterpolator<TransformInterpolator>();
  const auto* faction = item.TryGetInterpolator<FactionInterpolator>();
  // The transform is required even without the location filter, because the marker follows it.
  if (!transform || IsDead(item) || item.TimeRemoved()) return false;
  // An entity without a faction fails this filter.
  if (filterFaction_ && (!faction || faction->FactionID() != faction_)) return false;
  // The limit itself still passes: with location [10, 0, 0] and a threshold of 5, an entity at
  // [13, 0, 4] is exactly 5 away and is accepted.
  return !filterLocation_ || glm::distance(transform->Position(), location_) <= locationThreshold_;
}

}  // namespace game

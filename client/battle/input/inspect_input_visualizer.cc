/*
 * Shows a tooltip, a marker and, if configured, a highlight for the entity that the inspect module
 * reports. Each report first ends the running inspection and then starts a new one if there is an
 * entity. Late in each frame a running inspection is either refreshed or, once its tooltip or
 * match is over, stopped.
 */
#include "client/battle/input/inspect_input_visualizer.h"

#include <memory>

#include "client/battle/input/world_marker.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/highlight.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/camera.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void InspectInputVisualizer::Describe(Fields& fields) {
  fields.Add("tooltip", tooltip_);
  fields.Add("marker", marker_);
  fields.Add("unitTooltipBody", unitTooltipBody_);
  fields.Add("obstacleTooltipBody", obstacleTooltipBody_);
  fields.Add("highlightInspectedEntity", highlightInspectedEntity_);
}

void InspectInputVisualizer::OnInit() {
  StopInspect();
  // Remembers the module that was subscribed to, so that `OnRemove` unsubscribes from that same
  // one.
  boundModule_ = inputModule_;
  boundModule_->OnInspectEntity.Subscribe<&InspectInputVisualizer::OnInspectEntity>(this);
}

void InspectInputVisualizer::OnRemove() {
  StopInspect();
  if (boundModule_) boundModule_->OnInspectEntity.UnsubscribeAll(this);
}

void InspectInputVisualizer::OnInspectEntity(const Entity* entity, Vector3 worldPoint) {
  StopInspect();
  // Fixed at the tap: the tooltip follows the camera's movement, but not the entity's.
  inspectWorldPoint_ = worldPoint;
  if (entity) StartInspect(*entity);
}

void InspectInputVisualizer::StartInspect(const Entity& entity) {
  isInspecting_ = true;
  const GameViewItem* item = highlightInspectedEntity_ ? game_->View().GetViewItem(entity.UID()) : nullptr;
  if (item) inspectSceneObject_ = GetEntitySceneObject(*item);
  marker_->SetActive(true);
  // Places the tooltip before it opens, and not only at the next late frame.
  UpdateInspection();

  tooltip_->SetTooltipTemplate(IsUnit(&entity) ? unitTooltipBody_ : obstacleTooltipBody_);
  // The match owns the entity. The body reads it while it opens, when the model is parked.
  tooltip_->ContentData()->TooltipEntity = std::shared_ptr<const Entity>(std::shared_ptr<void>(), &entity);
  tooltip_->OpenTooltip();
}

void InspectInputVisualizer::StopInspect() {
  // May run at any time, also twice in a row or before the marker and tooltip are linked, hence
  // the null checks.
  isInspecting_ = false;
  inspectSceneObject_ = nullptr;
  if (marker_) marker_->SetActive(false);
  if (!tooltip_) return;
  tooltip_->CloseTooltip();
  // The pointer doesn't own the entity and so can't keep it alive. It is cleared here so that it
  // doesn't dangle after the match has removed the entity.
  tooltip_->ContentData()->TooltipEntity = nullptr;
}

void InspectInputVisualizer::OnLateFrame() {
  if (!isInspecting_) return;
  // The tooltip can also be closed from elsewhere, and then the marker and highlight must go with
  // it.
  tooltip_->IsClosed() || !IsMatchRunning(game_) ? StopInspect() : UpdateInspection();
}

void InspectInputVisualizer::UpdateInspection() {
  if (const Ref<Camera> camera = Camera::Main()) {
    PlaceOverWorldPoint(GetRectTransform(*tooltip_), *camera, inspectWorldPoint_);
  }
  // The highlight is requested again at each update, and skipped once the scene object is gone.
  if (inspectSceneObject_) HighlightExtensions::Highlight(*inspectSceneObject_, Highlight::Type::Info, 2);
}

}  // namespace game

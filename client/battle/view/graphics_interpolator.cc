/*
 * Loads the template that the component names, puts a copy under the anchor of the transform
 * interpolator, and takes it down again. `SetValue` starts the load and `OnLoaded` swaps the
 * graphics, so an old one stays visible in the meantime. `Destroy` lets the graphic play its own
 * ending, while `DestroyImmediate` also cuts short an ending that has begun. `graphicUID_` holds
 * the name that is wanted now, and clearing it makes a pending load go unused.
 */
#include "client/battle/view/graphics_interpolator.h"

#include "client/battle/view/game_view.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/content/load_request.h"
#include "engine/scene/instantiate.h"

namespace game {

GraphicsInterpolator::GraphicsInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem), transformInterpolator_(viewItem.GetInterpolator<TransformInterpolator>()) {
  ShowOnlyChanges();
}

bool GraphicsInterpolator::Initialized() const {
  const auto* named = ViewItem().GetComponent<GraphicComponent>();
  // An entity without a graphic to wait for counts as ready, or it would hold up the whole item's
  // `Initialized`.
  return initialized_ || !named || named->Graphic().empty();
}

void GraphicsInterpolator::PreviewCommand(const GameCommand& command) {
  if (!graphic_) return;
  for (const auto& previewer : graphic_->GetComponentsInChildren<ICommandPreviewer>(Inactive::Include)) {
    if (previewer) previewer->PreviewCommand(command);
  }
}

void GraphicsInterpolator::Dispose() {
  graphicUID_.clear();
  DestroyImmediate();
}

void GraphicsInterpolator::SetValue(const GraphicComponent& value) {
  // An empty name leaves the present graphic in place.
  if (value.Graphic() == graphicUID_ || value.Graphic().empty()) return;
  graphicUID_ = value.Graphic();
  LoadRequest<Ref<SceneObject>>* request = View().LoadGraphic(graphicUID_);
  initialized_ |= !request;
  if (!request) return;
  // The name is captured as a copy. If it changes from "a" to "b" during the load, the callback
  // for "a" compares "a" with "b" and drops its result.
  request->Finished(this, [this, uid = graphicUID_](const Ref<SceneObject>& original) {
    // Meanwhile the entity may have left the match, or got another graphic.
    if (uid == graphicUID_ && transformInterpolator_.Transform()) OnLoaded(*original);
  });
}

void GraphicsInterpolator::OnLoaded(const SceneObject& original) {
  DestroyImmediate();
  graphic_ = Instantiate(original, &transformInterpolator_.Transform()->Owner());
  graphic_->SetName(original.Name());
  Transform& transform = graphic_->GetTransform();
  // The copy may bring the template's own placement, so it is reset to coincide with the anchor.
  transform.SetLocalPosition(Vector3(0));
  transform.SetLocalRotation(NO_ROTATION);
  transform.SetLocalScale(Vector3(1));
  for (const auto& interactor : graphic_->GetComponentsInChildren<IViewItemInteractor>(Inactive::Include)) {
    if (interactor) interactor->SetViewItem(&ViewItem());
  }
  GraphicLoaded.Raise(*this);
  initialized_ = true;
}

void GraphicsInterpolator::Destroy() {
  graphicUID_.clear();
  if (!graphic_) return;
  // Kept in a member, so that `DestroyImmediate` can reach the same observers later.
  destructionObservers_ = graphic_->GetComponentsInChildren<IGraphicsDestructionObserver>();
  for (const auto& observer : destructionObservers_) {
    if (observer) observer->BeforeDestroy();
  }
  // Checked again, because an observer may have destroyed the graphic.
  if (!graphic_) return;
  destructor_ = graphic_->GetComponentInChildren<IGraphicsDestructor>();
  destructor_ ? destructor_->DestroyGraphic() : graphic_->Destroy();
}

void GraphicsInterpolator::DestroyImmediate() {
  // Emptying the members first means that a second call doesn't notify anybody twice.
  for (const auto& observer : std::exchange(destructionObservers_, {})) {
    if (observer) observer->BeforeDestroyImmediate();
  }
  if (const Ref<IGraphicsDestructor> destructor = std::exchange(destructor_, {})) {
    destructor->DestroyGraphicImmediate();
  } else if (graphic_) {
    graphic_->Destroy();
  }
}

}  // namespace game

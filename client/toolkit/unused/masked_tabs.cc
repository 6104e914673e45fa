/*
 * Builds a masked window on top of a bar and puts a copy of the bar's picture inside it.
 * `OnCreated` finds the picture, makes the window and then the copy, and `UpdateTabImageSize`
 * realigns both after a move or a change of size. `ObjectSelectorTabMask` drives it, passing on
 * the position of the selected element.
 */
#include "client/toolkit/unused/masked_tabs.h"

#include "client/toolkit/displays/object_selector.h"
#include "client/toolkit/layout/horizontal_layout_group_with_events.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/masks.h"
#include "engine/scene/instantiate.h"

namespace game {

void MaskedTabs::Describe(Fields& fields) {
  fields.Add("tabSize", tabSize_);
  fields.Add("tabShapeMask", tabShapeMask_);
  fields.Add("tabColor", tabColor_);
  fields.Add("tabMaterial", tabMaterial_);
  fields.Add("useShapeMaskHeight", useShapeMaskHeight_);
}

void MaskedTabs::OnCreated() {
  // A copy of its own object would make a window with another copy, without end.
  for (const Ref<Image>& image : GetComponentsInChildren<Image>()) {
    if (!imageRect_ && &image->Owner() != &Owner()) imageRect_ = &GetRectTransform(*image);
  }
  // Without a picture no window is made, and the null references turn the later calls into no-ops.
  if (!imageRect_) return;
  MakeWindow();
  tabGraphics_ = Instantiate(*imageRect_, &tabMasker_->Owner());
  UpdateTabImageSize();
}

void MaskedTabs::MakeWindow() {
  const Ref<SceneObject> window = SceneObject::Create<RectTransform>("TabMasker", &Owner());
  window->SetLayer(Owner().Layer());
  // As the first child, the window is drawn before the bar's other children.
  window->SetSiblingIndex(0);
  const Ref<Image> shape = window->AddComponent<Image>();
  shape->SetSprite(tabShapeMask_);
  shape->SetColor(tabColor_);
  shape->SetSharedMaterial(tabMaterial_);
  window->AddComponent<Mask>();

  const Vector2 bottomCenter(0.5f, 0);
  const bool hasShapeHeight = useShapeMaskHeight_ && tabShapeMask_;
  tabMasker_ = &GetRectTransform(*window);
  tabMasker_->SetPivot(bottomCenter);
  tabMasker_->SetAnchors(bottomCenter, bottomCenter);
  // With both anchors on one point, the size delta is the size itself. The sprite's own height
  // counts only if there is a sprite.
  tabMasker_->SetSizeDelta({tabSize_.x, hasShapeHeight ? tabShapeMask_->NativeSize().y : tabSize_.y});
}

void MaskedTabs::SetMaskPosition(Vector3 newPosition) {
  if (!tabMasker_) return;
  tabMasker_->SetPosition({newPosition.x, tabMasker_->Position().y, newPosition.z});
  UpdateTabImageSize();
}

void MaskedTabs::UpdateTabImageSize() {
  // Also covers a rectangle change that arrives before the copy exists.
  if (!tabGraphics_ || !imageRect_) return;
  // The window's pivot and anchors are at the bottom centre, so an offset of the parent's full
  // height, say 300, stands it on the top edge.
  tabMasker_->SetAnchoredPosition({tabMasker_->AnchoredPosition().x, imageRect_->ParentRect().height});
  tabGraphics_->SetAnchors({0.5f, 0}, {0.5f, 0});
  tabGraphics_->SetSizeDelta(imageRect_->Size());
  // Has to follow the window's move, because the copy is its child and is carried along. Setting
  // the world position puts it back over the picture.
  tabGraphics_->SetPosition(imageRect_->Position());
}

void ObjectSelectorTabMask::Describe(Fields& fields) { fields.Add("maskedTabs", maskedTabs_); }

void ObjectSelectorTabMask::OnCreated() {
  GetComponent<IObjectSelector>()->SelectionChanged.Subscribe<&ObjectSelectorTabMask::UpdateTab>(this);
  // A new layout can move the selected element without a change of selection.
  GetComponent<HorizontalLayoutGroupWithEvents>()->LayoutSetEvent.Subscribe(this, [this](bool) { UpdateTab(); });
}

void ObjectSelectorTabMask::UpdateTab() {
  const Ref<SceneObject> selected = GetComponent<IObjectSelector>()->SelectedSceneObject();
  // With nothing selected, the window stays where it was.
  if (selected) maskedTabs_->SetMaskPosition(selected->GetTransform().Position());
}

}  // namespace game

/*
 * Opens a copy of a template beside its owner, keeps it in place and closes it again. OpenTooltip
 * spawns the copy out of sight and gives it the data. When the content reports that it is ready,
 * OnContentReady places it, closes others if asked, and marks it open. From then on OnFrame moves
 * it and watches for a release that closes it. The state goes from Closed through PreparingContent
 * to Open, and Clear destroys what was made on the way back. Open tooltips also stand in a list
 * shared through the app.
 */
#include "client/toolkit/tooltips/tooltip.h"

#include <array>
#include <utility>
#include <vector>

#include "client/toolkit/effects/border_graphic.h"
#include "client/toolkit/tooltips/tooltip_content.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/hit_test.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/screen_points.h"
#include "engine/input/input.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {
namespace {

constexpr float GAP_WITHOUT_POINTER = 20;
/// The left and right margins are given for a screen of this shape, and keep their width on others.
constexpr float MARGIN_REFERENCE_ASPECT = 1.5f;

// A type of its own, so that the list can be asked for by type among the app's globals.
struct OpenedTooltips : std::vector<Ref<Tooltip>> {};

std::vector<Ref<Tooltip>>& GetOpenedTooltips() { return App::Current().Global<OpenedTooltips>(); }

/// The box around a rectangle, without its children, in the space of a canvas.
Rect GetRectOnCanvas(const RectTransform& rect, const RectTransform& canvas) {
  const std::array<Vector3, 4> corners = rect.WorldCorners();
  const Vector2 first = canvas.InverseTransformPoint(corners[0]);
  // The box starts at a real corner. An empty rectangle would draw the origin into it.
  Rect box = Rect::FromMinMax(first, first);
  for (const Vector3& corner : corners) box = Encapsulate(box, Vector2(canvas.InverseTransformPoint(corner)));
  return box;
}

}  // namespace

void Tooltip::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("closeOtherTooltips", closeOtherTooltips_);
  fields.Add("tooltipTemplate", tooltipTemplate_);
  fields.Add("tooltipPointerTemplate", tooltipPointerTemplate_);
  fields.Add("contentData", contentData_);
  fields.Add("constantPositionUpdate", constantPositionUpdate_);
  fields.Add("alignment", alignment_);
  fields.Add("sideOverride", SideOverride);
  fields.Add("openType", openType_);
  fields.Add("closeType", closeType_);
  fields.Add("widthOverride", widthOverride_);
  fields.Add("blockInput", blockInput_);
  fields.Add("darkenInputBlockArea", DarkenInputBlockArea);
  fields.Add("darkenColorInner", darkenColorInner_);
  fields.Add("darkenColorOuter", darkenColorOuter_);
  fields.Add("darkenInnerOffsetStart", darkenInnerOffsetStart_);
  fields.Add("darkenInnerOffsetEnd", darkenInnerOffsetEnd_);
  fields.Add("darkenDelay", DarkenDelay);
  fields.Add("darkenDuration", darkenDuration_);
  fields.Add("margingType", margingType_);
  fields.Add("worldMarginTop", worldMarginTop_);
  fields.Add("worldMarginBottom", worldMarginBottom_);
  fields.Add("worldMarginLeft", worldMarginLeft_);
  fields.Add("worldMarginRight", worldMarginRight_);
  fields.Add("OpenTooltip", &Tooltip::OpenTooltip);
  fields.Add("CloseTooltip", &Tooltip::CloseTooltip);
}

// Opening.

void Tooltip::OnPointerDown(PointerEventData& event) {
  if (event.IsPrimary() && event.IsOver(Owner())) pressedTime_ = Time().RealTime();
}

void Tooltip::OnPointerUp(PointerEventData& event) {
  if (openType_ != TooltipOpenType::OnClick || event.IsCancelled || !event.IsOver(Owner())) return;
  // A press held for `MAX_CLICK_TIME` or longer doesn't count as a click.
  if (Time().RealTime() - pressedTime_ < MAX_CLICK_TIME) OpenTooltip();
}

void Tooltip::OpenTooltip() {
  if (!IsClosed() || !IsActiveAndEnabled() || !contentData_ || InputBlocked) return;
  if (!tooltipTemplate_ || !tooltipTemplate_->GetComponentInChildren<TooltipContent>(Inactive::Include)) {
    return Log::Error("[Tooltip] '{}' has no template with a TooltipContent.", Owner().Path());
  }
  CanvasUpdater::Current().Update();  // the owner may be new, and not yet in its place

  frameWhenOpened_ = Time().FrameCount();
  tooltipRT_ = SpawnOutOfSight(*tooltipTemplate_);
  if (widthOverride_ > 0) tooltipRT_->SetSizeWithCurrentAnchors(HORIZONTAL, widthOverride_);
  if (tooltipPointerTemplate_) tooltipPointerRT_ = SpawnOutOfSight(*tooltipPointerTemplate_);
  if (blockInput_) CreateInputBlock();

  // This must come before the call below. Content that is ready at once calls back from within it,
  // and OnContentReady would return without placing anything if the state were still Closed.
  tooltipState_ = State::PreparingContent;
  // This copy of the pointer keeps the data alive during the call, even if `contentData_` is
  // replaced meanwhile.
  const std::shared_ptr<TooltipData> data = contentData_;
  // The content may be ready only after this component is gone, so the callback tests a Ref
  // instead of using `this`.
  const Ref<Tooltip> self = this;
  tooltipRT_->GetComponentInChildren<TooltipContent>(Inactive::Include)->SetTooltipData(*data, [self] {
    if (self) self->OnContentReady();
  });
}

RectTransform& Tooltip::CanvasRect() const { return FindCanvas(*this)->RootRect(); }

Ref<RectTransform> Tooltip::SpawnOutOfSight(const SceneObject& original) const {
  RectTransform& canvas = CanvasRect();
  RectTransform& copy = GetRectTransform(*Instantiate(original, &canvas.Owner()));
  // The size isn't known before the content is filled in, so the copy waits far outside: on a
  // canvas of 1500 by 1000 it lies at (-15000, -10000).
  copy.SetLocalPosition(Vector3(canvas.Size() * -10.0f, 0));
  return &copy;
}

void Tooltip::OnContentReady() {
  // If the owner became inactive while the content was being prepared, the spawned objects are
  // destroyed instead of shown.
  if (tooltipState_ != State::PreparingContent || !IsActiveAndEnabled()) return Clear();
  FindPosition();
  // While its tooltip is open, the owner is no raycast target, so a tap on it doesn't go through
  // OnPointerUp again. Clear turns this back on.
  if (openType_ == TooltipOpenType::OnClick) SetRaycastTarget(false);
  // With `true`, tooltips that block input stay open. This one joins the list only afterwards, so
  // it isn't among those closed here.
  if (closeOtherTooltips_) CloseOpenTooltips(true);
  // A subscriber of one of the others may have disabled this one.
  if (tooltipState_ != State::PreparingContent) return;
  GetOpenedTooltips().push_back(this);
  tooltipState_ = State::Open;
}

void Tooltip::SetOpenType(TooltipOpenType openType) {
  openType_ = openType;
  SetRaycastTarget(openType != TooltipOpenType::ExternalCallOnly);
}

void Tooltip::SetTooltipTemplate(Ref<SceneObject> tooltipTemplate) {
  tooltipTemplate_ = std::move(tooltipTemplate);
  if (tooltipState_ != State::Open) return;
  // The copy on show comes from the former template, so it is closed and opened anew. Subscribers
  // of `TooltipClosed` are told in between.
  CloseTooltip();
  OpenTooltip();
}

// Placement.

void Tooltip::FindPosition() {
  // The content has just changed, and the size of the body is read below, so the layout has to be
  // up to date first.
  RebuildLayout(*tooltipRT_);
  const RectTransform& canvas = CanvasRect();
  // OnFrame compares this with the current size, and places the tooltip again when the canvas has
  // changed.
  placedOn_ = canvas.Size();
  const Rect owner = GetRectOnCanvas(GetRectTransform(*this), canvas);
  const Rect allowed = GetAllowedArea();
  const TooltipSide side = SideOverride != TooltipSide::None
                               ? SideOverride
                               : ChooseTooltipSide(alignment_, owner, canvas.GetRect(), allowed);
  const float gap = tooltipPointerRT_ ? tooltipPointerRT_->Size().x : GAP_WITHOUT_POINTER;
  const Rect body = tooltipRT_->GetRect();
  const TooltipPlacement placement = PlaceTooltip(side, owner, body.Size(), gap, allowed);

  // The position is that of the pivot, not of the centre. With the pivot on the left edge of a
  // body 200 wide, the centre of its rectangle is at x = 100, so it is placed 100 to the left of
  // the wanted centre.
  tooltipRT_->SetLocalPosition(Vector3(placement.BodyCenter - body.Center(), 0));
  if (!tooltipPointerRT_) return;
  tooltipPointerRT_->SetLocalPosition(Vector3(placement.PointerPosition, 0));
  tooltipPointerRT_->SetLocalEulerAngles({0, 0, placement.PointerAngle});
}

Rect Tooltip::GetAllowedArea() const {
  const Rect screen = CanvasRect().GetRect();
  // Margins are shares, and the horizontal ones are measured by the height: on a canvas 1000 high,
  // a left margin of 0.1 is 150 wide, however wide the canvas is.
  Vector2 unit(screen.height * MARGIN_REFERENCE_ASPECT, screen.height);
  // Converts from pixels: if a canvas 1000 high covers 2000 pixels, the vertical unit is 0.5, and
  // a margin of 40 pixels takes 20 canvas units.
  if (margingType_ == TooltipMarginType::Pixels) unit /= FindCanvas(*this)->PixelRect().Size();
  return Rect::FromMinMax(screen.Min() + Vector2(worldMarginLeft_, worldMarginBottom_) * unit,
                          screen.Max() - Vector2(worldMarginRight_, worldMarginTop_) * unit);
}

// The input block.

void Tooltip::SetBlockInput(bool blockInput) {
  // While closed, only the flag changes, and the next opening uses it. Otherwise the block is
  // removed or made right away.
  if (std::exchange(blockInput_, blockInput) == blockInput || IsClosed()) return;
  if (inputBlockArea_) inputBlockArea_->Owner().DestroyImmediate();
  if (blockInput) CreateInputBlock();
}

void Tooltip::CreateInputBlock() {
  const Ref<SceneObject> block = SceneObject::Create<RectTransform>("TooltipInputBlock", &CanvasRect().Owner());
  if (tooltipRT_) block->SetSiblingIndex(tooltipRT_->Owner().SiblingIndex());  // behind the body
  inputBlockArea_ = &GetRectTransform(*block);
  inputBlockArea_->FillParent();
  // Four strips leave a gap over the owner, so the block doesn't cover it. They must be created in
  // the order of `areas` in PlaceInputBlock, with the dark graphic as the fifth child.
  for (const char* side : {"Left", "Right", "Top", "Bottom"}) {
    SceneObject::Create<RectTransform>(side, block.Get())->AddComponent<RaycastArea>();
  }
  if (DarkenInputBlockArea) Darken(*SceneObject::Create<RectTransform>("DarkenGraphics", block.Get()));
  // Forgets the rectangle of an earlier block. If the owner hadn't moved since, PlaceInputBlock
  // would return early and leave the new children unplaced.
  blockedAround_ = {};
  PlaceInputBlock();
}

void Tooltip::PlaceInputBlock() {
  const Rect owner = GetRectOnCanvas(GetRectTransform(*this), *inputBlockArea_);
  if (std::exchange(blockedAround_, owner) == owner) return;
  const Vector2 min = owner.Min(), max = owner.Max(), reach = CanvasRect().Size();
  // The left and right strips take the full height, and the other two only the width of the owner,
  // so they meet without overlapping.
  const std::array<Rect, 5> areas = {
      Rect::FromMinMax(-reach, {min.x, reach.y}),          // left
      Rect::FromMinMax({max.x, -reach.y}, reach),          // right
      Rect::FromMinMax({min.x, max.y}, {max.x, reach.y}),  // top
      Rect::FromMinMax({min.x, -reach.y}, {max.x, min.y}), owner,
  };
  size_t i = 0;
  // Each child takes the area with its own index. Without darkening there are four children and
  // the last area goes unused. A sixth child would read past the end of the array.
  for (const Ref<SceneObject>& child : GetChildren(&inputBlockArea_->Owner())) {
    GetRectTransform(*child).SetSizeDelta(areas[i].Size());
    GetRectTransform(*child).SetLocalPosition(Vector3(areas[i++].Center(), 0));
  }
}

void Tooltip::Darken(SceneObject& object) {
  const auto frame = object.AddComponent<BorderGraphic>();
  // The graphic gets the owner's rectangle, so as a raycast target it would close the gap that the
  // strips leave.
  frame->SetRaycastTarget(false);
  const float reach = CanvasRect().Size().x;
  const Color clear{0, 0, 0, 0};
  const BorderGraphicSettings start = {clear, clear, reach, darkenInnerOffsetStart_};
  // The clear colours are applied at once, because the animation has a delay and the graphic would
  // show its former settings until then.
  frame->SetSettings(start);
  frame->AnimateSettings(start, {darkenColorOuter_, darkenColorInner_, reach, darkenInnerOffsetEnd_}, darkenDuration_,
                         DarkenDelay);
}

// Closing.

void Tooltip::OnFrame() {
  if (tooltipState_ != State::Open) return;
  // Something else may have destroyed the body. Closing properly still removes the input block,
  // updates the list and tells the subscribers.
  if (!tooltipRT_) return CloseTooltip();
  if (constantPositionUpdate_ || placedOn_ != CanvasRect().Size()) FindPosition();
  if (inputBlockArea_) PlaceInputBlock();
  const Input& input = Input::Current();
  if (input.WasPrimaryPressed()) mouseDownLocation_ = input.PrimaryPosition();
  // The release that opened the tooltip can still be seen in the same frame, and would close it
  // immediately.
  if (input.WasPrimaryReleased() && Time().FrameCount() != frameWhenOpened_ && DoesReleaseClose()) CloseTooltip();
}

bool Tooltip::DoesReleaseClose() const {
  // Both the press and the release must lie in the rectangle. A drag that starts in the body and
  // ends elsewhere counts as outside, so with `ExcludeTooltip` it closes the tooltip.
  const auto isInside = [&](const RectTransform& rect) {
    return ContainsScreenPoint(rect, mouseDownLocation_) &&
           ContainsScreenPoint(rect, Input::Current().PrimaryPosition());
  };
  const bool isInBody = isInside(*tooltipRT_);
  const bool isInOwner = isInside(GetRectTransform(*this));
  switch (closeType_) {
    case TooltipCloseType::Everywhere:
      return true;
    case TooltipCloseType::ExcludeTooltip:
      return !isInBody;
    case TooltipCloseType::ExcludeOwner:
      return !isInOwner;
    case TooltipCloseType::ExcludeTooltipAndOwner:
      return !isInBody && !isInOwner;
    case TooltipCloseType::InsideTooltip:
      return isInBody;
    case TooltipCloseType::ExternalCallOnly:
      break;
  }
  return false;
}

void Tooltip::CloseTooltip() {
  if (tooltipState_ != State::Open) return;
  std::erase(GetOpenedTooltips(), Ref<Tooltip>(this));
  // The tooltip leaves the list and is cleared before the event, so a subscriber finds it closed
  // and can open it again.
  Clear();
  TooltipClosed.Raise();
}

void Tooltip::CloseOpenTooltips(bool ignoreDarkened) {
  // Works on a copy, because CloseTooltip erases from the shared list and would invalidate the
  // iterators. The newest is closed first.
  const std::vector<Ref<Tooltip>> opened = GetOpenedTooltips();
  for (auto tooltip = opened.rbegin(); tooltip != opened.rend(); ++tooltip) {
    if (*tooltip && !(ignoreDarkened && (*tooltip)->blockInput_)) (*tooltip)->CloseTooltip();
  }
}

/// A disabled tooltip sees no more taps, so its input block would cover the screen for good.
void Tooltip::OnDisabled() {
  Graphic::OnDisabled();
  CloseInAnyState();
}

// A tooltip that was still preparing never counted as open, so it is cleared without raising
// `TooltipClosed`.
void Tooltip::CloseInAnyState() { tooltipState_ == State::Open ? CloseTooltip() : Clear(); }

void Tooltip::Clear() {
  if (IsClosed()) return;
  // The state changes before anything is destroyed, so a call that comes back here meanwhile
  // returns at once.
  tooltipState_ = State::Closed;
  if (openType_ == TooltipOpenType::OnClick) SetRaycastTarget(true);
  for (const Ref<RectTransform>& made : {inputBlockArea_, tooltipPointerRT_, tooltipRT_}) {
    if (made) made->Owner().DestroyImmediate();
  }
}

}  // namespace game

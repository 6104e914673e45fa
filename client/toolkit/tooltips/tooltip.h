// Shows a text or a picture beside its own rectangle, the owner. kit/tooltip.yaml has the usual look.
//
//     Tooltip:
//       tooltipTemplate: body.yaml          # has a TooltipContent
//       tooltipPointerTemplate: arrow.yaml  # drawn for a body on the right; its width is the gap, otherwise 20
//       contentData: {header: unit_armor, text: unit_armor_help}
//
// The other fields, with their defaults:
//
//       openType: OnClick
//       closeType: Everywhere
//       closeOtherTooltips: true            # except those that block input
//       alignment: Horizontal
//       sideOverride: None
//       widthOverride: -1
//       constantPositionUpdate: false       # follows an owner that moves
//       margingType: Percentage             # or Pixels
//       worldMarginTop: 0.1                 # Bottom, Left and Right are 0.05
//       blockInput: false                   # while it is open, only the owner and the body take pointers
//       darkenInputBlockArea: false         # the fields below say how
#pragma once

#include <cstdint>
#include <memory>

#include "client/toolkit/tooltips/tooltip_data.h"
#include "client/toolkit/tooltips/tooltip_placement.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/signal.h"
#include "engine/input/event_handlers.h"

namespace game {

enum class TooltipOpenType { OnClick, ExternalCallOnly };
constexpr const char* EnumNames(TooltipOpenType) { return "OnClick ExternalCallOnly"; }

/// Which taps close a tooltip.
enum class TooltipCloseType {
  Everywhere,
  ExcludeTooltip,
  ExcludeOwner,
  ExcludeTooltipAndOwner,
  ExternalCallOnly,
  InsideTooltip,
};
constexpr const char* EnumNames(TooltipCloseType) {
  return "Everywhere ExcludeTooltip ExcludeOwner ExcludeTooltipAndOwner ExternalCallOnly InsideTooltip";
}

enum class TooltipMarginType { Percentage, Pixels };
constexpr const char* EnumNames(TooltipMarginType) { return "Percentage Pixels"; }

/// It draws nothing itself. What it shows is made at the end of its root canvas, and is gone once it closes or is
/// disabled.
class Tooltip final : public Graphic, public IPointerDownHandler, public IPointerUpHandler {
 public:
  /// A longer press doesn't open it.
  static constexpr double MAX_CLICK_TIME = 0.5;

  void Describe(Fields& fields) override;

  /// Does nothing unless it is closed, active and enabled, has content, and isn't `InputBlocked`.
  void OpenTooltip();
  /// Does nothing unless it is open.
  void CloseTooltip();
  /// With `ignoreDarkened`, those that block input stay open.
  static void CloseOpenTooltips(bool ignoreDarkened);
  bool IsClosed() const { return tooltipState_ == State::Closed; }

  const Ref<SceneObject>& TooltipTemplate() const { return tooltipTemplate_; }
  /// An open tooltip closes, and opens again with the new body.
  void SetTooltipTemplate(Ref<SceneObject> tooltipTemplate);
  /// It is read when the tooltip opens.
  const std::shared_ptr<TooltipData>& ContentData() const { return contentData_; }
  void SetContentData(std::shared_ptr<TooltipData> data) { contentData_ = std::move(data); }
  void SetOpenType(TooltipOpenType openType);
  bool BlockInput() const { return blockInput_; }
  void SetBlockInput(bool blockInput);

  void OnPointerDown(PointerEventData& event) override;
  void OnPointerUp(PointerEventData& event) override;

  TooltipSide SideOverride = TooltipSide::None;
  /// Forbids opening it.
  bool InputBlocked = false;
  bool DarkenInputBlockArea = false;
  float DarkenDelay = 0.25f;
  Signal<> TooltipClosed;

 private:
  enum class State { Closed, PreparingContent, Open };

  void PopulateMesh(CanvasMesh&) override {}
  void OnCreated() override { SetOpenType(openType_); }
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override { CloseInAnyState(); }

  RectTransform& CanvasRect() const;
  Ref<RectTransform> SpawnOutOfSight(const SceneObject& original) const;
  void OnContentReady();
  void FindPosition();
  Rect GetAllowedArea() const;
  void CreateInputBlock();
  /// Around the owner, as long as that moves.
  void PlaceInputBlock();
  void Darken(SceneObject& object);
  bool DoesReleaseClose() const;
  void CloseInAnyState();
  void Clear();

  bool closeOtherTooltips_ = true;
  Ref<SceneObject> tooltipTemplate_;
  Ref<SceneObject> tooltipPointerTemplate_;
  std::shared_ptr<TooltipData> contentData_ = std::make_shared<TooltipData>();
  bool constantPositionUpdate_ = false;
  TooltipAlignment alignment_ = TooltipAlignment::Horizontal;
  TooltipOpenType openType_ = TooltipOpenType::OnClick;
  TooltipCloseType closeType_ = TooltipCloseType::Everywhere;
  float widthOverride_ = -1;
  bool blockInput_ = false;
  Color darkenColorInner_{0, 0, 0, 0.4f};
  Color darkenColorOuter_{0, 0, 0, 0.6f};
  float darkenInnerOffsetStart_ = -200;
  float darkenInnerOffsetEnd_ = -18;
  float darkenDuration_ = 0.75f;
  TooltipMarginType margingType_ = TooltipMarginType::Percentage;
  float worldMarginTop_ = 0.1f;
  float worldMarginBottom_ = 0.05f;
  float worldMarginLeft_ = 0.05f;
  float worldMarginRight_ = 0.05f;

  State tooltipState_ = State::Closed;
  int64_t frameWhenOpened_ = 0;
  Ref<RectTransform> tooltipRT_;
  Ref<RectTransform> tooltipPointerRT_;
  Ref<RectTransform> inputBlockArea_;
  Vector2 placedOn_{0};  // the size of the canvas
  Rect blockedAround_;
  Vector2 mouseDownLocation_{0};
  double pressedTime_ = -MAX_CLICK_TIME;
};

}  // namespace game

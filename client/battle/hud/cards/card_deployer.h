// Turns the drag of a card into the deployment of its unit or power.
//
//     CanvasGroup: {}                  # hides the card while its preview is on the field
//     CardDeployer: {direction: Up}    # the side through which the card leaves its place
#pragma once

#include <functional>
#include <optional>

#include "client/toolkit/object_display.h"
#include "engine/input/event_handlers.h"
#include "engine/scene/scene_component.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

class DragGroup;
class Entity;
class HudCommandSender;
class RectTransform;

/// Only a finger that lifts on the screen deploys. Any other end of a drag, such as a popup, the end of the match or a
/// resized window, returns the card.
class CardDeployer final : public SceneComponent,
                           public IBeginDragHandler,
                           public IDragHandler,
                           public IEndDragHandler {
 public:
  enum class Direction { Up, Down, Left, Right };
  friend constexpr const char* EnumNames(Direction) { return "Up Down Left Right"; }
  /// Returns whether the deployment may go ahead. It may move the point.
  using ValidateDeploy = std::function<bool(Fixed3* worldPoint)>;

  /// A power is aimed this many centimetres above the finger, which would otherwise hide it.
  static constexpr float AIM_INFRONT_DISTANCE = 0.6f;
  /// The part of the card's height that is below the finger once the card has been over the field.
  static constexpr float RELEASE_CARD_FRAC = 0.7f;

  void Describe(Fields& fields) override;

  /// Without a discard rectangle, the card's own area takes its place.
  void Initialize(Shared<Entity> entity, Ref<HudCommandSender> commandSender, bool endDragOnCancel,
                  ValidateDeploy placementValidator, Ref<RectTransform> cancelDeployRT);

  const Shared<Entity>& GetEntity() const { return entity_; }
  /// Whether its preview is on the field.
  bool IsDeploying() const { return isDeploying_; }

  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;

  Direction DeployDirection = Direction::Up;
  Signal<CardDeployer&> BeginDrag;
  /// Before it is decided whether the card deploys.
  Signal<CardDeployer&> EndDrag;
  /// After `EndDrag`, if it didn't.
  Signal<CardDeployer&> CancelDrag;

 private:
  void OnFrame() override;
  void OnDisabled() override { FinishDrag(false); }

  bool IsInDeployArea() const;
  bool IsOutsideCancelDeployArea() const;
  bool IsOutsideCardArea() const;
  Vector2 GetCanvasPosition(Vector2 screenPoint) const;
  Vector2 OffsetScreenpoint(Vector2 screenPoint) const;
  std::optional<Fixed3> GetWorldPosition(Vector2 screenPoint) const;

  void UpdateCameraRotation(Vector2 finger);
  void PreviewAtAimPoint();
  void TryDeploy(const Fixed3& worldPosition, bool hideCard);
  bool Deploy();
  void CancelDeploy();
  void FinishDrag(bool mayDeploy);
  void MoveCard(Vector2 finger, Vector2 offset);
  void HideCard(bool hide);

  Shared<Entity> entity_;
  Ref<HudCommandSender> commandSender_;
  ValidateDeploy placementValidator_;
  Ref<RectTransform> cancelDeploymentRT_;
  bool shouldEndDragOnCancel_ = false;

  /// A finger whose drag the group has refused. It may still be at it when the group is free.
  std::optional<int> earlyPointer_;

  // The running drag.
  std::optional<int> pointerID_;
  Ref<DragGroup> group_;
  Vector2 startPosition_{0};  // anchored, so that it holds when the screen changes its size
  Vector2 pivotOffset_{0};    // from the finger to the card
  Vector2 centerOffset_{0};
  Vector2 screenPoint_{0};  // where the player aims
  Fixed3 previewPoint_;
  int64_t previewFrame_ = -1;
  bool isDeploying_ = false;
};

}  // namespace game

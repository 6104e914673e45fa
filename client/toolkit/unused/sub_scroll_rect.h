#pragma once

#include <optional>

#include "engine/widgets/scroll_view.h"

//     ScrollView: {content: Items}
//     SubScrollRect: {}        # after the other handlers of drags; `parentScrollRect` names another than the nearest

namespace game {

/// Hands the drags along the axes of an outer scroll view over to that one. A plain `ScrollView` does so by itself for
/// the axis on which it doesn't scroll; with this, the outer one wins wherever it scrolls.
class SubScrollRect final : public SceneComponent,
                            public IInitializePotentialDragHandler,
                            public IBeginDragHandler,
                            public IDragHandler,
                            public IEndDragHandler {
 public:
  void Describe(Fields& fields) override;

  void OnInitializePotentialDrag(PointerEventData& event) override;
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;

 private:
  void OnDisabled() override;

  /// The object of the outer scroll view. Null if there is none.
  SceneObject* FindOuter();

  Ref<ScrollView> parentScrollRect_;
  std::optional<int> forwardedPointer_;
};

}  // namespace game

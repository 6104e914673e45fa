//     Button: {onClick: [Popup.Close]}
//
// selectable.h has the other fields.
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/widgets/selectable.h"

namespace game {

class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  void Describe(Fields& fields) override;

  void OnPointerClick(PointerEventData& event) override;
  void OnSubmit(BaseEventData& event) override;

  WiredEvent<> Clicked;
};

}  // namespace game

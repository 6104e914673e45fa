#include "engine/widgets/button.h"

namespace game {

void Button::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("onClick", Clicked);
}

void Button::OnPointerClick(PointerEventData& event) {
  if (Accepts(event)) Clicked.Raise();
}

void Button::OnSubmit(BaseEventData&) {
  if (IsUsable()) Clicked.Raise();
}

}  // namespace game

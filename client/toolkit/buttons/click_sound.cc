#include "client/toolkit/buttons/click_sound.h"

#include "engine/widgets/selectable.h"

namespace game {

void ClickSound::OnPointerClick(PointerEventData& event) {
  if (event.IsPrimary()) PlayFor(GetComponent<Selectable>().Get());
}

void ClickSound::OnSubmit(BaseEventData&) {
  Selectable* widget = GetComponent<Selectable>().Get();
  if (dynamic_cast<ISubmitHandler*>(widget)) PlayFor(widget);  // Enter does nothing to a slider
}

void ClickSound::PlayFor(const Selectable* widget) {
  if (widget && widget->IsEnabled() && widget->IsInteractable()) Play();
}

}  // namespace game

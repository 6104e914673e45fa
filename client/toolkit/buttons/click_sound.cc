#include "client/toolkit/buttons/click_sound.h"

#include "engine/widgets/selectable.h"

namespace game {

void ClickSound::OnPointerClick(PointerEventData& event) {
  const Ref<Selectable> widget = GetComponent<Selectable>();
  if (event.IsPrimary() && widget && widget->IsEnabled() && widget->IsInteractable()) Play();
}

}  // namespace game

#include "client/toolkit/popups/popup_background.h"

#include "client/flow/ui_screen.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void PopupBackground::Describe(Fields& fields) { fields.Add("fadeDuration", fadeDuration_); }

void PopupBackground::OnStart() {
  fader_ = GetComponent<CanvasGroup>();
  screen_ = GetComponentInParents<UIScreen>();
  if (!screen_) return;
  screen_->BecameActive.Subscribe(this, [this] { Fade(0); });
  screen_->BecameInactive.Subscribe(this, [this] { Fade(0); });
  fader_->SetAlpha(screen_->IsActive() ? 1 : 0);
}

void PopupBackground::Fade(float seconds) {
  if (!screen_ || !fader_) return;
  const float step = fadeDuration_ > 0 ? seconds / fadeDuration_ : 1;
  fader_->SetAlpha(MoveTowards(fader_->Alpha(), screen_->IsActive() ? 1 : 0, step));
}

}  // namespace game

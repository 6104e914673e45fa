//     QuitGamePopup: {}     # the button that confirms calls QuitGame
#pragma once

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {

class QuitGamePopup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("QuitGame", &QuitGamePopup::QuitGame); }

  void QuitGame() {
    Log::Info("[QuitGamePopup] Quitting game.");
    App::Current().Quit();
  }
};

}  // namespace game

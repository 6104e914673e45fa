#pragma once

#include "client/toolkit/buttons/button_validator.h"

namespace game {

/// Why ranked play is closed to the player.
std::optional<Refusal> WhyNoVersus();

/// The main menu's way to ranked matches. It shows the number of the player's arena as {NUM}.
///
///     PvpButton: {eventName: Versus, pvpProgressText: Arena}
class PvpButton final : public GatedButton<WhyNoVersus> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void ShowArena();

  Ref<DynamicLocalize> pvpProgressText_;
};

}  // namespace game

#include "client/developer/cheats/battle_end.h"

#include <fmt/format.h>

#include "base/log.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "engine/scene/scene_graph.h"

namespace game {
namespace {

/// The one of the battle on screen, once it knows its match.
Ref<HudCommandSender> FindHud() {
  for (const Ref<HudCommandSender>& hud : CurrentScene().FindComponents<HudCommandSender>()) {
    if (hud->Game()) return hud;
  }
  return nullptr;
}

}  // namespace

void DebugScreenCheatBattleEnd::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  SceneObject& list = CreateVerticalLayoutGroup()->Owner();
  autoWinButton_ = CreateButton(
      AutoWinText(), [this] { ToggleAutoWin(); }, &list);
  CreateButton(
      "WIN", [this] { Win(); }, &list);
  const auto lose = [this] {
    Log::Info("Lose");
    Send(core::ForfeitCommand());
  };
  CreateButton("LOSE", lose, &list);
  const auto draw = [this] {
    Log::Info("Draw");
    Send(core::DebugDrawCommand());
  };
  CreateButton("DRAW", draw, &list);
}

std::string DebugScreenCheatBattleEnd::AutoWinText() const {
  return fmt::format("TOGGLE AUTO WIN ({})", autoWinOn_ ? "TURN OFF" : "TURN ON");
}

void DebugScreenCheatBattleEnd::ToggleAutoWin() {
  autoWinOn_ = !autoWinOn_;
  SetText(autoWinButton_, AutoWinText());
}

void DebugScreenCheatBattleEnd::Update() {
  if (!autoWinOn_) return;
  const Ref<GameFacade> game = dataChannel_->Get(GAME);
  if (!game || game == wonGame_ || !FindHud()) return;
  wonGame_ = game;
  Win();
}

void DebugScreenCheatBattleEnd::Win() {
  Log::Info("WIN");
  Send(core::DebugWinCommand());
}

void DebugScreenCheatBattleEnd::Send(const GameCommand& command) {
  const Ref<GameFacade> game = dataChannel_->Get(GAME);
  if (!game) return;
  if (const Ref<HudCommandSender> hud = FindHud()) hud->StartGame();
  game->HumanPlayer().RecordCommand(command);
}

}  // namespace game

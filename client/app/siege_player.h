#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/autoplay/scripted_player.h"
#include "engine/math/vectors.h"

namespace game {

class HudCommandSender;
class StackDecorator;

/// Plays a battle with touches alone: it deploys every card as soon as it may, aims its siege engines at the enemy's
/// gate, and uses its powers there. It reads the HUD and the view to decide, but acts only through the
/// `ScriptedPlayer`.
///
///     SiegePlayer siege(app, player);
///     siege.WaitForCards();
///     siege.PlayToTheEnd();
class SiegePlayer {
 public:
  SiegePlayer(App& app, ScriptedPlayer& player) : app_(app), player_(player) {}

  /// Waits until the cards can be played. On the way it taps through the story, attacks from the campaign's map, and
  /// closes the siege's tip. In seconds.
  void WaitForCards(double limit = 60);
  /// Makes one move, or waits a moment if there is none. Returns false once the match is decided or gone.
  bool PlayOneMove();
  /// Throws if that takes much longer than a match can.
  void PlayToTheEnd();

  /// Empty while there is no HUD.
  Ref<HudCommandSender> Hud() const;
  /// The point of the screen for a place in the player's zone. `across` goes from -1 to 1.
  Vector2 ZonePoint(float across = 0) const;

 private:
  bool IsOver() const;
  /// In a guided battle, the player can't always use all cards.
  std::vector<Ref<StackDecorator>> UsableStacks() const;
  bool AimEngines();
  bool DeployUnit();
  bool UsePower();
  std::optional<Vector3> FindEnemyGate() const;
  Vector2 ToScreen(Vector3 world) const;
  /// The nearest point that is clear of the HUD's controls.
  Vector2 KeepOnField(Vector2 point) const;

  App& app_;
  ScriptedPlayer& player_;
  int deployCount_ = 0;
  double nextAimTime_ = 0;
};

}  // namespace game

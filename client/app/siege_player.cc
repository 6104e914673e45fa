/*
 * Plays a siege by turning what the HUD and the view show into taps and drags. Hud() is looked up
 * anew for each question, and IsOver() tells whether there is still a match to ask about.
 * WaitForCards() brings the client into the battle. After that, each PlayOneMove() makes at most
 * one move: it aims an engine, deploys a unit or uses a power. World positions pass through
 * ToScreen(), and KeepOnField() then moves the end of a drag clear of the controls.
 */
#include "client/app/siege_player.h"

#include <algorithm>
#include <cmath>

#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/hud/cards/power_decorator.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/input/aim_input_module.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/health_interpolator.h"
#include "engine/app/app.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/screen_utils.h"
#include "engine/scene/scene_graph.h"

namespace game {

namespace {

/// In seconds.
constexpr double GESTURE_TIME = 0.3;
constexpr double THINKING_TIME = 0.5;
constexpr double LONGEST_MATCH = 700;

}  // namespace

// Looks only at the root objects themselves, not at their children, and takes the first HUD it
// finds. The result isn't kept, because the scene changes on the way into and out of a battle.
Ref<HudCommandSender> SiegePlayer::Hud() const {
  const App::Scope scope(app_);
  for (const SceneObject* root : CurrentScene().Roots()) {
    if (const auto hud = root->GetComponent<HudCommandSender>()) return hud;
  }
  return nullptr;
}

void SiegePlayer::WaitForCards(double limit) {
  // The order matters: each part is tested for null before the next one is reached through it.
  const auto isShown = [this] { return Hud() && Hud()->Game() && Hud()->Rig() && Hud()->Game()->View().Initialized(); };
  // A screen that was left stays in view until the next one is prepared.
  const auto findNext = [this]() -> const char* {
    // A limit of 0 turns the wait into a question: the exception means that this button can't be
    // used right now. The story's button is asked first, so it wins if both can be used.
    for (const char* button : {"TellOn", "Siege/Attack"}) {
      try {
        player_.WaitUntilUsable(button, 0);
        return button;
      } catch (const ScriptedPlayerError&) {
        continue;
      }
    }
    return nullptr;
  };
  // The state is read again after the half second, since the screen may have changed in the
  // meantime. If no button is usable by then, nothing is tapped and the loop goes round again. The
  // limit holds for each wait on its own, not for their sum.
  while (!isShown()) {
    const auto isOnTheWay = [this] { return player_.Sees("TellOn") || player_.Sees("Siege/Attack"); };
    player_.WaitUntil(
        "the battle is shown", [&] { return isShown() || isOnTheWay(); }, limit);
    player_.Wait(0.5);
    const char* next = isShown() ? nullptr : findNext();
    if (next) player_.Tap(next);
  }
  player_.Wait(1);
  // A tip may come first, and on a slow machine at any time.
  const auto isReady = [this] {
    // IsOver() has to come first. It is true without a HUD or a game, which keeps the calls after
    // it from going through null, and it also ends the wait if the match is decided early.
    return IsOver() || (Hud()->AcceptsInput() && !UsableStacks().empty()) || player_.Sees("Understood");
  };
  // Closing a tip starts the wait over, as the cards may not be ready yet or another tip may
  // follow. The only normal way out is to be ready with no tip in view.
  for (;;) {
    player_.WaitUntil("the cards can be played", isReady, limit);
    if (!player_.Sees("Understood")) return;
    player_.WaitUntilUsable("Understood", limit);
    player_.Tap("Understood");
    player_.WaitUntilGone("Understood", limit);
  }
}

// A missing HUD or game counts as over, so code that has seen false here may go through both.
bool SiegePlayer::IsOver() const { return !Hud() || !Hud()->Game() || Hud()->Game()->Controller().GameFinished(); }

bool SiegePlayer::PlayOneMove() {
  const App::Scope scope(app_);
  if (IsOver()) return false;
  // The first of the three that makes a gesture ends the move, and the others aren't tried. Aiming
  // can stand first because nextAimTime_ holds it back between attempts, which leaves the
  // deployments their turns. The result is asked again afterwards, since the match may end during
  // the gesture.
  if (!Hud()->AcceptsInput() || !(AimEngines() || DeployUnit() || UsePower())) player_.Wait(THINKING_TIME);
  return !IsOver();
}

void SiegePlayer::PlayToTheEnd() {
  const App::Scope scope(app_);
  // The time is checked between moves, so the last one may run a little past the end.
  const double end = Time().RealTime() + LONGEST_MATCH;
  while (PlayOneMove()) {
    if (Time().RealTime() > end) throw ScriptedPlayerError("The battle doesn't end");
  }
}

// Needs a HUD, with the HudArmyDisplayer on the same object.
std::vector<Ref<StackDecorator>> SiegePlayer::UsableStacks() const {
  std::vector<Ref<StackDecorator>> stacks = Hud()->GetComponent<HudArmyDisplayer>()->StackDecorators();
  std::erase_if(stacks, [](const auto& stack) { return !stack->IsUsageAllowed(); });
  return stacks;
}

bool SiegePlayer::DeployUnit() {
  const std::vector<Ref<StackDecorator>> stacks = UsableStacks();
  if (stacks.empty() || Hud()->IsRecharging() || !Hud()->CanDeployUnit()) return false;
  // From both ends of the hand in turn, so that the siege engines don't come last.
  const Ref<StackDecorator> stack = deployCount_ % 2 == 0 ? stacks.front() : stacks.back();
  // Goes left, middle and right of the zone's centre in terms of `across`: counts 0, 1 and 2 give
  // -0.5, 0 and 0.5. The increment must stay behind the choice of the card, which uses the same
  // count. Counts 0 to 3 thus play front, back, front, back.
  const float across = 0.5f * static_cast<float>(deployCount_++ % 3 - 1);
  player_.Drag(Vector2(stack->GetTransform().Position()), ZonePoint(across), GESTURE_TIME);
  return true;
}

bool SiegePlayer::UsePower() {
  const std::optional<Vector3> gate = FindEnemyGate();
  if (!gate || !Hud()->GameStarted()) return false;
  for (const Ref<PowerDecorator>& card : Hud()->GetComponentsInChildren<PowerDecorator>()) {
    if (!card->IsAvailable()) continue;
    // A power takes effect ahead of the finger by this distance, so the drag ends short of the
    // gate by as much, along the screen's y axis alone.
    const Vector2 lead(0, ScreenUtils::CentimeterToPixels(CardDeployer::AIM_INFRONT_DISTANCE));
    player_.Drag(Vector2(card->GetTransform().Position()), KeepOnField(ToScreen(*gate) - lead), GESTURE_TIME);
    return true;
  }
  return false;
}

bool SiegePlayer::AimEngines() {
  const std::optional<Vector3> gate = FindEnemyGate();
  if (!gate || Time().RealTime() < nextAimTime_) return false;
  for (const Ref<HudAimGroupUI>& group : Hud()->GetComponentsInChildren<HudAimGroupUI>()) {
    // Only the first group without an aim is handled in a call.
    if (group->Aimed()) continue;
    nextAimTime_ = Time().RealTime() + 3;  // a group that is hidden behind the cards mustn't take all its time
    const Vector2 engine = ToScreen(group->GroupPosition());
    const Vector2 target = ToScreen(*gate);
    // Here the lead runs along the line from the engine to the gate. With the engine at (400,
    // 200), the gate at (400, 700) and a lead of 50 pixels, the finger stops at (400, 650), unless
    // KeepOnField() moves it.
    const Vector2 direction = glm::normalize(target - engine);
    const Vector2 lead = direction * ScreenUtils::CentimeterToPixels(AimInputModule::AIM_INFRONT_DISTANCE);
    if (!group->Selected()) player_.Tap(KeepOnField(engine));
    player_.Drag(KeepOnField(engine), KeepOnField(target - lead), GESTURE_TIME);
    return true;
  }
  return false;
}

// Empty once no enemy gate stands, and then neither engines nor powers are used. The filter's test
// of the Transform is what allows the position to be read below. Of several gates, the first one
// in the view's list is taken.
std::optional<Vector3> SiegePlayer::FindEnemyGate() const {
  const auto isEnemyGate = [](const HealthInterpolator& health) {
    const HealthVisualizationData& data = health.Data();
    return data.Type == core::HealthComponent::QuantumGate && !data.LocalFaction && data.Health > 0 && data.Transform;
  };
  const auto gates = Hud()->Game()->View().GetInterpolators<HealthInterpolator>(isEnemyGate);
  return gates.empty() ? std::nullopt : std::optional(gates.front()->Data().Transform->Position());
}

Vector2 SiegePlayer::ZonePoint(float across) const {
  const App::Scope scope(app_);
  const DeploymentArea& zone = Hud()->Game()->HumanPlayer().DeployArea();
  // An `across` of 1 reaches only halfway to the zone's edge. With a HalfAngle of 0.8,
  // DeployUnit()'s 0.5 turns the point by 0.2 radians. The radius lies a quarter of the way out: 6
  // for a zone from 4 to 12. Angle 0 points along negative z from the world's origin.
  const float angle = static_cast<float>(zone.OffsetAngle) + across * static_cast<float>(zone.HalfAngle) * 0.5f;
  const float radius = std::lerp(static_cast<float>(zone.MinRadius), static_cast<float>(zone.MaxRadius), 0.25f);
  return KeepOnField(ToScreen(Vector3(std::sin(angle), 0, -std::cos(angle)) * radius));
}

Vector2 SiegePlayer::ToScreen(Vector3 world) const { return Hud()->Rig()->Camera()->WorldToScreenPoint(world, true); }

Vector2 SiegePlayer::KeepOnField(Vector2 point) const {
  // On a screen of 1000 by 500, x is kept between 160 and 800, and y between 100 and 440.
  const Vector2 screen(CurrentScreen().Size());
  return glm::clamp(point, screen * Vector2(0.16f, 0.2f), screen * Vector2(0.8f, 0.88f));
}

}  // namespace game

// What a new player really sees of a hint, and does with it.
#pragma once

#include <string>

#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/canvas_group.h"
#include "tests/client/client_app.h"

namespace game {

/// How much of the thing's box players see, from 0 to 1: the pixels that change when it isn't drawn. What is covered,
/// cut off or beside the screen doesn't count.
inline double GetSeenShare(ClientApp& client, const Ref<SceneObject>& thing) {
  const App::Scope scope(*client);
  const Rect box = GetScreenBox(*thing);
  const Ref<CanvasGroup> group = thing->GetComponentInParents<CanvasGroup>();
  const float alpha = group->Alpha();
  const Picture with = client.TakePicture();
  group->SetAlpha(0);
  const Picture without = client.TakePicture();
  group->SetAlpha(alpha);

  const PixelSize min = glm::max(PixelSize(box.Min()), 0), max = glm::min(PixelSize(box.Max()), with.Size);
  int changed = 0;
  for (int y = min.y; y < max.y; ++y) {
    for (int x = min.x; x < max.x; ++x) changed += with.At(x, y) != without.At(x, y);
  }
  return changed / static_cast<double>(box.width * box.height);
}

/// Watches the hand of a lesson's hint, and then does the same: the finger goes down where the hand did, and lets go
/// where it did.
inline void FollowHand(ScriptedPlayer& player, const std::string& hint) {
  const std::string hand = hint + "/Ghost/Finger";
  const auto locate = [&] { return Vector2(player.Find(hand)->GetTransform().Position()); };
  player.WaitUntilGone(hand);
  player.WaitFor(hand);
  const Vector2 from = locate();
  Vector2 to = from;
  for (; player.Sees(hand); player.Wait(0.05)) to = locate();
  player.Drag(from, to);
}

}  // namespace game

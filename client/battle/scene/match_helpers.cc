#include "client/battle/scene/match_helpers.h"

#include <algorithm>

#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/camera_procedural_anim.h"
#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"
#include "schemas/campaigns.pb.h"

namespace game {

namespace {

/// In seconds. A match can also end by its clock, long after a gate has fallen.
constexpr float FALL_AGE_LIMIT = 1;

}  // namespace

void BaseActiveInZoziz::Describe(Fields& fields) {
  fields.Add("activeInZoziz", activeInZoziz_);
  fields.Add("sieges", sieges_);
}

void BaseActiveInZoziz::OnFrame() {
  const Ref<GameFacade> game = FindData(GAME);
  if (!game) return;
  const bool isListed = std::ranges::count(sieges_, game->ZozizData().uid()) > 0;
  Destroy();
  Apply(isListed == activeInZoziz_);
}

void SceneObjectActiveInZoziz::Apply(bool isActive) {
  if (!isActive) Owner().SetActive(false);
}

void LastGateFall::Describe(Fields& fields) { fields.Add("onFall", onFall_); }

void LastGateFall::OnFrame() {
  const Ref<GameFacade> game = FindData(GAME);
  if (!game || !game->Controller().GameFinished()) return;
  SetEnabled(false);  // the fight goes on behind the result, and may bring down a gate that decides nothing any more
  const GameViewItem* gate = CameraProceduralAnim::FindLastDestroyedGate(*game);
  if (gate && static_cast<float>(game->View().Time()) - *gate->TimeRemoved() <= FALL_AGE_LIMIT) onFall_.Raise();
}

}  // namespace game

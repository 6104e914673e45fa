/*
 * Owns the systems of one match and advances them frame by frame. SimulateFrame schedules the
 * input on the timeline, runs the timeline and then the flocks, and finally checks whether a side
 * has won or is the last one standing. The first result is kept, and later frames don't check
 * again. SimulateToEnd feeds recorded input through the same path, and StateHash condenses the
 * state into one number for comparing runs.
 */
#include "simulation/match/game_model.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "simulation/math/fixed_hash.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

// A player's place in this order becomes their faction id, so it comes from the player ids and not
// from the order in which the caller lists them. Sorting also puts equal ids side by side, where
// comparing neighbours finds them. The error message shows at most 64 characters of the id.
std::vector<core::ZozizPlayer> SortById(std::vector<core::ZozizPlayer> players) {
  std::ranges::stable_sort(players, {}, &core::ZozizPlayer::playerid);
  const auto twin = std::ranges::adjacent_find(players, {}, &core::ZozizPlayer::playerid);
  if (twin != players.end()) {
    throw std::runtime_error(fmt::format("[GameModel] Two players have the id ({:.64}).", twin->playerid()));
  }
  return players;
}

// The pointers don't own the entities, so the list passed in has to outlive their use.
std::vector<Entity*> GetPointers(const std::vector<std::unique_ptr<Entity>>& entities) {
  std::vector<Entity*> pointers;
  for (const auto& entity : entities) pointers.push_back(entity.get());
  return pointers;
}

}  // namespace

// Members are built in the order in which the class declares them, whatever the order of this
// list. That order matters, because several use earlier ones: the timeline asks the config for the
// frame duration, and the faction manager reads the sorted players.
GameModel::GameModel(int32_t randomSeed, const core::Zoziz& siege, const Entity* objectives,
                     std::vector<core::ZozizPlayer> players, const IReadOnlyEntitySet& blueprints,
                     const GameConfig& config)
    : seed_(randomSeed),
      sortedPlayers_(SortById(std::move(players))),
      config_(config),
      settings_(siege.settings()),
      entityLibrary_(blueprints),
      zozizEntities_(GetAllZozizEntities(siege, &entityLibrary_)),
      scene_(&entityLibrary_, &config_, &settings_, GetPointers(zozizEntities_)),
      graveyard_(&scene_),
      random_(seed_, &scene_),
      navigationSystem_(&scene_),
      flockSystem_(&navigationSystem_, &scene_),
      physicsSystem_(&scene_),
      timeline_(&scene_, config_.FrameDuration()),
      factionManager_(&entityLibrary_, &navigationSystem_, settings_.DeploymentArea(), objectives, &scene_, &timeline_,
                      sortedPlayers_),
      inputProcessor_(&scene_, &factionManager_, &timeline_) {
  // From here on the map's entities only serve as blueprints, which the view reads from another thread.
  for (const auto& entity : zozizEntities_) entity->Freeze();
  // Give the map's entities a first update before the clock starts.
  SimulateFrame();
  // The first update went through the timeline like any other frame, so its time is taken back
  // before the match begins.
  timeline_.ResetTime();
}

int32_t GameModel::GetPlayerNumber(const std::string& playerId) const {
  const auto found = std::ranges::find(sortedPlayers_, playerId, &core::ZozizPlayer::playerid);
  if (found == sortedPlayers_.end()) {
    throw std::runtime_error(
        fmt::format("[GameModel] Player with id ({0}) is not taking part in this game.", playerId));
  }
  // With players "c", "a" and "b", the sorted order is a, b, c, so player "b" has number 1, which
  // is also their faction id.
  return static_cast<int32_t>(found - sortedPlayers_.begin());
}

// Covers each entity's position, rotation and health, the timeline and the next random number. A
// difference elsewhere stays unnoticed until it affects one of these.
uint64_t GameModel::StateHash() const {
  FixedHash hash;
  for (const Entity* entity : scene_) {
    hash.Add(GetPosition(entity));
    hash.Add(GetRotation(entity));
    hash.Add(GetHealth(entity));
  }
  timeline_.AddTo(&hash);
  // The value is drawn from a copy, since drawing from the match's own generator would change what
  // follows.
  RNG nextDraw = random_;
  hash.Add(nextDraw.Value());
  return hash.Value();
}

void GameModel::SimulateFrame(const core::GameInputFrame* inputFrame, IThreadInteruptable* interuptHandle) {
  FrameStarted.Raise(this, CurrentFrame(), inputFrame);
  // All pending actions are later than time 0, so the commands are scheduled before any other action runs.
  nextInput_ = inputFrame;
  // The action doesn't capture the input but takes it from nextInput_ when it runs.
  if (inputFrame) timeline_.Record(0, [this] { ProcessInput(); });
  timeline_.Update(interuptHandle);
  flockSystem_.Update(interuptHandle);
  FrameEnded.Raise(this, CurrentFrame(), inputFrame);
  if (!gameResult_) CheckGameEnd();
}

void GameModel::ProcessInput() {
  // If an earlier frame threw, its ProcessInput action may still be pending. Taking the input avoids processing it
  // twice.
  const core::GameInputFrame* input = std::exchange(nextInput_, nullptr);
  if (input) inputProcessor_.ProcessInput(*input);
}

void GameModel::CheckGameEnd() {
  // A win goes before any loss. If several factions have won by the same check, the first in the
  // list gets the match, so the lowest player id comes first and the neutral faction last.
  for (const Faction* faction : factionManager_.AllFactions()) {
    if (faction->Won()) return EndGame(faction->Identifier());
  }
  const auto& players = factionManager_.PlayerFactions();
  const PlayerFaction* standing = nullptr;
  size_t lost = 0;
  for (const auto& player : players) {
    if (player->Lost()) {
      ++lost;
    } else {
      standing = player.get();
    }
  }
  // With 3 players, the second loss ends the match in favour of the third player. A lone player is
  // excluded, because 0 losses would already equal the count minus one and end the match at once.
  if (players.size() >= 2 && lost == players.size() - 1) return EndGame(standing->Identifier());
  // If nobody is left standing, the result names -1, which is also the id of the neutral faction.
  // A lone player who loses ends up here too.
  if (lost == players.size()) EndGame(-1);
}

void GameModel::EndGame(int32_t winningFaction) {
  // The result is stored before the factions and listeners are told, so the model already has it
  // when they react.
  core::MatchResult& result = gameResult_.emplace();
  result.set_frame(CurrentFrame());
  result.set_winningfaction(winningFaction);
  for (const Faction* faction : factionManager_.AllFactions()) {
    // Factions that were given no objectives get no entry in the results.
    if (auto objectives = faction->GetObjectives()) {
      (*result.mutable_objectiveresults())[faction->Identifier()] = std::move(*objectives);
    }
  }
  factionManager_.GameEnded(result);
  GameEnded.Raise(this, result);
}

const core::MatchResult& GameModel::SimulateToEnd(const core::GameInput& gameInput,
                                                  const std::function<bool()>& isCanceled, Fixed maxDuration) {
  while (!gameResult_) {
    if (isCanceled && isCanceled()) throw MatchCanceledError("[GameModel] The match was canceled.");
    // With a frame duration of 0 or less the time would never reach the limit, so that case is
    // stopped here as well.
    if (CurrentTime() >= maxDuration || FrameDuration() <= 0) {
      throw std::runtime_error(
          fmt::format("[GameModel] The match has no result after {} seconds.", CurrentTime().ToString("0.##")));
    }
    // A frame without recorded input gives null, which SimulateFrame treats as a frame without
    // commands.
    SimulateFrame(GetFrame(gameInput, CurrentFrame() + 1));
  }
  return *gameResult_;
}

void GameModel::Dispose() {
  timeline_.Dispose();
  graveyard_.Dispose();
  scene_.Dispose();
  navigationSystem_.Dispose();
  flockSystem_.Dispose();
  physicsSystem_.Dispose();
  factionManager_.Dispose();
  random_.Dispose();
  FrameEnded.Clear();
  GameEnded.Clear();
}

}  // namespace game

#pragma once

#include <string>
#include <string_view>

#include "client/battle/view/game_view.h"
#include "engine/math/vectors.h"

// Questions about one entity as it is shown. One about an unknown id logs an error, and gives the value noted.

namespace game {

/// The id of the blueprint that it was spawned from. Default: empty.
std::string GetInventoryEntityID(const GameView& view, std::string_view uid);
/// Of several that appeared in the same displayed frame, the first. Null if there is none.
GameViewItem* GetLatestInstanceOfBlueprint(const GameView& view, std::string_view blueprintUID, int32_t factionID);

Vector3 GetEntityPosition(const GameView& view, std::string_view uid);  // default: zero
Vector3 GetEntityPosition(const GameViewItem& viewItem);
Quaternion GetEntityRotation(const GameViewItem& viewItem);  // default: none
Vector3 GetEntityScale(const GameViewItem& viewItem);        // default: one
/// The point that attackers aim at.
Vector3 GetAimtargetWorldPosition(const GameViewItem& viewItem);

int32_t GetEntityFaction(const GameView& view, std::string_view uid);  // default: -1
int32_t GetEntityFaction(const GameViewItem& viewItem);
bool IsLocal(const GameViewItem& viewItem);

/// Its graphic. Default: none.
Ref<SceneObject> GetEntitySceneObject(const GameView& view, std::string_view uid);
Ref<SceneObject> GetEntitySceneObject(const GameViewItem& viewItem);

bool IsAlive(const GameViewItem& viewItem);
bool IsDead(const GameViewItem& viewItem);
bool IsAttacking(const GameViewItem& viewItem);
bool IsUnit(const GameViewItem& viewItem);
/// Null if it has none.
GameViewItem* GetCurrentTarget(const GameViewItem& viewItem);

}  // namespace game

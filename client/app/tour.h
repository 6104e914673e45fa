#pragma once

#include <filesystem>

#include "engine/autoplay/scripted_player.h"

namespace game {

/// Lets the scripted player go through a client that has just started. Tells each step on the standard output, and
/// leaves a picture of it in the folder. Throws if the player gets stuck, or if the client logs an error.
void GoOnTour(App& app, ScriptedPlayer::Step step, const std::filesystem::path& pictureFolder);

}  // namespace game

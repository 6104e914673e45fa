/*
 * Walks a client from its launch through the first siege and its rewards, back to the main menu.
 * GoOnTour() builds a Tour and runs Go(), which waits for each screen before it acts there. Tell()
 * is the checkpoint between the steps: it saves a picture, prints a line, and throws if errors
 * were logged since the start. An error therefore surfaces at the next step that is told, not at
 * the moment it is logged.
 */
#include "client/app/tour.h"

#include <fmt/format.h>

#include <cstdio>
#include <stdexcept>
#include <string>
#include <utility>

#include "client/app/siege_player.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/graphics/rendering.h"

namespace game {
namespace {

class Tour final : public Object {
 public:
  Tour(App& app, ScriptedPlayer::Step step, std::filesystem::path pictureFolder)
      : app_(app), scope_(app), player_(app, std::move(step)), pictureFolder_(std::move(pictureFolder)) {
    app.LogReceived.Subscribe(this, [this](LogType type, const std::string& text) {
      // The text is only gathered here and thrown later by Tell(), so no exception passes through
      // the code that logs.
      if (type != LogType::Log && type != LogType::Warning) errors_ += text + '\n';
    });
  }

  void Go() {
    player_.WaitFor("Connecting");
    Tell("launch", "The client starts, and connects to its server.");
    player_.WaitFor("MainMenu", PATIENCE);
    player_.Wait(1);
    Tell("main_menu", fmt::format("It has registered as {}, fetched the content, and shows the main menu.",
                                  Services::Get<PlayerDataService>().Data().UserName));
    PlaySiege();
    CollectRewards();
  }

 private:
  void PlaySiege() {
    Tap("MainMenu/Campaign");
    SiegePlayer siege(app_, player_);
    siege.WaitForCards(PATIENCE);
    Tell("siege", "Campaign leads to the first siege.");
    // Some moves are played first, so that the picture shows a battle under way. The loop ends
    // sooner if the match does. The same SiegePlayer then goes on, and keeps its count of
    // deployments.
    const double pictureTime = Time().RealTime() + 14;
    while (Time().RealTime() < pictureTime && siege.PlayOneMove()) continue;
    Tell("battle", "The player drags cards onto the field, and aims the siege engines.");
    siege.PlayToTheEnd();
  }

  void CollectRewards() {
    player_.WaitFor("Result/Hint", PATIENCE);
    player_.Wait(1.5);
    Tell("result", "The server has played the record again, and confirmed the result.");
    Tap("Result/Continue");
    player_.WaitUntilGone("Result", PATIENCE);
    const OnScreen gate("reveal/Screen/Hint");
    player_.WaitUntil(
        "the next screen is there", [&] { return player_.Sees(gate) || player_.Sees("MainMenu"); }, PATIENCE);
    // The gate is optional. With or without it, the wait that follows ends at the main menu.
    if (player_.Sees(gate)) OpenKey();
    player_.WaitFor("MainMenu", PATIENCE);
    player_.Wait(1);
    Tell("menu_again", "The main menu shows the gold and the campaign's progress.");
  }

  void OpenKey() {
    Tell("gate", "The key that was won opens the gate.");
    const OnScreen popup("Frame/Close");
    for (int taps = 0; !player_.Sees("MainMenu"); ++taps) {
      // The popup is closed by its button, after a wait until that is usable. Otherwise the tap
      // goes straight to the place of the reveal screen.
      player_.Sees(popup) ? Tap(popup) : player_.Tap(player_.Locate("reveal/Screen"));
      player_.Wait(2.5);
      // The count starts at 0, so this picture is taken after the second tap, and not at all if
      // the menu appears before that.
      if (taps == 1) Tell("reward", "Each tap brings a reward.");
    }
  }

  /// In seconds. The machine may be slow or busy.
  static constexpr double PATIENCE = 120;

  void Tap(const OnScreen& button) {
    player_.WaitUntilUsable(button, PATIENCE);
    player_.Tap(button);
  }

  // The picture and the line come before the throw, so a step that fails still leaves both behind.
  // The number keeps the files in order: the first is tour_01_launch.png. The flush makes each
  // line appear at once, even when the output goes to a pipe.
  void Tell(std::string_view name, std::string_view text) {
    const std::filesystem::path picture = pictureFolder_ / fmt::format("tour_{:02}_{}.png", ++stepCount_, name);
    player_.SavePicture(picture);
    fmt::print("{:5.1f} s  {} ({})\n", Time().RealTime(), text, picture.filename().string());
    std::fflush(stdout);
    if (!errors_.empty()) throw std::runtime_error("[Tour] The client has logged errors:\n" + errors_);
  }

  App& app_;
  // Stands before player_, so that the scope is entered before the player is built, and left only
  // after it is destroyed.
  App::Scope scope_;
  ScriptedPlayer player_;
  std::filesystem::path pictureFolder_;
  int stepCount_ = 0;
  std::string errors_;
};

}  // namespace

void GoOnTour(App& app, ScriptedPlayer::Step step, const std::filesystem::path& pictureFolder) {
  // The Tour lives for this statement only. If it throws, the line about the pictures isn't
  // printed.
  Tour(app, std::move(step), pictureFolder).Go();
  fmt::print("The pictures are in {}\n", pictureFolder.string());
}

}  // namespace game

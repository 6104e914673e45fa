/*
 * Refreshes the readouts for frame rate, ping and the state of the running simulation. The first
 * two write to the label on their own object. The third makes one line for each entry of ROWS when
 * it is created, and then fills in the values by index in every frame.
 */
#include "client/developer/readouts/readouts.h"

#include <fmt/format.h>

#include "client/battle/runner/game_facade.h"
#include "client/connection/network_manager_service.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"

namespace game {
namespace {

constexpr double UPDATE_INTERVAL = 0.5;

constexpr Color RED{1, 0, 0, 1};
constexpr Color YELLOW{1, 0.9215686f, 0.0156863f, 1};
constexpr Color GREEN{0, 1, 0, 1};

struct Row {
  const char* Title;
  // A plain function pointer, so the functions in the table can't capture anything and get all
  // they need from `game`.
  std::string (*GetValue)(const GameFacade& game);
};

// The lines are made in this order. A new entry needs no other change, because both the lines and
// their values come from this table.
constexpr Row ROWS[] = {
    {"frame", [](const GameFacade& game) { return std::to_string(game.GameSimulationData().CurrentFrame); }},
    {"buffer", [](const GameFacade& game) { return std::to_string(game.GameSimulationData().BufferSize); }},
    {"modelTime", [](const GameFacade& game) { return fmt::format("{}", game.GameSimulationData().ModelTime); }},
    {"viewTime", [](const GameFacade& game) { return fmt::format("{}", game.GameSimulationData().ViewTime); }},
    {"connectionIssue",
     [](const GameFacade& game) { return std::string(game.GameSimulationData().ConnectionIssue ? "True" : "False"); }},
    {"simDuration",
     [](const GameFacade& game) {
       // The duration is in seconds, so 0.0042 is shown as "4.2 ms".
       return fmt::format("{:.1f} ms", game.Controller().LastSimulationDuration() * 1000);
     }},
    {"simInterupts",
     [](const GameFacade& game) { return std::to_string(game.Controller().LastSimulationInterupts()); }},
};

}  // namespace

// Shows the mean of the single frames' rates for each interval. Frames of 0.01 s and 0.03 s count
// as 100 and 33.33, which gives 66.67. Unscaled time keeps the result independent of the speed of
// the game.
void FpsCounter::OnFrame() {
  const float duration = Time().UnscaledDeltaTime();
  // A frame without a duration would cause a division by zero below.
  if (duration <= 0) return;
  accum_ += 1 / duration;
  ++frames_;
  elapsed_ += duration;
  if (!IsTimeReached(elapsed_, UPDATE_INTERVAL)) return;
  const float rate = accum_ / static_cast<float>(frames_);
  const Ref<Label> label = GetComponent<Label>();
  label->SetText(fmt::format("{:.2f} fps", rate));
  label->SetColor(rate < 10 ? RED : rate < 30 ? YELLOW : GREEN);
  accum_ = 0;
  frames_ = 0;
  elapsed_ = 0;
}

void PingDisplay::OnFrame() {
  const Pinger::Milliseconds ping = ServerConnection().ConnectionPinger().LatestRTTMs();
  const Ref<Label> label = GetComponent<Label>();
  label->SetText(ping == Pinger::LOST ? "-" : fmt::format("{} ms", ping.count()));
  // The limits belong to the better colour: 500 ms is still green, and 2000 ms still yellow.
  label->SetColor(ping.count() > 2000 ? RED : ping.count() > 500 ? YELLOW : GREEN);
}

void SimulationDataDisplay::Describe(Fields& fields) {
  fields.Add("container", container_);
  fields.Add("rowTemplate", rowTemplate_);
}

// The labels are stored in the order of ROWS, which OnFrame relies on to match them by index. The
// template needs children called "Title" and "Value".
void SimulationDataDisplay::OnCreated() {
  for (const Row& row : ROWS) {
    const Ref<SceneObject> line = Instantiate(*rowTemplate_, container_.Get());
    line->FindChild("Title")->GetComponent<Label>()->SetText(row.Title);
    values_.push_back(line->FindChild("Value")->GetComponent<Label>());
  }
}

void SimulationDataDisplay::OnFrame() {
  // Looked up in every frame, because a match can begin or end at any time. Without one the lines
  // are hidden and no value is read.
  const Ref<GameFacade> game = FindData(GAME);
  container_->SetActive(static_cast<bool>(game));
  if (!game) return;
  for (size_t i = 0; i < values_.size(); ++i) values_[i]->SetText(ROWS[i].GetValue(*game));
}

}  // namespace game

// The cost of serialising and parsing the smallest and the largest of the frequent messages.
#include <benchmark/benchmark.h>

#include "protocol/network_message.h"
#include "schemas/input.pb.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

/// A relay frame with one deploy command.
NetworkMessage InputFrame() {
  core::DeployCommand command;
  command.set_sentity("shieldmen");
  command.mutable_stime()->set_rawvalue(int64_t{1} << 31);
  command.mutable_sposition()->mutable_x()->set_rawvalue(int64_t{14} << 32);
  core::MultiplayerInput input;
  input.set_frame(1000);
  AnyUtils::Set(input.mutable_input()->add_scommands(), command);
  dtos::multiplayer::MultiplayerFrame frame;
  frame.set_frame(1002);
  frame.add_input(ProtoUtils::ToBytes(input));
  return {msgtypes::MultiplayerFrame, frame};
}

/// All units of a player who has everything.
NetworkMessage Inventory() {
  dtos::inventory::Units units;
  for (int32_t i = 0; i < 200; ++i) {
    auto* unit = units.add_units();
    unit->set_id("0f8fad5b-d9cb-469f-a165-" + std::to_string(700'000'000'000 + i));
    unit->set_level(i % 15 + 1);
    unit->set_xp(i * 10);
    unit->set_category(dtos::inventory::SQUAD);
  }
  return {msgtypes::Units, units};
}

void Write(benchmark::State& state, NetworkMessage (*create)()) {
  const NetworkMessage message = create();
  for (auto _ : state) benchmark::DoNotOptimize(message.Serialize());
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK_CAPTURE(Write, InputFrame, InputFrame);
BENCHMARK_CAPTURE(Write, Inventory, Inventory);

void Read(benchmark::State& state, NetworkMessage (*create)()) {
  const std::string payload = create().Serialize();
  for (auto _ : state) benchmark::DoNotOptimize(NetworkMessage::Deserialize(payload, {}));
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK_CAPTURE(Read, InputFrame, InputFrame);
BENCHMARK_CAPTURE(Read, Inventory, Inventory);

/// Protobuf parsing alone, without the type header and without discarding unknown fields.
void ParseAlone(benchmark::State& state) {
  const std::string payload = Inventory().Serialize();
  for (auto _ : state) {
    dtos::inventory::Units units;
    benchmark::DoNotOptimize(units.ParseFromArray(payload.data() + 2, static_cast<int>(payload.size()) - 2));
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(ParseAlone);

}  // namespace
}  // namespace game

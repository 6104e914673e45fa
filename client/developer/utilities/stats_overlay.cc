#include "client/developer/utilities/stats_overlay.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/platform/memory_helper.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"

namespace game {
namespace {

constexpr size_t SHOWN_FRAMES = 200;
constexpr float TALLEST = 0.05f;
constexpr double TEXT_INTERVAL = 0.5;

}  // namespace

void StatsOverlay::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("text", text_);
}

void StatsOverlay::OnFrame() {
  durations_.push_back(Time().UnscaledDeltaTime());
  if (durations_.size() > SHOWN_FRAMES) durations_.pop_front();
  SetVerticesDirty();
  if (Time().RealTime() < nextText_) return;
  nextText_ = Time().RealTime() + TEXT_INTERVAL;

  float total = 0;
  float slowest = 0;
  int frames = 0;
  for (auto duration = durations_.rbegin(); duration != durations_.rend() && total < 1; ++duration, ++frames) {
    total += *duration;
    slowest = std::max(slowest, *duration);
  }
  text_->SetText(fmt::format("{:.0f} fps, slowest {:.1f} ms, {} MB",
                             static_cast<float>(frames) / std::max(total, 1e-6f), slowest * 1000,
                             MemoryHelper::GetMemoryMb()));
}

void StatsOverlay::PopulateMesh(CanvasMesh& mesh) {
  const Rect room = GetRectTransform(*this).GetRect();
  mesh.AddRect(room, Color32{0, 0, 0, 160});
  const float width = room.Size().x / SHOWN_FRAMES;
  for (size_t i = 0; i < durations_.size(); ++i) {
    const float height = std::min(durations_[i] / TALLEST, 1.f) * room.Size().y;
    const Color32 color = durations_[i] > 1.f / 29   ? Color32{255, 0, 0, 255}
                          : durations_[i] > 1.f / 58 ? Color32{255, 235, 4, 255}
                                                     : Color32{0, 255, 0, 255};
    mesh.AddRect({room.Min().x + static_cast<float>(i) * width, room.Min().y, width, height}, color);
  }
  for (const float rate : {60.f, 30.f}) {
    mesh.AddRect({room.Min().x, room.Min().y + room.Size().y / (rate * TALLEST), room.Size().x, 1},
                 Color32{255, 255, 255, 128});
  }
}

}  // namespace game

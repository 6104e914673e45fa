/*
 * Keeps the screens in drawing order and tells them when they become active. Each screen enters a
 * global list sorted by priority, and its index there becomes its depth, so a new screen can shift
 * the others.
 */
#include "client/flow/ui_screen.h"

#include <algorithm>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/hit_test.h"
#include "engine/graphics/camera.h"

namespace game {
namespace {

struct ScreensByDepth {
  std::vector<Ref<UIScreen>> Screens;
};

}  // namespace

void UIScreen::Describe(Fields& fields) {
  FlowSceneObject::Describe(fields);
  fields.Add("depthPriority", depthPriority_);
  fields.Add("camera", camera_);
  fields.Add("alwaysRaycast", alwaysRaycast_);
}

void UIScreen::OnInitialized() {
  canvas_ = GetComponentInChildren<Canvas>();
  raycaster_ = GetComponentInChildren<GraphicRaycaster>();
  if (camera_ || canvas_) Register();
}

void UIScreen::Register() {
  std::vector<Ref<UIScreen>>& screens = App::Current().Global<ScreensByDepth>().Screens;
  // The search and the loop below dereference every entry, so empty references have to go first.
  std::erase(screens, Ref<UIScreen>());
  // Stops at the first higher priority, which puts the screen after its equals. With priorities 0,
  // 0 and 10, a new 0 gets depth 2 and the 10 moves to 3.
  const auto above =
      std::ranges::find_if(screens, [&](const auto& each) { return each->depthPriority_ > depthPriority_; });
  screens.insert(above, this);
  for (int depth = 0; const Ref<UIScreen>& screen : screens) screen->SetDepth(depth++);
}

void UIScreen::SetDepth(int depth) {
  if (camera_) camera_->SetDepth(static_cast<float>(depth));
  if (!canvas_) return;
  canvas_->SetSortingOrder(depth);
  if (const Ref<Camera> canvasCamera = canvas_->GetCamera()) canvasCamera->SetDepth(static_cast<float>(depth));
}

void UIScreen::FlowUpdate(bool active) {
  FlowSceneObject::FlowUpdate(active);
  if (raycaster_) raycaster_->SetEnabled(active || alwaysRaycast_);
  // The new state is stored before the signal is raised, so handlers already see it in IsActive. A
  // first update with false raises nothing.
  if (std::exchange(isActive_, active) != active) (active ? BecameActive : BecameInactive).Raise();
}

}  // namespace game

#include "engine/graphics/camera_events.h"

#include "engine/app/app.h"
#include "engine/graphics/rendering.h"

namespace game {
namespace {

struct CameraSignals {
  Signal<> PreRender;
  Signal<> PostRender;
  Signal<> GUI;
};

}  // namespace

Signal<>& CameraEvents::PreRender() { return App::Current().Global<CameraSignals>().PreRender; }

Signal<>& CameraEvents::PostRender() { return App::Current().Global<CameraSignals>().PostRender; }

Signal<>& CameraEvents::GUI() { return App::Current().Global<CameraSignals>().GUI; }

void CameraEvents::OnEnabled() { Rendering::Current().DrawingOverlay.Subscribe<&CameraEvents::OnDrawingOverlay>(this); }

void CameraEvents::OnDisabled() { Rendering::Current().DrawingOverlay.UnsubscribeAll(this); }

void CameraEvents::OnDrawingOverlay() {
  if (IsActiveAndEnabled()) GUI().RaiseGuarded("GUI");  // an earlier handler may have disabled it
}

}  // namespace game

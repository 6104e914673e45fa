#include "engine/canvas/canvas_system.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/graphics/rendering.h"

namespace game {
namespace {

/// Making a mesh may mark others, as when a font's texture starts over. What is still marked after this many rounds
/// waits for the next frame.
constexpr int MAX_MESHING_ROUNDS = 4;
/// How many pixels canvases that are being prepared may upload in one frame. A single texture may have more.
constexpr int64_t PREPARED_PIXELS = 500'000;

}  // namespace

CanvasSystem& CanvasSystem::Current() { return App::Current().Global<CanvasSystem>(); }

CanvasSystem::CanvasSystem()
    : defaultMaterial_(Material::Create(App::Current().GetAssets().Load<Shader>("shaders/canvas.shader"))) {
  CanvasUpdater::Current().PreLayout.Subscribe<&CanvasSystem::FitCanvases>(this);
  CanvasUpdater::Current().Meshing.Subscribe<&CanvasSystem::UpdateBatches>(this);
  Rendering::Current().DrawingCanvases.Subscribe<&CanvasSystem::DrawOverlays>(this);
}

void CanvasSystem::Add(Canvas* canvas) {
  canvases_.push_back(canvas);
  // When a screen is switched on again, the canvases inside it may have stayed on. They still belong on top of it.
  std::ranges::stable_partition(
      canvases_, [canvas](const Canvas* each) { return each == canvas || !each->Owner().IsInside(canvas->Owner()); });
}

template <class Visitor>
void CanvasSystem::ForEachCanvas(const Visitor& visit) {
  visited_ = canvases_;
  for (Canvas* canvas : visited_) {
    if (canvas->IsActiveAndEnabled()) Guard(canvas, "updating", [&] { visit(*canvas); });
  }
}

void CanvasSystem::FitCanvases() {
  ForEachCanvas([](Canvas& canvas) { canvas.FitToScreen(); });
}

void CanvasSystem::UpdateBatches() {
  for (int round = 0; round < MAX_MESHING_ROUNDS; ++round) {
    const int64_t before = counted_.Meshings;
    ForEachCanvas([](Canvas& canvas) {
      if (canvas.IsSortedOnItsOwn() && canvas.IsShown()) {
        canvas.batcher_.Refresh(canvas.Owner(), canvas.ScaleFactor(), canvas.IsPreparing());
      } else {
        canvas.batcher_.Clear();
      }
    });
    if (counted_.Meshings == before) break;
  }

  const auto assemble = [this](Canvas& canvas) { counted_.Assemblies += canvas.batcher_.Assemble(*this); };
  ForEachCanvas(assemble);
  if (!atlas_.HasOverflowed()) return;
  atlas_.StartOver();
  ForEachCanvas(assemble);
  // If even the sprites on the screen don't fit, starting over again wouldn't help.
  atlas_.AcceptOverflow();
}

void CanvasSystem::DrawOverlays() {
  // An insertion sort keeps the order of equals, and allocates nothing.
  overlays_.clear();
  for (Canvas* canvas : canvases_) {
    if (!canvas->batcher_.HasDrawCalls() || canvas->GetMode() != Canvas::Mode::Overlay || canvas->IsPreparing()) {
      continue;
    }
    overlays_.insert(std::ranges::upper_bound(overlays_, canvas->SortingOrder(), {}, &Canvas::SortingOrder), canvas);
  }
  Graphics& graphics = Graphics::Current();
  for (Canvas* canvas : overlays_) {
    canvas->batcher_.ForEachDrawCall(canvas->GetTransform().LocalToWorld(), false,
                                     [&](const DrawCall& call) { graphics.Draw(call); });
  }
  PrepareHidden();
}

/// Draws one triangle of each draw call into nothing. That uploads the textures, and has the driver finish its shaders.
void CanvasSystem::PrepareHidden() {
  Graphics& graphics = Graphics::Current();
  const Matrix4 view = graphics.View(), projection = graphics.Projection();
  int64_t room = PREPARED_PIXELS;
  for (Canvas* canvas : canvases_) {
    if (!canvas->IsPreparing()) continue;
    canvas->isPrepared_ = true;
    if (!graphics.IsDrawing()) continue;
    graphics.SetView(view, Matrix4(0));
    canvas->batcher_.ForEachDrawCall(Matrix4(1), false, [&](DrawCall call) {
      if (room <= 0) {
        canvas->isPrepared_ = false;
        return;
      }
      for (const PropertyId name : {MAIN_TEXTURE, GLYPH_TEXTURE}) {
        if (const Ref<Texture> texture = call.Own->GetTexture(name)) room -= texture->CountMissingPixels();
      }
      call.IndexCount = 3;
      graphics.Draw(call);
    });
  }
  graphics.SetView(view, projection);
}

}  // namespace game

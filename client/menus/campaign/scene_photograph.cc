/*
 * Renders scenes into textures, away from what the player sees. `PhotographScene` does it in one
 * call for a scene that already exists. `PhotographedScene` spreads the work: `MakeNextPart` is
 * called until it returns false, then `DrawNextPart` likewise, and each call swaps the scene's
 * shader globals in and the game's back out. Both ways use `PrepareCamera`, which puts the scene
 * on the portrait layer and limits its camera to that.
 */
#include "client/menus/campaign/scene_photograph.h"

#include <algorithm>
#include <utility>

#include "base/scope_exit.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/models/ground.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/layers.h"

namespace game {

namespace {

constexpr int SMOOTH_SAMPLES = 4;
/// In pixels.
constexpr int BAND_HEIGHT = 120;

// A layer holds for one object only, so the whole tree is walked.
void SetLayerOfAll(SceneObject& object, int layer) {
  object.SetLayer(layer);
  for (SceneObject* child : object.Children()) SetLayerOfAll(*child, layer);
}

Ref<Camera> PrepareCamera(SceneObject& scene) {
  SetLayerOfAll(scene, PORTRAIT_LAYER);
  const Ref<Camera> camera = scene.GetComponentInChildren<Camera>();
  // Disabled, so that it draws only when `Render` is called on it. The scene has to contain a
  // camera, as the result is not checked.
  camera->SetEnabled(false);
  camera->SetLayers(LayerMask::Only(PORTRAIT_LAYER));
  return camera;
}

/// `area` is where it goes, from 0 to 1 along both axes.
void CopyInto(RenderTarget& picture, const Rect& area, RenderTarget& part) {
  const Owned<Mesh> mesh = CreateAsset<Mesh>();
  MeshData& data = mesh->Edit();
  for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    // Maps 0 to 1 onto the range from -1 to 1 that the screen has for the graphics. A band from
    // 0.25 to 0.5 goes to -0.5 to 0.
    data.Positions.emplace_back((area.Min() + corner * area.Size()) * 2.0f - 1.0f, 0);
    data.Uv0.emplace_back(corner, 0, 0);
  }
  data.Indices = {0, 1, 2, 0, 2, 3};
  const Owned<Material> copy = Material::Create("shaders/copy.shader");
  copy->Values().SetTexture(MAIN_TEXTURE, &part);

  Graphics& graphics = Graphics::Current();
  // This may run in the middle of other drawing, so view, projection and target are put back at
  // the end.
  const Matrix4 view = graphics.View(), projection = graphics.Projection();
  const Ref<RenderTarget> target = &graphics.GetTarget();
  graphics.SetTarget(&picture);
  // With identity matrices the corners count as they are, without a camera.
  graphics.SetView(Matrix4(1), Matrix4(1));
  graphics.Draw({.Geometry = mesh.get(), .Look = copy.get()});
  graphics.SetView(view, projection);
  graphics.SetTarget(target.Get());
}

}  // namespace

Owned<RenderTarget> PhotographScene(SceneObject& scene, const RectTransform& frame) {
  const PixelSize wanted(frame.Size() * frame.GetComponentInParents<Canvas>()->ScaleFactor());
  // At least one pixel each way, even if the frame has no size yet.
  const TextureSpec texture{.Size = glm::max(wanted, PixelSize(1))};
  // The samples and their depth take eight times the memory of the picture, which may be shown for minutes.
  Graphics& graphics = Graphics::Current();
  RenderTarget& drawn = graphics.Borrow({.Texture = texture, .HasDepth = true, .Samples = SMOOTH_SAMPLES});
  const Ref<Camera> camera = PrepareCamera(scene);
  camera->SetTarget(&drawn);
  camera->Render();
  // The camera must not keep a target that is about to be given back.
  camera->SetTarget(nullptr);
  Owned<RenderTarget> picture = CreateAsset<RenderTarget>();
  picture->Configure({.Texture = texture});
  // Brings the four samples of each pixel together in a plain texture, which is all that stays in
  // memory.
  graphics.Blit(&drawn, picture.get());
  graphics.GiveBack(drawn);
  return picture;
}

PhotographedScene::~PhotographedScene() {
  // There is no root if no part was ever made.
  if (root_) root_->Destroy();
}

/// In between it is hidden, because other portraits would show it too.
template <class Action>
bool PhotographedScene::DoInItsLook(const Action& action) {
  Properties& globals = Graphics::Current().Globals();
  // The first time, the scene starts from the game's globals. Whatever it sets while it is made
  // ends up in `look_` through the swap at the end.
  if (!root_) look_ = globals;
  std::swap(globals, look_);
  if (root_) SetLayerOfAll(*root_, PORTRAIT_LAYER);
  // Runs after the action has its result. On the first call the root exists only by then, which is
  // why it is checked again.
  const ScopeExit restore([&] {
    std::swap(globals, look_);
    if (root_) SetLayerOfAll(*root_, HIDDEN_LAYER);
  });
  return action();
}

bool PhotographedScene::MakeNextPart() {
  // The first call makes the root, each later one switches on a child. Three active children thus
  // give true four times, then false.
  if (root_ && waitingParts_.empty()) return false;
  return DoInItsLook([this] {
    if (!root_) {
      MakeRoot();
    } else {
      waitingParts_.back()->SetActive(true);
      waitingParts_.pop_back();
    }
    return true;
  });
}

/// Without its children, because woods take long to grow.
void PhotographedScene::MakeRoot() {
  // Below an inactive parent nothing in the copy becomes active before its children are switched
  // off.
  const Ref<SceneObject> shelf = SceneObject::Create("Shelf");
  shelf->SetActive(false);
  root_ = Instantiate(*template_, shelf.Get());
  for (SceneObject* child : root_->Children()) {
    // Children that are off in the template stay off and don't wait for a turn.
    if (!child->IsActiveSelf()) continue;
    child->SetActive(false);
    // Put in front, because parts are taken from the back: A, B, C is stored as C, B, A, and A
    // comes first.
    waitingParts_.insert(waitingParts_.begin(), child);
  }
  // Has to leave the shelf before that is destroyed, or it would go with it. From here on the root
  // is active.
  root_->SetParent(nullptr);
  shelf->Destroy();
}

bool PhotographedScene::DrawNextPart(RenderTarget& picture) {
  return DoInItsLook([&] { return Draw(picture); });
}

bool PhotographedScene::Draw(RenderTarget& picture) {
  for (const Ref<Ground>& ground : root_->GetComponentsInChildren<Ground>()) {
    // The ground is painted before the first band, one part per call. Once rows are finished it
    // isn't asked again.
    if (finishedRows_ == 0 && ground->PaintNextPart()) return true;
  }
  // A picture 300 pixels high takes bands of 120, 120 and 60. The second covers 0.4 to 0.8 of the
  // height. The picture has to keep its size until the last band is done.
  const PixelSize whole = picture.Size(), size(whole.x, std::min(BAND_HEIGHT, whole.y - finishedRows_));
  const Rect area(0, static_cast<float>(finishedRows_) / static_cast<float>(whole.y), 1,
                  static_cast<float>(size.y) / static_cast<float>(whole.y));
  Graphics& graphics = Graphics::Current();
  RenderTarget& band = graphics.Borrow({.Texture = {.Size = size}, .HasDepth = true, .Samples = SMOOTH_SAMPLES});
  const Ref<Camera> camera = PrepareCamera(*root_);
  camera->SetPart(area);
  camera->SetTarget(&band);
  camera->Render();
  camera->SetTarget(nullptr);
  CopyInto(picture, area, band);
  graphics.GiveBack(band);
  finishedRows_ += size.y;
  if (finishedRows_ < whole.y) return true;
  // Ready for another picture of the same scene, for instance after a siege is won.
  finishedRows_ = 0;
  return false;
}

}  // namespace game

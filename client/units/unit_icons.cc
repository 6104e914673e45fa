/*
 * Finds a sprite for each entity: either an svg icon that is loaded as it is, or a photograph of
 * the models in its graphic. Displays and the preloader both go through LoadUnitIcon, which looks
 * in the one app-wide LoadedIcons by asset name and starts a load if the entry is empty. For a
 * photograph, the graphic is loaded, its models are copied into a studio scene, framed and
 * rendered off-screen, and the studio is destroyed at once. Another caller may fill the entry
 * during the waits, so it is looked up again before the photograph is taken.
 */
#include "client/units/unit_icons.h"

#include <array>
#include <map>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/content/resource_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "engine/core/timer.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

namespace {

constexpr const char* STUDIO_TEMPLATE = "battle/hud/portraits/studio.yaml";
/// Wider than in a battle, because cards show the picture much smaller than it is taken.
constexpr float PORTRAIT_OUTLINE_WIDTH = 5.5f;
/// In real seconds. An asset that is broken never arrives.
constexpr double ICON_TIMEOUT = 10;

/// Each can take a good part of a frame.
enum Task { LOADING, PHOTOGRAPHING, TASK_COUNT };

/// The maps are by the name of the asset.
struct LoadedIcons {
  // An entry can be empty: looking up a name with [] makes one, and a failed load leaves one. Test
  // the reference, not whether the name is there.
  std::map<std::string, Ref<Sprite>> Sprites;
  // Owns the sprites made here. Sprites merely refers to them, so removing one would take the
  // picture from displays that still show it.
  std::map<std::string, Owned<Sprite>> Photographs;
  // With -1 no frame counts as taken, so the first caller need not wait.
  std::array<int64_t, TASK_COUNT> LastFrames{-1, -1};  // in which the task was done
};

/// Keeps a screen full of new pictures from stopping the game: they come one in each frame. It gives up its turn if
/// another display was faster.
Routine AwaitTurn(Task task, std::string name) {
  // If three callers want different pictures in frame 100, the first goes on at once, the second
  // in frame 101 and the third in 102. Each task has its own count, so one load and one photograph
  // may share a frame.
  LoadedIcons& icons = App::Current().Global<LoadedIcons>();
  while (!icons.Sprites[name] && icons.LastFrames[task] == Time().FrameCount()) co_await NextFrame();
  // Marks the frame as used. A caller whose picture has come meanwhile leaves the turn to others,
  // and has to test the entry itself afterwards.
  if (!icons.Sprites[name]) icons.LastFrames[task] = Time().FrameCount();
}

// Hands its result over through the shared pointer, which stays empty if no request could be made.
template <class T>
Routine LoadOrGiveUp(std::string name, std::shared_ptr<Ref<T>> result) {
  ResourceManagerService::Request<Ref<T>> request;
  Guard(nullptr, "loading " + name, [&] { request = Services::Get<ResourceManagerService>().LoadAsset<T>(name); });
  for (const Timer timeout(ICON_TIMEOUT, true); request && !request->IsFinished() && !timeout.Expired();) {
    co_await NextFrame();
  }
  if (request) *result = request->GetAsset();
}

// Takes no turns, so several of these can load side by side. An empty result is stored too, and
// then the next LoadUnitIcon for that name tries again.
Routine LoadIconSprite(std::string name) {
  const auto sprite = std::make_shared<Ref<Sprite>>();
  Routine load = LoadOrGiveUp(name, sprite);
  co_await load;
  App::Current().Global<LoadedIcons>().Sprites[name] = *sprite;
}

Routine PhotographGraphic(std::string name) {
  LoadedIcons& icons = App::Current().Global<LoadedIcons>();
  const auto graphic = std::make_shared<Ref<SceneObject>>();
  Routine step = AwaitTurn(LOADING, name);
  co_await step;
  // Another display may have finished the same graphic during the wait, so loading it again would
  // be wasted.
  if (icons.Sprites[name]) co_return;
  step = LoadOrGiveUp(name, graphic);
  co_await step;
  step = AwaitTurn(PHOTOGRAPHING, name);
  co_await step;
  // After a failed load the entry stays empty, so a later call starts anew.
  if (!*graphic || icons.Sprites[name]) co_return;

  // The studio is gone before any other camera draws.
  const Ref<SceneObject> studio = Instantiate(*App::Current().GetAssets().Load<SceneObject>(STUDIO_TEMPLATE));
  // The owner goes in first, then the reference that the displays look up. Both use the same name.
  icons.Photographs[name] = Sprite::Create(studio->GetComponent<PortraitStudio>()->Photograph(**graphic));
  icons.Sprites[name] = icons.Photographs[name].get();
  studio->DestroyImmediate();
}

// Rebuilds the graphic's tree under the stand with nothing but transforms and models, and returns
// the new renderers. Inactive objects are left out with all that is below them.
std::vector<Ref<ModelRenderer>> CopyModels(const SceneObject& graphic, SceneObject& stand) {
  std::vector<Ref<ModelRenderer>> copies;
  const auto copyTree = [&](const auto& self, const SceneObject& original, SceneObject& parent) -> void {
    if (!original.IsActiveSelf()) return;
    // Directly below a model, an object of the same name that the copy already has is used again
    // and keeps its own pose. So a weapon under "RightArm" ends up on the copied model's arm.
    const Ref<SceneObject> joint =
        parent.GetComponent<ModelRenderer>() ? parent.FindDescendant(original.Name()) : nullptr;
    const Ref<SceneObject> copy = joint ? joint : SceneObject::Create(original.Name(), &parent);
    if (!joint) {
      copy->GetTransform().SetLocalPosition(original.GetTransform().LocalPosition());
      copy->GetTransform().SetLocalRotation(original.GetTransform().LocalRotation());
      copy->GetTransform().SetLocalScale(original.GetTransform().LocalScale());
    }
    if (const auto source = original.GetComponent<ModelRenderer>(); source && source->GetModel()) {
      copy->SetLayer(PORTRAIT_LAYER);
      const Ref<ModelRenderer> model = copies.emplace_back(copy->AddComponent<ModelRenderer>());
      model->SetCastsShadow(false);
      model->SetDetail(Detail::Fine);
      model->Values().SetFloat("_OutlineWidth", PORTRAIT_OUTLINE_WIDTH);
      model->SetModel(source->GetModel());
    }
    // Comes after SetModel, because the search for joints among the children needs the parent's
    // renderer to be in place.
    for (const SceneObject* child : original.Children()) self(self, *child, *copy);
  };
  copyTree(copyTree, graphic, stand);
  return copies;
}

/// The models' vertices, in the camera's space.
std::vector<Vector3> GetVertices(const std::vector<Ref<ModelRenderer>>& models, const Transform& eye) {
  std::vector<Vector3> points;
  for (const Ref<ModelRenderer>& model : models) {
    for (size_t i = 0; i < model->SurfaceMesh()->Data().Positions.size(); ++i) {
      points.push_back(eye.InverseTransformPoint(model->VertexInWorld(i)));
    }
  }
  return points;
}

// The middle of the bounding box rather than the mean, so that finely modelled parts with many
// vertices don't pull it their way. For x values 2, 2 and 4 it is 3.
Vector3 GetCenter(const std::vector<Vector3>& points) {
  if (points.empty()) return Vector3(0);
  Bounds box{points[0], points[0]};
  for (const Vector3& point : points) box = Encapsulate(box, {point, point});
  return box.Center();
}

/// From how far away a camera that looks at the centre sees all points. `halfSize` is that of its picture at
/// distance 1.
float GetDistanceToSeeAll(const std::vector<Vector3>& points, const Vector3& center, Vector2 halfSize) {
  // A point is in view if its offset sideways is at most halfSize times its depth, which is
  // distance + offset.z. With a halfSize of 0.5, a point 1 to the side needs a distance of 2, or
  // of 3 if it is 1 nearer to the camera.
  float distance = 0;
  for (const Vector3& point : points) {
    const Vector3 offset = point - center;
    const Vector2 needed = glm::abs(Vector2(offset)) / halfSize;
    distance = std::max(distance, std::max(needed.x, needed.y) - offset.z);
  }
  return distance;
}

}  // namespace

// The ending of the icon's name decides between the two ways. The callback runs in either case,
// also after a failed load, so that callers can rely on it.
Routine LoadUnitIcon(Shared<Entity> entity, std::function<void(const Ref<Sprite>&)> receive) {
  const bool isSprite = GetIcon(entity.get()).ends_with(".svg");
  const std::string name = isSprite ? GetIcon(entity.get()) : GetGraphic(entity.get()).value_or("");
  if (!name.empty() && !App::Current().Global<LoadedIcons>().Sprites[name]) {
    Routine load = isSprite ? LoadIconSprite(name) : PhotographGraphic(name);
    co_await load;
  }
  receive(App::Current().Global<LoadedIcons>().Sprites[name]);
}

Picture TakePicture(Camera& camera, PixelSize size) {
  Graphics& graphics = Graphics::Current();
  RenderTarget& target = graphics.Borrow({.Texture = {.Size = size}, .HasDepth = true, .Samples = 4});
  camera.SetTarget(&target);
  camera.Render();
  camera.SetTarget(nullptr);
  // The pixels must be read before the target is given back, since the next borrower may draw over
  // it.
  Picture picture = graphics.ReadPixels(target);
  graphics.GiveBack(target);
  return picture;
}

bool UnitIconDisplay::TryDisplayData(const IconComponent&) {
  // Otherwise the load for the former entity could still finish and show its picture on this one.
  loadingRoutine_.Stop();
  GetComponent<Image>()->SetEnabled(false);
  isLoadWanted_ = true;
  LoadIfWanted();
  return true;
}

// Called for new data and whenever the display is enabled. A load that ended before Show leaves
// isLoadWanted_ set, so the next enabling starts it again.
void UnitIconDisplay::LoadIfWanted() {
  if (!isLoadWanted_ || !data_ || !Owner().IsActive() || loadingRoutine_.IsRunning()) return;
  loadingRoutine_ = Start(LoadUnitIcon(data_, [this](const Ref<Sprite>& sprite) { Show(sprite); }));
}

// An empty sprite also ends the wish to load, so a failed picture is not tried again here until
// new data comes.
void UnitIconDisplay::Show(const Ref<Sprite>& sprite) {
  isLoadWanted_ = false;
  const Ref<Image> image = GetComponent<Image>();
  image->SetSprite(sprite);
  image->SetEnabled(static_cast<bool>(sprite));
}

void UnitIconPreloader::Describe(Fields& fields) {
  fields.Add("delay", delay_);
  fields.Add("pause", pause_);
}

Routine UnitIconPreloader::Load() {
  co_await Seconds(delay_);
  const auto library = GetDocument<EntityLibrary>();
  // Two passes over the library: the first takes the units the player has, the second the rest.
  // Those with a deploy amount of 0 are skipped in both.
  for (const bool isOwned : {true, false}) {
    for (size_t position = 0; const Entity* unit = library->Next(&position);) {
      const bool isNext =
          GetDeployAmount(unit) > 0 && isOwned == !!Services::Get<PlayerDataService>().Data().GetUnit(unit->UID());
      if (!isNext || !Graphics::Current().IsDrawing()) continue;
      // Nothing is done with the sprite, as LoadedIcons keeps it for the displays. Waiting for
      // each load keeps the preloader to one picture at a time.
      Routine load = LoadUnitIcon({library, unit}, [](const Ref<Sprite>&) {});
      co_await load;
      co_await Seconds(pause_);
    }
  }
}

void PortraitStudio::Describe(Fields& fields) {
  fields.Add("camera", camera_);
  fields.Add("size", size_);
}

Picture PortraitStudio::Photograph(const SceneObject& graphic) {
  const Ref<SceneObject> stand = SceneObject::Create("Stand", &Owner());
  const std::vector<Ref<ModelRenderer>> models = CopyModels(graphic, *stand);
  const bool isPerson = stand->FindDescendant("RightArm") && stand->FindDescendant("Head");
  stand->GetTransform().SetLocalEulerAngles({0, isPerson ? 160 : 132, 0});

  Transform& eye = camera_->GetTransform();
  eye.SetLocalEulerAngles({isPerson ? 5 : 18, 0, 0});
  // Needs the turned stand and the tilted camera from above, because the points are measured along
  // the camera's axes.
  const std::vector<Vector3> vertices = GetVertices(models, eye);
  const float halfHeight = camera_->HalfSizeAt(1).y;
  constexpr float MARGIN = 1.04f;
  Vector3 center = GetCenter(vertices);
  // The picture's width follows from its ratio: at 249 by 270 it is 0.92 of the height. The margin
  // moves the camera 4% further away than the outermost point needs.
  float distance = MARGIN * GetDistanceToSeeAll(vertices, center, Vector2(size_.x / size_.y, 1) * halfHeight);
  if (isPerson) {
    // In heights of the neck, because hats and weapons would make the faces of some much smaller than those of others.
    const Vector3 neck = stand->FindDescendant("Head")->GetTransform().Position();
    const float unit = neck.y - stand->GetTransform().Position().y;
    center = eye.InverseTransformPoint(neck + WORLD_UP * (0.22f * unit));
    // At this distance half the picture's height covers 0.82 units. With the centre 0.22 above the
    // neck, the view reaches from about 0.6 units below the neck to 1.04 above it, whatever the
    // size of the person.
    distance = 0.82f * unit / halfHeight;
  }
  // The centre is in the camera's space, so it is turned back into a world position before the
  // camera moves.
  eye.SetPosition(eye.TransformPoint(center) - eye.Forward() * distance);

  Picture picture = TakePicture(*camera_, PixelSize(size_));
  stand->DestroyImmediate();
  return picture;
}

}  // namespace game

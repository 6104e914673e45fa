// The land on which a campaign's map lies. It is a scene of its own, of which one picture is taken:
//
//     /Land: {RawImage: {}, MapLand: {scene: menus/campaign/lands/embers.yaml, later: Later}}
//     /Later: {CanvasGroup: {alpha: 0}, RawImage: {}}     # fades in when something was conquered
//
// The scene's root says what belongs to the sieges, in their order:
//
//     ConqueredLand: {sieges: [Ford, Hill], army: Army, camps: [Ford/Camp, Hill/Camp]}
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/menus/campaign/scene_photograph.h"
#include "client/toolkit/effects/transition_listener.h"
#include "engine/canvas/raw_image.h"
#include "engine/graphics/render_target.h"
#include "engine/math/color.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Whatever is in the enemy's colour changes to the player's when its siege is won. The player's army stands before
/// the siege that comes next.
class ConqueredLand final : public SceneComponent {
 public:
  static constexpr Color OWN_COLOR{0.184f, 0.49f, 1, 1};
  static constexpr Color ENEMY_COLOR{0.941f, 0.204f, 0.235f, 1};

  void Describe(Fields& fields) override;
  /// The number of sieges that are won, or -1 if none can be played.
  void Show(int conquered);

 private:
  std::vector<Ref<SceneObject>> sieges_, camps_;
  Ref<SceneObject> army_;
};

/// A new picture takes some frames. Its screen opens with the first one.
class MapLand final : public SceneComponent, public IPreparedPart {
 public:
  static constexpr float FADE_DURATION = 1;

  /// For a screen that leads to a campaign's map: takes the picture of its land beforehand. The scale is that of the
  /// canvas.
  static Routine TakePictureAhead(std::string map, int conquered, float scale);

  void Describe(Fields& fields) override;
  bool IsPrepared() const override { return !showing_.IsRunning(); }
  void Show(int conquered) { showing_ = Start(ShowPicture(GetComponent<RawImage>(), conquered)); }
  /// Fades over to how the land is then.
  Routine Change(int conquered);
  /// Frees the scene. Until then it is kept for the next picture.
  void Finish() { instance_.reset(); }

 private:
  void OnDestroyed() override { Finish(); }
  Routine ShowPicture(Ref<RawImage> image, int conquered);

  Ref<SceneObject> scene_;
  Ref<RawImage> later_;
  std::shared_ptr<PhotographedScene> instance_;
  RoutineHandle showing_;
  std::vector<std::shared_ptr<RenderTarget>> pictures_;
};

}  // namespace game

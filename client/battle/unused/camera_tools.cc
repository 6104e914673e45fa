/*
 * Two camera components driven by keys. FreeLook turns its object with the mouse and flies it with
 * the keyboard while looking is switched on, which also locks the cursor. TakeScreenshot renders
 * its camera once more into a target of a chosen size, reads the pixels back and writes them as a
 * PNG.
 */
#include "client/battle/unused/camera_tools.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>

#include "base/files.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/device/device.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/math/rotations.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

constexpr float MOUSE_AXIS_PER_PIXEL = 0.1f;

// The zero drops the roll, so a tilted start doesn't tilt the view for good.
Quaternion GetPitchAndYaw(const Transform& transform) {
  return FromEulerAngles(transform.LocalEulerAngles() * Vector3(1, 1, 0));
}

/// Targets hold colours that are multiplied by their opacity, and files don't.
void UndoPremultiplying(Picture* picture) {
  // At opacity 128, a stored 64 becomes 64 * 255 / 128 = 127. A channel above its opacity would
  // pass 255, hence the limit, and opacity 0 is skipped as it can't be divided by.
  for (Color32& pixel : picture->Pixels) {
    if (pixel.a == 0) continue;
    for (uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b})
      *channel = static_cast<uint8_t>(std::min(*channel * 255 / pixel.a, 255));
  }
}

}  // namespace

void FreeLook::Describe(Fields& fields) {
  fields.Add("clampInDegrees", clampInDegrees_);
  fields.Add("sensitivity", sensitivity_);
  fields.Add("smoothing", smoothing_);
  fields.Add("flySpeed", flySpeed_);
  fields.Add("characterBody", characterBody_);
  fields.Add("defaultCamera", defaultCamera_);
}

void FreeLook::OnStart() {
  targetDirection_ = GetPitchAndYaw(GetTransform());
  if (characterBody_) targetCharacterDirection_ = GetPitchAndYaw(*characterBody_);
}

void FreeLook::OnFrame() {
  const Input& input = Input::Current();
  // Left Shift switches looking on and off, while Escape only ends it.
  if (input.WasKeyPressed(Key::LeftShift) || (mouselookEnabled_ && input.WasKeyPressed(Key::Escape))) {
    SetLooking(!mouselookEnabled_);
  }
  if (!mouselookEnabled_) return;
  Look();
  Fly();
}

void FreeLook::OnDisabled() {
  // Without this, the cursor would stay locked after the component is disabled.
  if (mouselookEnabled_) SetLooking(false);
}

void FreeLook::SetLooking(bool isLooking) {
  mouselookEnabled_ = isLooking;
  Input::Current().SetCursorLocked(isLooking);
}

void FreeLook::Look() {
  const Vector2 delta = Input::Current().MouseDelta() * MOUSE_AXIS_PER_PIXEL * sensitivity_ * smoothing_;
  // With a smoothing of 3, one mouse movement turns the view by its scaled delta in this frame,
  // then by 2/3 and 4/9 of it, and so fades out. At 1 or less, nothing is carried over.
  smoothMouse_ = glm::mix(smoothMouse_, delta, 1.0f / glm::max(smoothing_, 1.0f));
  mouseAbsolute_ += smoothMouse_;
  for (int axis = 0; axis < 2; ++axis) {
    // The setting is the whole range: 180 allows 90 degrees to either side, and 360 or more leaves
    // the axis free.
    const float limit = std::abs(clampInDegrees_[axis]) / 2;
    if (limit < 180) mouseAbsolute_[axis] = std::clamp(mouseAbsolute_[axis], -limit, limit);
  }

  // Pitch is multiplied on the right, so it turns about the object's own right axis. Yaw goes on
  // the left and turns about the parent's up axis, which keeps the horizon level. With a character
  // body, the body takes the yaw and this object only the pitch.
  const Quaternion pitched = targetDirection_ * glm::angleAxis(glm::radians(-mouseAbsolute_.y), WORLD_RIGHT);
  const Quaternion yaw = glm::angleAxis(glm::radians(mouseAbsolute_.x), WORLD_UP);
  GetTransform().SetLocalRotation(characterBody_ ? pitched : yaw * pitched);
  if (characterBody_) characterBody_->SetLocalRotation(yaw * targetCharacterDirection_);
}

void FreeLook::Fly() {
  const auto held = [](Key key) { return Input::Current().IsKeyHeld(key) ? 1.0f : 0.0f; };
  const Transform& steering = defaultCamera_ ? *defaultCamera_ : GetTransform();
  // R rises and W sinks, and R wins if both are held.
  const float rise = held(Key::R) > 0 ? 0.5f : -0.5f * held(Key::W);
  const Vector3 way = steering.Forward() * (held(Key::Up) - held(Key::Down)) +
                      steering.Right() * (held(Key::Right) - held(Key::Left)) + WORLD_UP * rise;
  GetTransform().SetPosition(GetTransform().Position() + way * flySpeed_);
}

void TakeScreenshot::Describe(Fields& fields) {
  fields.Add("savePath", savePath_);
  fields.Add("resWidth", resWidth_);
  fields.Add("resHeight", resHeight_);
}

void TakeScreenshot::OnLateFrame() {
  if (Input::Current().WasKeyPressed(Key::K)) CreateScreenshot(ScreenShotName());
}

std::filesystem::path TakeScreenshot::ScreenShotName() const {
  // An absolute savePath_ would replace the persistent folder, as joining paths works that way.
  return App::Current().GetDevice().Folders().Persistent / savePath_ /
         fmt::format("screen_{}x{}_{:%Y-%m-%d_%H-%M-%S}.png", resWidth_, resHeight_,
                     fmt::localtime(SecondsSinceEpoch()));
}

void TakeScreenshot::CreateScreenshot(const std::filesystem::path& file) const {
  const Owned<RenderTarget> target = CreateAsset<RenderTarget>();
  target->Configure({.Texture = {.Size = glm::max(PixelSize(resWidth_, resHeight_), 1)}, .HasDepth = true});

  Camera& camera = *GetCamera();
  // The camera's own target and background are remembered and put back right after the extra
  // rendering, or later frames would still go to the temporary target.
  const Ref<RenderTarget> usualTarget = camera.GetTarget();
  const Color usualBackground = camera.Background();
  camera.SetTarget(target.get());
  camera.SetBackground({});
  camera.Render();
  camera.SetTarget(usualTarget);
  camera.SetBackground(usualBackground);

  Picture picture = Graphics::Current().ReadPixels(*target);
  UndoPremultiplying(&picture);
  std::filesystem::create_directories(file.parent_path());
  WriteFile(file, EncodePng(picture));
  Log::Info("[TakeScreenshot] Saved screenshot to: {}", file.string());
}

}  // namespace game

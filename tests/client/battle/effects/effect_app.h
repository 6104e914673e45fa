#pragma once

#include <string>
#include <vector>

#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"
#include "tests/client/client_app.h"

namespace game {

/// Notes the wired calls `{Notes.Note: text}`.
class EffectNotes final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("Note", &EffectNotes::Note); }
  void Note(const std::string& text) { notes_ += text; }
  std::string Take() { return std::exchange(notes_, {}); }

 private:
  std::string notes_;
};

/// A small client that shows the asset "scene.yaml".
class EffectApp : public ClientApp {
 public:
  explicit EffectApp(AssetFiles assets, Draws drawing = Draws::Never)
      : ClientApp(assets, {.Size = {128, 128},
                           .Drawing = drawing,
                           .Register = [](const Registries& all) { all.Classes.Register<EffectNotes>(); },
                           .LoadsContent = false}),
        Root(Spawn("scene.yaml")) {}

  /// The first one in the scene, or on the object of that name.
  template <class T>
  T& Get(const char* name = nullptr) const {
    return *(name ? Root->FindDescendant(name)->GetComponent<T>() : Root->GetComponentInChildren<T>(Inactive::Include));
  }
  template <class T>
  Ref<T> Load(const char* name) {
    return (*this)->GetAssets().template Load<T>(name);
  }
  void Pass(double seconds) { Frames(static_cast<int>(std::lround(seconds / Clock::FIXED_STEP))); }
  std::string Notes() const { return Get<EffectNotes>().Take(); }

  Ref<SceneObject> Root;
};

inline auto IsAt(Vector3 wanted) {
  return testing::ResultOf([wanted](Vector3 point) { return glm::distance(point, wanted); }, testing::Lt(1e-3f));
}

}  // namespace game

#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/graphics.h"
#include "engine/math/bounds.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;

/// What one camera is about to draw. It draws opaque things first, by queue and pass and from near to far, and then
/// transparent ones, by sorting order and queue and from far to near. What is equal in all of these keeps the order of
/// adding.
class DrawList {
 public:
  /// The length of a shader's `_Instances`. Every device has room for 256 vectors, and the others need some too.
  static constexpr size_t MAX_INSTANCE_VALUES = 192;
  static constexpr float LEAST_COVER_HEIGHT = 2;
  static constexpr PropertyId INSTANCED_KEYWORD = "INSTANCED";

  const Camera& GetCamera() const { return *camera_; }
  /// Whether a box in the world may be in the camera's view.
  bool IsVisible(const Bounds& bounds) const;
  /// Adds the passes of the call's material that the camera draws. What the call points to has to stay as it is until
  /// the camera has finished. `center` is the point in the world whose distance counts.
  void Add(const DrawCall& call, Vector3 center, int sortingOrder = 0);
  /// Adds opaque copies of a mesh, which share their draw calls with others. The shader gets the keyword `INSTANCED`,
  /// the values of all copies in `_Instances`, and the number that each has in `_InstanceSize`. That number must be the
  /// same for all copies of a mesh. Passes with `test=behind` draw them only if a cover may hide the box around them.
  /// Returns the room for the values, which has to be filled before anything else is added. They must fit into one draw
  /// call.
  std::span<Vector4> AddInstances(const Mesh& mesh, const Material& material, const Bounds& bounds, size_t valuesOfEach,
                                  size_t count = 1);
  /// Says that the thing in that box in the world may hide instances. A low one doesn't count.
  void AddCover(const Bounds& bounds) {
    if (bounds.Size().y >= LEAST_COVER_HEIGHT) covers_.push_back(bounds);
  }

  // For the camera.

  void Begin(const Camera& camera);
  void Draw(Graphics& graphics);

 private:
  struct Entry {
    /// 0 for opaque and 1 for transparent, and then what that kind is sorted by.
    std::array<int, 3> Group;
    float Distance;
    uint32_t Call;
    auto operator<=>(const Entry&) const = default;
  };

  /// Copies that were added together.
  struct Instances {
    size_t Batch;  // its index
    size_t FirstValue;
    size_t ValueCount;
    int Count;
    Bounds Box;
  };

  /// Copies of one mesh that share their draw calls.
  struct Batch {
    DrawCall Call;
    bool IsBehind;   // whether it draws the passes with `test=behind`, or the others
    Vector3 Center;  // of its first copy
    std::vector<Vector4> Values;
    Properties Own;
  };

  /// With `isBehind`, it adds only the passes with `test=behind`, or only the others.
  void AddPasses(const DrawCall& call, Vector3 center, int sortingOrder, std::optional<bool> isBehind);
  bool MayBeHidden(const Bounds& bounds) const;
  /// The index of a batch of that kind that has room for so many values.
  size_t OpenBatch(const Mesh& mesh, const Material& material, bool isBehind, size_t valueCount, Vector3 center);
  void AddHiddenInstances();
  void AddBatches();

  const Camera* camera_ = nullptr;
  std::array<Vector4, 6> frustum_;  // planes that face inwards
  Vector4 depthRow_{0};
  std::vector<DrawCall> calls_;
  std::vector<Entry> entries_;
  std::vector<Bounds> covers_;
  float highestCover_ = 0;
  std::vector<Instances> instances_;
  std::vector<Batch> batches_;  // those from `batchCount_` on are kept for their memory
  size_t batchCount_ = 0;
};

/// A component that cameras draw while it is enabled, if they see its object's layer.
class Drawable : public SceneComponent {
 public:
  /// Called once for each camera. It must not change the scene.
  virtual void AddDrawCalls(DrawList& list) = 0;

 protected:
  // A class that overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game

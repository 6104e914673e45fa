// The base of the components that build a mesh from the particles of the system beside them, for the `MeshRenderer`
// beside them. They have these fields:
//
//     distanceThreshold: 0.1      emits a particle when the square of the distance moved reaches this; 0 for never
//     spawnRate: 15               and at least this many a second; 0 for none
//     tiling: [1, 1]
//     billboard: true             the mesh faces the main camera...
//     normal: [0, 1, 0]           ...or else this direction...
//     local: true                 ...which turns with the object
//     synchronizeThreads: false   waits for the mesh in each frame, instead of showing the last one that is finished
#pragma once

#include <condition_variable>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/mesh.h"

namespace game {

/// Each has a worker thread while it is enabled. The worker sees only a copy of the particles.
class ParticleMesher : public SceneBehaviourCached {
 public:
  static constexpr int MAX_ALLOWED_POINTS = 150;

  void Describe(Fields& fields) override;

 protected:
  struct ParticleProperties {
    Vector3 Position;
    game::Color Color;
    float Size;
    float Lifetime;  // what remains
  };

  /// What the worker builds from, all in the particles' space.
  struct CachedData {
    std::vector<ParticleProperties> Points;  // at least two, oldest first
    Vector3 FaceNormal{0};
    Vector2 Tiling{1};
  };

  /// Fills an empty mesh, and may reorder the points. It runs on the worker, so it must not touch the scene, and the
  /// fields that it reads must not change while the component is enabled.
  virtual void BuildMesh(CachedData& data, MeshData* mesh) = 0;

  // For meshes that consist of strips.

  /// Adds the two vertices across a strip.
  static void AddRung(Vector3 middle, Vector3 reach, Color32 color, Vector2 uv, MeshData* mesh);
  static void JoinLastRungs(MeshData* mesh);

 private:
  /// Whose turn it is. `cachedData_` and `built_` are the worker's while it is `Building`, and else the main thread's.
  enum class State { Idle, Building, Built, Stopping };

  void OnCreated() override;
  void OnDisabled() override { ClearThread(); }
  void OnFrame() override;
  void OnLateFrame() override;

  void EmitIfDue();
  void UpdateCachedData();
  Vector3 GetFaceNormal() const;
  void StartBuild();
  /// False while the worker is still building. Throws what the build has thrown.
  bool TakeBuild();
  void UpdateMesh();
  void CreateMesh();
  void ClearThread();

  float distanceThreshold_ = 0.1f;
  float spawnRate_ = 15;
  Vector2 tiling_{1};
  bool billboard_ = true;
  bool local_ = true;
  Vector3 normal_ = WORLD_UP;
  bool synchronizeThreads_ = false;

  Vector3 lastPosition_{0};
  float elapsedTime_ = 0;
  MeshData shown_;  // in the particles' space
  Owned<Mesh> sharedMesh_;

  CachedData cachedData_;
  MeshData built_;
  std::exception_ptr failure_;
  std::mutex mutex_;
  std::condition_variable changed_;
  State state_ = State::Idle;
  std::thread computationThread_;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/graphics/camera.h"

namespace game {

/// On the root of a menu scene. When several are loaded, the frontmost decides in each frame whose cameras are enabled.
///
///     MenuSceneRenderer: {ownLayer: Layer2, renderLayers: [Layer1, Layer2]}
class MenuSceneRenderer final : public SceneComponent {
 public:
  /// Flags. They have nothing to do with the layers of scene objects.
  enum LayerId : uint8_t {
    Layer1 = 1,
    Layer2 = 2,
    Layer3 = 4,
    Layer4 = 8,
    Layer5 = 16,
    Layer6 = 32,
    Layer7 = 64,
    Layer8 = 128,
    AllLayers = 255,
  };

  /// The enabled one with the highest depth, or none. Among equals, the one that was enabled first.
  static Ref<MenuSceneRenderer> GetTopInstance();
  /// Applies the mask of the top one.
  static void SortInstances();

  void Describe(Fields& fields) override;

  /// Those on and below its object when this was first called, active or not. They may have been destroyed since.
  const std::vector<Ref<Camera>>& Cameras();
  /// Of its first camera, or 0.
  float Depth();
  /// Enables the cameras of the scenes whose own layer is among its `renderLayers`, and disables the others.
  void ApplyMask();
  /// Enables or disables all its cameras.
  void SetActive(bool isActive);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

  LayerId ownLayer_ = Layer1;
  LayerId renderLayers_ = AllLayers;
  std::optional<std::vector<Ref<Camera>>> cameras_;
};

/// One layer, or a list of them.
template <>
struct Codec<MenuSceneRenderer::LayerId> {
  static void Read(const YamlNode& node, MenuSceneRenderer::LayerId& layers, AssetReader& reader);
};

}  // namespace game

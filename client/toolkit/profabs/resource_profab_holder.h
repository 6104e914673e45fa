#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

/// Deprecated: it spawns nothing, and only logs which template a `ProfabHolder` in its place should get.
///
///     ResourceProfabHolder: {profabID: kit/button_profab.yaml}
class ResourceProfabHolder final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override;

  std::string profabID_;
};

}  // namespace game

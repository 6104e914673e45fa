#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

///     OpenUrl: {Url: "https://example.org", Type: Manual}    # a button calls DoOpenUrl
class OpenUrl final : public SceneComponent {
 public:
  enum class OpenUrlType { Manual, OnStart, OnDestroy };
  friend constexpr const char* EnumNames(OpenUrlType) { return "Manual OnStart OnDestroy"; }

  void Describe(Fields& fields) override;
  void DoOpenUrl();

 private:
  void OnStart() override;
  void OnDestroyed() override;

  OpenUrlType type_ = OpenUrlType::Manual;
  std::string url_;
};

}  // namespace game

#include "engine/unused/menu_scene_renderer.h"

#include <algorithm>
#include <span>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

struct MenuScenes {
  static MenuScenes& Current() { return App::Current().Global<MenuScenes>(); }

  std::vector<MenuSceneRenderer*> Instances;  // in the order of enabling
  int64_t LastSortFrame = -1;
};

}  // namespace

Ref<MenuSceneRenderer> MenuSceneRenderer::GetTopInstance() {
  const std::vector<MenuSceneRenderer*>& instances = MenuScenes::Current().Instances;
  return instances.empty() ? nullptr : *std::ranges::max_element(instances, {}, &MenuSceneRenderer::Depth);
}

void MenuSceneRenderer::SortInstances() {
  MenuScenes::Current().LastSortFrame = Time().FrameCount();
  if (const Ref<MenuSceneRenderer> top = GetTopInstance()) top->ApplyMask();
}

void MenuSceneRenderer::Describe(Fields& fields) {
  fields.Add("ownLayer", ownLayer_);
  fields.Add("renderLayers", renderLayers_);
}

const std::vector<Ref<Camera>>& MenuSceneRenderer::Cameras() {
  if (!cameras_) cameras_ = GetComponentsInChildren<Camera>(Inactive::Include);
  return *cameras_;
}

float MenuSceneRenderer::Depth() {
  for (const Ref<Camera>& camera : Cameras()) {
    if (camera) return camera->Depth();
  }
  return 0;
}

void MenuSceneRenderer::ApplyMask() {
  for (MenuSceneRenderer* scene : MenuScenes::Current().Instances) {
    scene->SetActive((renderLayers_ & scene->ownLayer_) == scene->ownLayer_);
  }
}

void MenuSceneRenderer::SetActive(bool isActive) {
  for (const Ref<Camera>& camera : Cameras()) {
    if (camera) camera->SetEnabled(isActive);
  }
}

void MenuSceneRenderer::OnEnabled() { MenuScenes::Current().Instances.push_back(this); }

void MenuSceneRenderer::OnDisabled() { std::erase(MenuScenes::Current().Instances, this); }

void MenuSceneRenderer::OnLateFrame() {
  if (MenuScenes::Current().LastSortFrame < Time().FrameCount()) SortInstances();
}

void Codec<MenuSceneRenderer::LayerId>::Read(const YamlNode& node, MenuSceneRenderer::LayerId& layers, AssetReader&) {
  int bits = 0;
  for (const YamlNode& name : node.IsList() ? std::span(node.Children) : std::span(&node, 1)) {
    bits |= 1 << ReadEnumerator(name, "Layer1 Layer2 Layer3 Layer4 Layer5 Layer6 Layer7 Layer8");
  }
  layers = static_cast<MenuSceneRenderer::LayerId>(bits);
}

}  // namespace game

#include "client/battle/effects/fx_anim_events_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/mesh_surface.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void BoneSocket::Describe(Fields& fields) {
  fields.Add("bone1", bone1_);
  fields.Add("bone2", bone2_);
  fields.Add("blendFactor", blendFactor_);
}

// Late, because the clips have moved the bones by then.
void BoneSocket::OnLateFrame() {
  if (!bone1_ || !bone2_) return SetEnabled(false);  // its place is fixed
  GetTransform().SetPosition(glm::mix(bone1_->Position(), bone2_->Position(), blendFactor_));
}

void UnitColor::Describe(Fields& fields) {
  fields.Add("type", type_);
  fields.Add("color", color_);
}

Color UnitColor::GetColor() const {
  if (type_ == Type::Custom) return color_;
  return type_ == Type::Friendly ? FriendlyUnitColor : EnemyUnitColor;
}

void FXControllerWrapper::Describe(Fields& fields) {
  fields.Add("fxController", Controller);
  fields.Add("socketName", SocketName);
  fields.Add("color", Color);
  fields.Add("useUnitColor", UseUnitColor);
}

std::string FXControllerWrapper::ID() const {
  // By address, because files in different folders may have the same name.
  return fmt::format("{}_{}_{:08X}", fmt::ptr(Controller.Get()), SocketName, ToColor32(Color).Pack());
}

void FXControllerGroup::Describe(Fields& fields) { fields.Add("effects", Effects); }

void FXAnimEventsManager::Describe(Fields& fields) {
  fields.Add("effectsToPrespawn", effectsToPrespawn_);
  fields.Add("skinnedMeshRenderer", skinnedMeshRenderer_);
  fields.Add("sockets", sockets_);
  fields.Add("PlayFX", &FXAnimEventsManager::PlayFX);
  fields.Add("StopFX", &FXAnimEventsManager::StopFX);
}

void FXAnimEventsManager::OnCreated() {
  for (const Ref<FXControllerGroup>& group : effectsToPrespawn_) PlayFX(group);
}

void FXAnimEventsManager::PlayFX(Ref<FXControllerGroup> group) {
  if (!group) return Log::Error("{}effectsGroup is null", LogFlag());
  if (sockets_.empty()) return;

  for (const FXControllerWrapper& wrapper : group->Effects) {
    if (!wrapper.Controller) continue;
    const auto [entry, isNew] = cachedEffects_.try_emplace(wrapper.ID());
    if (isNew) entry->second = MakeEffects(wrapper);
    for (const Ref<FXController>& effect : entry->second) {
      if (effect) effect->Play();
    }
  }
}

FXAnimEventsManager::CachedControllers FXAnimEventsManager::MakeEffects(const FXControllerWrapper& wrapper) {
  const Ref<UnitColor> unitColor = wrapper.UseUnitColor ? GetComponent<UnitColor>() : nullptr;
  Color color = unitColor ? unitColor->GetColor() : wrapper.Color;
  color.a = wrapper.Color.a;

  CachedControllers effects;
  for (const Ref<BoneSocket>& socket : GetBonesByName(wrapper.SocketName)) {
    const Ref<FXController> effect = Instantiate(*wrapper.Controller, &socket->Owner());
    effect->SetCurrentColor(color);
    effect->GetTransform().SetLocalPosition(Vector3(0));
    effect->GetTransform().SetLocalRotation(NO_ROTATION);
    effect->GetTransform().SetLocalScale(Vector3(1));
    effect->SetSkinnedMesh(skinnedMeshRenderer_);
    destroyDelay_ = std::max(destroyDelay_, effect->GetDelay());
    effects.push_back(effect);
  }
  return effects;
}

void FXAnimEventsManager::StopFX(Ref<FXControllerGroup> group) {
  if (!group) return Log::Error("{}effectsGroup is null", LogFlag());

  for (const FXControllerWrapper& wrapper : group->Effects) {
    const auto entry = wrapper.Controller ? cachedEffects_.find(wrapper.ID()) : cachedEffects_.end();
    if (entry == cachedEffects_.end()) continue;
    for (const Ref<FXController>& effect : entry->second) {
      if (effect) effect->Stop();
    }
    if (wrapper.Controller->Properties().DestroyOnEnd) cachedEffects_.erase(entry);
  }
}

bool FXAnimEventsManager::IsAnyEffectPlaying() const {
  return std::ranges::any_of(cachedEffects_, [](const auto& entry) {
    return std::ranges::any_of(entry.second, [](const auto& effect) { return effect && effect->IsPlaying(); });
  });
}

std::vector<Ref<BoneSocket>> FXAnimEventsManager::GetBonesByName(std::string_view name) const {
  const auto lower = [](unsigned char letter) { return std::tolower(letter); };
  std::vector<Ref<BoneSocket>> found;
  for (const Ref<BoneSocket>& socket : sockets_) {
    if (socket && std::ranges::equal(socket->Name(), name, {}, lower, lower)) found.push_back(socket);
  }
  return found;
}

void FXAnimEventsManager::DestroyGraphic() { DestroyEffectHolder(*this, IsAnyEffectPlaying() ? destroyDelay_ : 0); }

}  // namespace game

#include "engine/audio/audio_clip.h"

#include <utility>

#include "engine/audio/wav.h"

namespace game {

Owned<Asset> AudioClip::Load(const AssetFile& file) {
  Owned<AudioClip> clip = CreateAsset<AudioClip>();
  for (Sound& variant : DecodeWav(file.Bytes)) clip->variants_.push_back(std::make_shared<Sound>(std::move(variant)));
  return clip;
}

}  // namespace game

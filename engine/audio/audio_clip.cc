/*
 * Turns the bytes of an asset file into the clip's sound variants.
 */
#include "engine/audio/audio_clip.h"

namespace game {

Owned<Asset> AudioClip::Load(const AssetFile& file) {
  Owned<AudioClip> clip = CreateAsset<AudioClip>();
  clip->variants_ = StoredSound::ReadAll(file.Bytes);
  return clip;
}

}  // namespace game

/*
 * Numbers the variants of all clips in one row, in the order of `clips_`, and makes the random
 * choices of clip and pitch.
 */
#include "engine/audio/audio_asset.h"

#include <fmt/format.h>

#include <cstddef>
#include <stdexcept>

#include "engine/assets/codecs.h"
#include "engine/core/chance.h"

namespace game {

void AudioAsset::Describe(Fields& fields) {
  fields.Add("clips", clips_);
  fields.Add("priority", priority_);
  fields.Add("cooldown", cooldown_);
  fields.Add("channel", channel_);
  fields.Add("minPitch", minPitch_);
  fields.Add("maxPitch", maxPitch_);
  fields.Add("randomStartingPoints", randomStartingPoints_);
  fields.Add("resumePlayingFromLastPosition", resumePlayingFromLastPosition_);
  fields.Add("volume", volume_);
}

int AudioAsset::ClipCount() const {
  int count = 0;
  // An empty reference counts as no variants, here and in `GetClip`, so that the indexes agree.
  for (const Ref<AudioClip>& clip : clips_) count += clip ? clip->VariantCount() : 0;
  return count;
}

AudioAsset::ClipVariant AudioAsset::GetClip(int index) const {
  int variant = index;
  for (const Ref<AudioClip>& clip : clips_) {
    const int count = clip ? clip->VariantCount() : 0;
    // With clips of 3 and 2 variants, index 4 becomes 4 - 3 = 1, the second variant of the second
    // clip. A negative index never matches and ends in the exception.
    if (variant >= 0 && variant < count) return {clip, variant};
    variant -= count;
  }
  throw std::out_of_range(fmt::format("[AudioAsset] '{}' has no clip {}.", Name(), index));
}

int AudioAsset::PickClip() const {
  const auto count = static_cast<size_t>(ClipCount());
  if (count <= 1 || LastPlayedClip < 0) return static_cast<int>(Random().Index(count));
  // Draws from one clip fewer, then steps over the last one. With 4 clips and 1 played last, the
  // draws 0, 1, 2 become 0, 2, 3, all equally likely.
  const auto other = static_cast<int>(Random().Index(count - 1));
  return other >= LastPlayedClip ? other + 1 : other;
}

float AudioAsset::PickPitch() const { return Random().Between(minPitch_, maxPitch_); }

}  // namespace game

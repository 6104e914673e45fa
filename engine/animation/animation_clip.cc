#include "engine/animation/animation_clip.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "engine/assets/codecs.h"

namespace game {

void AnimationClip::Read(const YamlNode& map, AssetReader& reader) {
  TrackSettings settings;
  for (const YamlNode& entry : map.AsMap()) {
    if (entry.Key == "length") {
      settings.Length = entry.AsNumber<float>();
      if (settings.Length <= 0) entry.FailExpecting("a number above 0");
    } else if (entry.Key == "loop") {
      settings.IsLoop = entry.AsBool();
    } else if (entry.Key == "relative") {
      settings.IsRelative = entry.AsBool();
    } else if (entry.Key == "events") {
      Codec<std::vector<AnimationEvent>>::Read(entry, events_, reader);
    } else if (entry.Key != "tracks") {
      entry.Fail(fmt::format("AnimationClip has no field '{}'", entry.Key));
    }
  }
  const YamlNode* tracks = map.Find("tracks");
  if (tracks) tracks_ = ReadTracks(*tracks, settings, reader);
  std::ranges::stable_sort(events_, {}, &AnimationEvent::Time);

  isLooping_ = settings.IsLoop;
  length_ = events_.empty() ? 0 : events_.back().Time;
  if (settings.Length > 0) {
    if (length_ > settings.Length) map.Find("events")->Fail("an event lies after the end of the clip");
    length_ = settings.Length;
    return;
  }
  for (const AnimationTrack& track : tracks_) length_ = std::max(length_, track.EndTime());
  // The curves of a loop can only be closed once its length is known.
  settings.Length = length_;
  if (tracks && isLooping_) tracks_ = ReadTracks(*tracks, settings, reader);
}

void AnimationClip::VisitRefs(const RefVisitor& visit) {
  VisitValueRefs(events_, visit);
  for (const AnimationTrack& track : tracks_) {
    for (const std::shared_ptr<void>& step : track.Steps) track.Field->Type->VisitRefs(step.get(), visit);
  }
}

std::string AnimationClip::ShortName() const { return std::filesystem::path(Name()).stem(); }

}  // namespace game

// A clip changes fields of the object that plays it, and of those below it:
//
//     AnimationClip:
//       length: 0.8                  # seconds; by default up to the last key or event
//       loop: true
//       relative: true               # positions and rotations are added to the rest pose, and scales multiply it
//       tracks:
//         legA: {rotation.x: [30, -30, 30]}
//         .: {scale: [[0, 1], [0.2, [1.2, 0.8, 1]], [0.8, 1]]}
//         Frame/Title:
//           active: [[0, false], [0.1, true]]
//           Label.color: ["#FFFFFF", "#FFD84A", "#FFFFFF"]
//           Image#2.color.a: 0.5
//       events: [[0.2, PlayMoveSound], [0.6, PlayFX, dust.yaml]]
//
// Objects: `.` is the player's own. A name is that of a child, or else of any object further below, and a path may
// follow it. A track whose object or component is missing waits until it is there; the tests find those.
//
// Fields: `Class.field` with the exact class, and `.x` or `.a` after it for one coordinate. `active` and the fields of
// the object's transform need no class. Floats, vectors, colours, rectangles, anchors and rotations change smoothly;
// rotations are Euler angles, so `[0, 360]` is a whole turn. All other fields, such as bools and sprites, jump at their
// keys.
//
// Values: one value, as a template would write it, is held. Otherwise they are the keys of a `Curve`. Values without
// times are spread over the length, except for whole vectors, where a list of numbers is one value.
//
// `use: walk.yaml` above `AnimationClip:` starts from another clip. A track that is `~` is then left out.
#pragma once

#include <string>
#include <vector>

#include "engine/animation/animation_event.h"
#include "engine/animation/animation_track.h"
#include "engine/assets/asset.h"

namespace game {

class AnimationClip final : public Asset {
 public:
  void Read(const YamlNode& map, AssetReader& reader) override;
  void VisitRefs(const RefVisitor& visit) override;

  /// "walk" for "clips/walk.yaml".
  std::string ShortName() const;
  /// In seconds. 0 for a clip that only holds a pose.
  float Length() const { return length_; }
  bool IsLooping() const { return isLooping_; }
  const std::vector<AnimationTrack>& Tracks() const { return tracks_; }
  /// In the order of their times.
  const std::vector<AnimationEvent>& Events() const { return events_; }

 private:
  float length_ = 0;
  bool isLooping_ = false;
  std::vector<AnimationTrack> tracks_;
  std::vector<AnimationEvent> events_;
};

}  // namespace game

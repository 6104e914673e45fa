/*
 * Provides the actor and helpers that animation tests share. Stage starts an app with the given
 * assets, spawns "actor.yaml" and looks up its components; tests then pass frames and read what
 * the clips and events did to the Puppet. Its fields show animated values, and its notes show the
 * order of events.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "tests/engine/test_app.h"

namespace game {

/// Has a field of each kind, and notes the events that reach it.
class Puppet final : public SceneComponent {
 public:
  // Clips and events refer to these names. The methods differ in their parameter, so that each
  // kind of event argument can be tried: text, none, number, asset or the event itself.
  void Describe(Fields& fields) override {
    fields.Add("a", A);
    fields.Add("b", B);
    fields.Add("tint", Tint);
    fields.Add("isLit", IsLit);
    fields.Add("caption", Caption);
    fields.Add("Note", &Puppet::Note);
    fields.Add("Beep", &Puppet::Beep);
    fields.Add("NoteNumber", &Puppet::NoteNumber);
    fields.Add("NoteAsset", &Puppet::NoteAsset);
    fields.Add("NoteEvent", &Puppet::NoteEvent);
  }
  void OnFieldsAnimated() override {
    // Counted before the callback, so the callback sees its own notice included.
    ++Notices;
    if (OnNotice) OnNotice();
  }

  void Note(const std::string& text) {
    trace_ += (trace_.empty() ? "" : " ") + text;
    if (OnNote) OnNote(text);
  }
  std::string TakeNotes() { return std::exchange(trace_, {}); }

  float A = 0;
  float B = 0;
  Color Tint = WHITE;
  bool IsLit = false;
  std::string Caption;
  int Notices = 0;
  std::function<void()> OnNotice;
  std::function<void(const std::string& text)> OnNote;

 private:
  void Beep() { Note("beep"); }
  void NoteNumber(int number) { Note(std::to_string(number)); }
  void NoteAsset(Ref<TextAsset> asset) { Note(asset->Text); }
  void NoteEvent(const AnimationEvent& event) { Note(fmt::format("at{}", event.Time)); }

  std::string trace_;
};

/// Notes how often this instance was entered.
class CountEntries final : public AnimatorStateBehaviour {
  void OnStateEnter(Animator& animator, size_t layer) override {
    animator.GetComponent<Puppet>()->Note(fmt::format("{}#{}", animator.CurrentStateName(layer), ++count_));
  }

  // Belongs to the instance, so a number above 1 shows that the same behaviour was entered again
  // instead of a new one being made.
  int count_ = 0;
};

inline void RegisterPuppet(AppOptions& options) {
  options.Classes.Register<Puppet>();
  options.Classes.Register<CountEntries>();
}

/// A client with a copy of "actor.yaml".
struct Stage {
  explicit Stage(AssetFiles assets) : Client(assets, RegisterPuppet) {}

  void Pass(double seconds) { Client->Frame(seconds); }
  Transform& Bone(const std::string& name) const { return Actor->FindDescendant(name)->GetTransform(); }

  // The order of these members matters: each is initialized from those above it, so the app has to
  // exist before the actor is spawned, and the actor before its components are looked up. Tests
  // may only use the components their actor has.
  TestApp Client;
  Ref<SceneObject> Actor = Client.Spawn("actor.yaml");
  Ref<Puppet> Doll = Actor->GetComponent<Puppet>();
  Ref<ClipPlayer> Player = Actor->GetComponent<ClipPlayer>();
  Ref<Animator> Machine = Actor->GetComponent<Animator>();
};

}  // namespace game

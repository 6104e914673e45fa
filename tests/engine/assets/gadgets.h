// A component and a data asset with every kind of field.
#pragma once

#include <string>
#include <vector>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/assets/optional_value.h"
#include "engine/assets/wired_event.h"

namespace game {

struct Palette final : Asset {
  void Describe(Fields& fields) override {
    fields.Add("colors", Colors);
    fields.Add("sample", Sample);
    // Added by name, a method becomes an operation that a wired event can call, as in
    // "colors.yaml.Dim".
    fields.Add("Dim", &Palette::Dim);
  }
  void Dim() { Colors.clear(); }

  std::vector<Color> Colors;
  Ref<SceneObject> Sample;
};

// Lets a reference ask for an interface instead of a component class. The destructor is protected
// and not virtual, so nothing can be deleted through an INamed.
class INamed {
 public:
  virtual std::string Where() const = 0;

 protected:
  ~INamed() = default;
};

class Gadget final : public SceneComponent, public INamed {
 public:
  enum class Side { Left, Right };
  // The names are matched to the values by position, so they must stay in the order of the
  // enumerators, with a blank between them.
  friend constexpr const char* EnumNames(Side) { return "Left Right"; }

  struct Part {
    void Describe(Fields& fields) {
      fields.Add("size", Size);
      fields.Add("side", Facing);
      fields.Add("peer", Peer);
      fields.Add("alpha", Alpha);
    }

    Vector2 Size{1};
    Side Facing = Side::Left;
    Ref<INamed> Peer;
    OptionalValueFloat Alpha;
    // Left out of Describe on purpose: a copy of a live object must have 0 here, whatever the
    // original holds.
    int Undescribed = 0;
  };

  void Describe(Fields& fields) override {
    fields.Add("number", Number);
    fields.Add("caption", Caption);
    fields.Add("main", Main);
    fields.Add("parts", Parts);
    fields.Add("peer", Peer);
    fields.Add("palette", Colors);
    fields.Add("onClick", Clicked);
    fields.Add("onSlide", Slid);
    // Operations with no parameter, a number and a reference, so that events can be wired to each
    // form.
    fields.Add("Double", &Gadget::Double);
    fields.Add("Add", &Gadget::Add);
    fields.Add("Follow", &Gadget::Follow);
  }
  std::string Where() const override { return Owner().Path(); }
  void Double() { Number *= 2; }
  void Add(int amount) { Number += amount; }
  void Follow(const Ref<Gadget>& peer) { Peer = peer; }

  int Number = 0;
  Term Caption;
  Part Main;
  std::vector<Part> Parts;
  Ref<Gadget> Peer;
  Ref<Palette> Colors;
  WiredEvent<> Clicked;
  // Passes its number on to operations that are wired without an argument of their own.
  WiredEvent<int> Slid;
};

inline void RegisterGadgets(AppOptions& options) {
  options.Classes.Register<Gadget>();
  options.Classes.Register<Palette>();
}

}  // namespace game

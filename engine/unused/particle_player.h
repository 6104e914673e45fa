// Lets animations and wired events switch particle systems by name.
//
//     ParticlePlayer:
//       particles:
//         - {id: dust, particleSystem: Dust}            # its emission is switched on and off
//         - {id: flash, engineParticleSystem: Muzzle}   # it is played and stopped, with those below it
#pragma once

#include <string>
#include <vector>

#include "engine/effects/particle_system.h"

namespace game {

class ParticlePlayer final : public SceneComponent {
 public:
  struct Data {
    void Describe(Fields& fields);
    bool MatchID(const std::string& id) const { return Id == id; }
    void SetEmit(bool value) const;

    std::string Id;
    Ref<ParticleSystem> Switched;
    Ref<ParticleSystem> Played;
  };

  void Describe(Fields& fields) override;

  /// Applies to every entry with that id. There may be none.
  void SetEmit(const std::string& id, bool value);
  void EnableParticle(const std::string& id) { SetEmit(id, true); }
  void DisableParticle(const std::string& id) { SetEmit(id, false); }

 private:
  std::vector<Data> particles_;
};

}  // namespace game

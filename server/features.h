#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "server/request.h"

namespace game::server {

/// All that the game server does for players who are logged in. Each file in server/features/ adds its part to this.
struct Features {
  /// Gets the request's body unparsed.
  struct Handler {
    std::function<void(Request&, std::string body)> Run;
    size_t MaxSize = 256 << 10;
  };

  std::map<msgtypes::MsgType, Handler> Handlers;
  std::vector<std::function<void(Request&)>> OnRegister;  // give a new account what each player gets only once
  /// Give the account what it lacks, and remove what no longer fits. A new one has nothing else yet, earlier builds may
  /// have given less, and the game data may have changed since.
  std::vector<std::function<void(Request&)>> BeforeLogin;
  /// Push the present state. A repeated request gets it too, after its old answers.
  std::vector<std::function<void(Request&)>> OnLogin;
  std::vector<std::function<void(Request&)>> OnMidnight;  // push what a new day (UTC) brings to those who are playing
  std::vector<std::function<void()>> OnTick;

  template <class Body>
  void Handle(msgtypes::MsgType type, void (*handler)(Request&, const Body&)) {
    Handlers[type].Run = [handler](Request& request, std::string body) {
      handler(request, ParseUntrusted<Body>(body));
    };
  }

  /// For a feature that keeps state in memory.
  template <class Feature, class Body>
  void Handle(msgtypes::MsgType type, std::shared_ptr<Feature> feature,
              void (Feature::*handler)(Request&, const Body&)) {
    Handlers[type].Run = [feature = std::move(feature), handler](Request& request, std::string body) {
      (*feature.*handler)(request, ParseUntrusted<Body>(body));
    };
  }
};

/// Adds all features. They create their own tables.
void AddFeatures(Features& features, GameServer& server);

}  // namespace game::server

#pragma once

#include <google/protobuf/any.pb.h>

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "client/flow/flow_behaviour.h"

namespace game {

/// The behaviours that a flow can name.
class FlowBehaviours {
 public:
  template <class Behaviour>
  void Add() {
    factories_[Behaviour::Settings::descriptor()->full_name()] = [](const std::string& settings) {
      Owned<Behaviour> behaviour = MakeOwned<Behaviour>();
      if (!behaviour->settings_.ParseFromString(settings)) behaviour.reset();
      return Owned<FlowBehaviour>(std::move(behaviour));
    };
  }

  bool Has(std::string_view messageName) const { return factories_.contains(messageName); }

  /// Null if it holds no message, or one that belongs to no behaviour. Throws if the message is unknown or damaged.
  Owned<FlowBehaviour> Create(const google::protobuf::Any& packed) const;

 private:
  std::map<std::string, Owned<FlowBehaviour> (*)(const std::string& settings), std::less<>> factories_;
};

/// The service through which a running flow reaches them.
class FlowBehaviourFactory final : public Object, public FlowBehaviours {
 public:
  explicit FlowBehaviourFactory(FlowBehaviours behaviours) : FlowBehaviours(std::move(behaviours)) {}
};

}  // namespace game

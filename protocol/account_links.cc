#include "protocol/account_links.h"

#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"

namespace game {

std::optional<LinkNativeAccountResult> LinkNativeAccountResult::Read(const google::protobuf::Message& message) {
  using google::protobuf::DynamicCastToGenerated;
  if (const auto* google = DynamicCastToGenerated<const dtos::account::LinkGoogleAccountResult>(&message)) {
    return LinkNativeAccountResult(google->result(), ToText(google->result()));
  }
  if (const auto* gameCenter = DynamicCastToGenerated<const dtos::account::LinkGameCenterAccountResult>(&message)) {
    return LinkNativeAccountResult(gameCenter->result(), ToText(gameCenter->result()));
  }
  return std::nullopt;
}

}  // namespace game

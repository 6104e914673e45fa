// The player's name and tags.
#include "protocol/player_names.h"
#include "schemas/protocol/account.pb.h"
#include "server/game_server.h"

namespace game::server {
namespace {

constexpr const char* FALLBACK_NAME = "commander";

// The client generates the first name, so the player can do nothing about a refusal.
void CheckFirstName(Request& request) {
  Account& account = request.Player();
  if (!IsValidName(account.name(), request.Server().Data().game)) account.set_name(FALLBACK_NAME);
}

void ChangeName(Request& request, const dtos::account::Name& wanted) {
  Account& account = request.Player();
  if (const auto reason = CheckNameChange(wanted.name(), account.timesnamechanged(), request.Server().Data().game)) {
    dtos::account::ChangeNameFailed failure;
    failure.set_reason(*reason);
    return request.Answer(msgtypes::ChangeNameFailed, failure);
  }
  account.set_name(wanted.name());
  account.set_timesnamechanged(account.timesnamechanged() + 1);
  dtos::account::NameChanged changed;
  changed.set_name(account.name());
  changed.set_timesnamechanged(account.timesnamechanged());
  request.Answer(msgtypes::NameChanged, changed);
}

void GetSupportTags(Request& request, const dtos::account::StartSupportTagsRequest&) {
  dtos::account::SupportTags tags;
  *tags.mutable_tags() = request.Player().tags();
  request.Answer(msgtypes::SupportTagsCompiled, tags);
}

}  // namespace

void AddProfile(Features& features, GameServer&) {
  features.OnRegister.push_back(CheckFirstName);
  features.Handle(msgtypes::ChangeName, ChangeName);
  features.Handle(msgtypes::SupportTagsRequest, GetSupportTags);
}

}  // namespace game::server

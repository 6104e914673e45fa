// Taking an account to another device, with a code that the player types or with their platform identity.
#include <optional>

#include "base/text.h"
#include "schemas/protocol/account.pb.h"
#include "server/crypto.h"
#include "server/game_server.h"

namespace game::server {
namespace {

using dtos::account::ConnectToExistingGameResult;

// ---- Link codes

// 32 characters that are hard to confuse. With 2^40 codes, even a thousand tries every ten minutes are hopeless.
constexpr std::string_view CODE_ALPHABET = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
constexpr size_t CODE_LENGTH = 8;
constexpr int64_t CODE_SECONDS = 10 * 60;  // how long a code is valid, and how long a wrong guess counts
constexpr int64_t MAX_GUESSES_PER_PLAYER = 5;
// Accounts are free, so a limit for each isn't enough. But a few players who guess mustn't lock out all others behind
// their address.
constexpr int64_t MAX_GUESSES_PER_ADDRESS = 1000;

int64_t NowInSeconds(Request& request) { return ToEpochSeconds(request.Server().Now()); }

void StartDeviceLink(Request& request, const dtos::account::StartDeviceLink&) {
  dtos::account::DeviceLinkToken code;
  code.set_token(request.Server().Dice().Text(CODE_LENGTH, CODE_ALPHABET));
  request.Db().Execute("INSERT OR REPLACE INTO link_codes VALUES (?, ?, ?)",
                       {request.From().PlayerId, Digest(code.token()), NowInSeconds(request) + CODE_SECONDS});
  request.Answer(msgtypes::DeviceLinkingStarted, code);
}

bool HasGuessesLeft(Request& request) {
  // The second condition is for guesses from when the clock was ahead.
  request.Db().Execute("DELETE FROM wrong_guesses WHERE expires <= ?1 OR expires > ?1 + ?2",
                       {NowInSeconds(request), CODE_SECONDS});
  const auto counts = request.Db().Find("SELECT SUM(player = ?), SUM(address = ?) FROM wrong_guesses",
                                        {request.From().PlayerId, request.From().Address});
  return counts->Int64(0) < MAX_GUESSES_PER_PLAYER && counts->Int64(1) < MAX_GUESSES_PER_ADDRESS;
}

/// The account that the code leads to. A code works once.
std::optional<std::string> RedeemCode(Request& request, std::string code) {
  if (!HasGuessesLeft(request)) return std::nullopt;
  for (char& c : code) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
  const auto owner = request.Db().Find("DELETE FROM link_codes WHERE digest = ? AND expires > ? RETURNING player",
                                       {Digest(code), NowInSeconds(request)});
  if (owner) return owner->Text(0);
  request.Db().Execute("INSERT INTO wrong_guesses VALUES (?, ?, ?)",
                       {request.From().PlayerId, request.From().Address, NowInSeconds(request) + CODE_SECONDS});
  return std::nullopt;
}

// ---- Platform identities. No real platform is connected, so only the proofs of the client's stand-in are understood.

struct Identity {
  std::string_view Platform;
  std::string Id;
};

/// The account id in "stand-in:<account id>:<random id>".
std::optional<std::string> ReadStandInProof(Request& request, std::string_view proof) {
  if (!request.Server().Settings().TrustStandIns || proof.size() > 256) return std::nullopt;
  const std::vector<std::string_view> parts = Split(proof, ':');
  if (parts.size() != 3 || parts[0] != "stand-in" || parts[1].empty()) return std::nullopt;
  return std::string(parts[1]);
}

std::optional<Identity> Verify(Request& request, const dtos::account::GoogleAccount& proof) {
  const std::optional<std::string> id = ReadStandInProof(request, proof.authcode());
  if (!id ||
      request.Db().Execute("INSERT OR IGNORE INTO used_auth_codes VALUES (?)", {Digest(proof.authcode())}) == 0) {
    return std::nullopt;
  }
  return Identity{"google", *id};
}

std::optional<Identity> Verify(Request& request, const dtos::account::GameCenterAccount& proof) {
  if (ReadStandInProof(request, proof.signature()) != proof.playerid()) return std::nullopt;
  return Identity{"gamecenter", proof.playerid()};
}

std::optional<std::string> FindLinkedPlayer(Request& request, const Identity& identity) {
  const auto row = request.Db().Find("SELECT player FROM identities WHERE platform = ? AND identity = ?",
                                     {identity.Platform, identity.Id});
  return row ? std::optional(row->Text(0)) : std::nullopt;
}

/// The results of both platforms have these numbers, under different names.
enum class LinkOutcome { Linked = 0, NoProof = 2, InvalidProof = 3, IdentityTaken = 4, AccountTaken = 5 };

template <class Link>
LinkOutcome TryLink(Request& request, const Link& link) {
  if (!link.has_account()) return LinkOutcome::NoProof;
  const std::optional<Identity> identity = Verify(request, link.account());
  if (!identity) return LinkOutcome::InvalidProof;
  if (const std::optional<std::string> owner = FindLinkedPlayer(request, *identity)) {
    return *owner == request.From().PlayerId ? LinkOutcome::Linked : LinkOutcome::IdentityTaken;
  }
  const int added = request.Db().Execute("INSERT OR IGNORE INTO identities VALUES (?, ?, ?)",
                                         {identity->Platform, identity->Id, request.From().PlayerId});
  return added > 0 ? LinkOutcome::Linked : LinkOutcome::AccountTaken;
}

template <class Link, class Result, msgtypes::MsgType RESULT_TYPE>
void LinkIdentity(Request& request, const Link& link) {
  Result result;
  result.set_result(static_cast<typename Result::Code>(TryLink(request, link)));
  request.Answer(RESULT_TYPE, result);
}

// ---- Finding an account by a link code or a platform identity

void ConnectToExistingGame(Request& request, const dtos::account::ConnectToExistingGame& connect) {
  // A wrong code mustn't give GAME_NOT_FOUND: the client would go on to link its platform identity.
  ConnectToExistingGameResult result;
  result.set_result(ConnectToExistingGameResult::INVALID_ID);
  std::optional<std::string> owner;
  if (!connect.devicelinktoken().empty()) {
    owner = RedeemCode(request, connect.devicelinktoken());
  } else if (const auto identity = connect.has_googleaccount() ? Verify(request, connect.googleaccount())
                                                               : Verify(request, connect.gamecenteraccount())) {
    result.set_result(ConnectToExistingGameResult::GAME_NOT_FOUND);
    owner = FindLinkedPlayer(request, *identity);
  }
  if (owner) {
    // For any token but its own, the client asks the player whether to switch to that account.
    const bool isOwn = *owner == request.From().PlayerId;
    result.set_result(ConnectToExistingGameResult::OK);
    result.set_authtoken(isOwn ? request.From().Token : request.Server().AccountTokens().Issue(*owner));
  }
  request.Answer(msgtypes::ConnectToExistingGameResult, result);
}

}  // namespace

void AddAccountLinks(Features& features, GameServer& server) {
  namespace account = dtos::account;
  server.Db().ExecuteScript(
      "CREATE TABLE IF NOT EXISTS link_codes (player TEXT UNIQUE, digest TEXT UNIQUE, expires INTEGER);"
      "CREATE TABLE IF NOT EXISTS wrong_guesses (player TEXT, address TEXT, expires INTEGER);"
      "CREATE TABLE IF NOT EXISTS used_auth_codes (digest TEXT PRIMARY KEY);"
      "CREATE TABLE IF NOT EXISTS identities"
      " (platform TEXT, identity TEXT, player TEXT, UNIQUE (platform, identity), UNIQUE (platform, player))");
  features.Handle(msgtypes::StartDeviceLink, StartDeviceLink);
  features.Handle(msgtypes::ConnectToExistingGame, ConnectToExistingGame);
  features.Handle(
      msgtypes::LinkGoogle,
      LinkIdentity<account::LinkGoogleAccount, account::LinkGoogleAccountResult, msgtypes::LinkGoogleResult>);
  features.Handle(msgtypes::LinkGameCenter,
                  LinkIdentity<account::LinkGameCenterAccount, account::LinkGameCenterAccountResult,
                               msgtypes::LinkGameCenterResult>);
}

}  // namespace game::server

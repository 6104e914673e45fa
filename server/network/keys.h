#pragma once

#include <openssl/types.h>

#include <cstdint>
#include <filesystem>
#include <string>

namespace game::server {

/// A server's secrets. Certificates and keys are in base64.
struct Keys {
  std::string ServerBundle;  // PKCS #12 without a password: a self-signed certificate and its private key
  std::string ClientBundle;  // the same for all clients
  std::string AccessToken;   // names the routing document
};

/// Reads the keys from the file. If there is none, makes new keys and stores them for the owner's eyes only.
Keys LoadOrMakeKeys(const std::filesystem::path& file);

/// Sets a context up for one end of a connection: TLS 1.2 or later, with `ownBundle`, accepting only a peer that has
/// the key of `peerCertificate` (DER in base64).
void SetUpTls(SSL_CTX* context, const std::string& ownBundle, const std::string& peerCertificate);

/// The bundle's certificate, as DER in base64.
std::string GetCertificate(const std::string& bundle);

/// What a client must be configured with to reach a server. The server writes it into its data folder as JSON, with
/// these names in camel case.
struct ClientSettings {
  std::string RoutingHost;  // "http://host:port"
  std::string AccessToken;
  std::string ServerCertificate;  // to pin; DER in base64
  std::string ClientCertificate;  // PKCS #12 without a password, in base64
  uint16_t GamePort = 0;
};

void WriteClientSettings(const std::filesystem::path& file, const ClientSettings& settings);
ClientSettings ReadClientSettings(const std::filesystem::path& file);

}  // namespace game::server

// A bundle is PKCS #12 without a password, in base64: a certificate and its private key.
#pragma once

#include <openssl/types.h>

#include <string>

namespace game {

/// A new key with a self-signed certificate for that name.
std::string MakeBundle(const std::string& name);

/// Sets a context up for one end of a connection: TLS 1.2 or later, with `ownBundle`, accepting only a peer that has
/// the key of `peerCertificate` (DER in base64).
void SetUpTls(SSL_CTX* context, const std::string& ownBundle, const std::string& peerCertificate);

/// The bundle's certificate, as DER in base64.
std::string GetCertificate(const std::string& bundle);

/// The name that a client asks for in its handshake.
void SetServerName(SSL* connection, std::string name);

/// Whether the handshake failed because the peer has another key than the pinned one.
bool HasRejectedPeer(const SSL* connection);

}  // namespace game

#pragma once

// Whether the other side of a TLS connection is the server that was meant: by the key that its address names, or else
// by the authorities that the system trusts. OpenSSL's own types, so that both sides of the network can use it.

#include <string>

#include "Networking/Sockets/ServerAddress.h"

struct ssl_st;
struct x509_st;

namespace Ordovan::Networking {

/// What an address names as its key.
std::string PublicKeyOf(const x509_st& certificate);

/// Before the two sides greet each other.
void ExpectServer(ssl_st& connection, const ServerAddress& server);
/// After that, and before anything is sent.
bool IsExpectedServer(const ssl_st& connection, const ServerAddress& server);

}  // namespace Ordovan::Networking

#include "Networking/Sockets/Native/Trust.h"

#include <array>
#include <memory>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "Base/Errors.h"
#include "Base/Tokens.h"

namespace Ordovan::Networking {

std::string PublicKeyOf(const x509_st& certificate) {
    unsigned char* encoded = nullptr;
    const int size = i2d_X509_PUBKEY(X509_get_X509_PUBKEY(&certificate), &encoded);
    if (size <= 0) {
        throw FormatError("A certificate has no readable key.");
    }
    std::array<std::uint8_t, TokenSize> hash;
    SHA256(encoded, static_cast<std::size_t>(size), hash.data());
    OPENSSL_free(encoded);
    return WriteToken(hash);
}

void ExpectServer(ssl_st& connection, const ServerAddress& server) {
    if (!server.Key.empty()) {
        // No authority knows the certificate that a friend's server made for itself: its key is compared afterwards.
        SSL_set_verify(&connection, SSL_VERIFY_NONE, nullptr);
        return;
    }
    SSL_set_verify(&connection, SSL_VERIFY_PEER, nullptr);
    const bool isNumeric = X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(&connection), server.Host.c_str()) == 1;
    if (!isNumeric && (SSL_set1_host(&connection, server.Host.c_str()) != 1 ||
                       SSL_set_tlsext_host_name(&connection, server.Host.c_str()) != 1)) {
        throw InvalidOperationError("The name of the server can't be checked.");
    }
}

bool IsExpectedServer(const ssl_st& connection, const ServerAddress& server) {
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(SSL_get1_peer_certificate(&connection), X509_free);
    return certificate && (server.Key.empty() ? SSL_get_verify_result(&connection) == X509_V_OK
                                              : PublicKeyOf(*certificate) == server.Key);
}

}  // namespace Ordovan::Networking

#pragma once

// How the server proves who it is: by a key of its own, which its address names, or by a certificate that its owner has
// from an authority.

#include <filesystem>
#include <string>

namespace Ordovan::Server {

struct Certificate {
    /// Files in PEM.
    std::filesystem::path Chain;
    std::filesystem::path Key;
    /// As addresses name it.
    std::string PublicKey;

    /// Made at the first start, and kept in the folder from then on, for nobody else to read.
    static Certificate OwnIn(const std::filesystem::path& folder);
    /// Throws IoError for a file without a certificate.
    static Certificate From(const std::filesystem::path& chain, const std::filesystem::path& key);
};

}  // namespace Ordovan::Server

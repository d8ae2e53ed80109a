#pragma once

// Where a server is, which key it must show, and the secret that lets friends make accounts on it, as one line that
// they are sent:
//
//     friend.example:7717#BwtcZbmpVzMBBGyjYVfqDTIFkdHgK0l4bYlzm3TvYrk.0sYhC3gkY5nXjU8mV1qSxkX2a9cQf7LtW4bRzE6oPdI
//
// Without a key, the system's authorities must vouch for the server's name.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Ordovan::Networking {

struct ServerAddress {
    static constexpr std::uint16_t DefaultPort = 7717;

    /// A name or an IP address, without brackets.
    std::string Host;
    std::uint16_t Port = DefaultPort;
    /// A token that names the server's public key (its SHA-256), or empty.
    std::string Key;
    /// A token, or empty.
    std::string Secret{};

    /// The port may be left out. None for what is no address.
    static std::optional<ServerAddress> Parse(std::string_view text);
    std::string ToString() const;

    bool operator==(const ServerAddress&) const = default;
};

}  // namespace Ordovan::Networking

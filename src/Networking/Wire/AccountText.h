#pragma once

// What a server and its players tell each other about accounts, as JSON.
//
//     send(WriteGrant(grant));                          // the server, after a sign-in
//     const SessionGrant grant = ReadGrant(answer);     // the player

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Secret.h"

namespace Ordovan::Networking {

/// 3 to 24 letters, digits, "_" and "-".
bool IsUsername(std::string_view text);
/// 6 to 128 characters, none of them a control character.
bool IsPassword(std::string_view text);

struct Identity {
    /// 32 hexadecimal digits.
    std::string AccountId;
    /// Who the player is in matches.
    std::int64_t Owner = 0;
    std::string Name;
    std::int64_t Generation = 0;

    bool operator==(const Identity&) const = default;
};

/// What signing in gives: the tokens that prove it from then on. Times are in seconds since 1970.
struct SessionGrant {
    Identity Who;
    SecretText Access;
    SecretText Refresh;
    std::int64_t AccessExpiresAt = 0;
    std::int64_t RefreshExpiresAt = 0;
};

/// A new account, with the codes that are shown once and can replace a forgotten password.
struct NewAccount {
    static constexpr std::size_t CodeCount = 4;

    SessionGrant Session;
    std::vector<SecretText> RecoveryCodes;
};

SecretText WriteIdentity(const Identity& who);
SecretText WriteGrant(const SessionGrant& grant);
SecretText WriteNewAccount(const NewAccount& account);

// All throw FormatError.

SessionGrant ReadGrant(std::string_view text);
NewAccount ReadNewAccount(std::string_view text);

}  // namespace Ordovan::Networking

#pragma once

// What lets one player into one match, once, within half a minute.

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "Base/Ids.h"
#include "Base/Secret.h"

namespace Ordovan::Server {

class Tickets {
public:
    static constexpr std::int64_t ValidSeconds = 30;

    struct Holder {
        std::int64_t Owner = 0;
        Uid Room;
        std::int64_t ExpiresAt = 0;
    };

    /// An earlier one of the same player is worth nothing any more.
    SecretText Issue(const Holder& holder);
    /// Whose it was; none for one that is used, too old or made up.
    std::optional<Holder> Redeem(std::string_view ticket, std::int64_t now);

private:
    /// By the hash of the ticket, so that comparing tells nothing about it.
    std::map<std::string, Holder> holders_;
};

}  // namespace Ordovan::Server

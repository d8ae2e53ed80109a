#include "Server/Rooms/Tickets.h"

#include "Base/Tokens.h"

namespace Ordovan::Server {

SecretText Tickets::Issue(const Holder& holder) {
    std::erase_if(holders_, [&](const auto& entry) { return entry.second.Owner == holder.Owner; });
    SecretText ticket = FreshToken();
    holders_[HashOfToken(ticket.View())] = holder;
    return ticket;
}

std::optional<Tickets::Holder> Tickets::Redeem(std::string_view ticket, std::int64_t now) {
    const auto found = holders_.find(HashOfToken(ticket));
    if (found == holders_.end()) {
        return std::nullopt;
    }
    const Holder holder = found->second;
    holders_.erase(found);
    return now < holder.ExpiresAt ? std::optional(holder) : std::nullopt;
}

}  // namespace Ordovan::Server

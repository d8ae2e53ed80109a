#include "Networking/Sockets/ServerAddress.h"

#include "Base/Text.h"
#include "Base/Tokens.h"

namespace Ordovan::Networking {

namespace {

constexpr std::size_t MaxHostLength = 253;
constexpr std::string_view NameCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-.";
constexpr std::string_view AddressCharacters = "0123456789abcdefABCDEF:.";

bool Holds(std::string_view text, std::string_view characters) {
    return !text.empty() && text.size() <= MaxHostLength &&
           text.find_first_not_of(characters) == std::string_view::npos;
}

}  // namespace

std::optional<ServerAddress> ServerAddress::Parse(std::string_view text) {
    text = Trim(text);
    ServerAddress address;
    if (const std::size_t mark = text.find('#'); mark != std::string_view::npos) {
        const std::string_view tokens = text.substr(mark + 1);
        const std::size_t dot = tokens.find('.');
        const bool hasSecret = dot != std::string_view::npos;
        address.Key = tokens.substr(0, dot);
        address.Secret = hasSecret ? tokens.substr(dot + 1) : "";
        const bool hasNoKey = hasSecret && address.Key.empty();
        if ((!hasNoKey && !IsToken(address.Key)) || (hasSecret && !IsToken(address.Secret))) {
            return std::nullopt;
        }
        text = text.substr(0, mark);
    }
    const bool isBracketed = text.starts_with('[');
    const std::size_t end = isBracketed ? text.find(']') : text.find(':');
    address.Host = text.substr(isBracketed, end - isBracketed);
    const bool isCut = isBracketed && end == std::string_view::npos;
    if (isCut || !Holds(address.Host, isBracketed ? AddressCharacters : NameCharacters)) {
        return std::nullopt;
    }
    text = end == std::string_view::npos ? "" : text.substr(end + isBracketed);
    if (!text.empty()) {
        const auto port = ParseNumber<std::uint16_t>(text.substr(1));
        if (text.front() != ':' || !port || *port == 0) {
            return std::nullopt;
        }
        address.Port = *port;
    }
    return address;
}

std::string ServerAddress::ToString() const {
    const bool needsBrackets = Host.find(':') != std::string::npos;
    std::string text = needsBrackets ? "[" + Host + "]" : Host;
    text += ":" + ToText(Port);
    text += Key.empty() && Secret.empty() ? "" : "#" + Key;
    return Secret.empty() ? text : text + "." + Secret;
}

}  // namespace Ordovan::Networking

#include "UI/Screens/Website.h"

#include "Engine/System/DeviceFacts.h"
#include "Engine/System/OpenLink.h"

namespace Ordovan::UI {

namespace {

/// As a value within an address.
std::string Escape(std::string_view text) {
    constexpr std::string_view Digits = "0123456789ABCDEF";
    constexpr std::string_view Plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    std::string escaped;
    for (const char letter : text) {
        if (Plain.find(letter) != Plain.npos) {
            escaped += letter;
        } else {
            const auto byte = static_cast<unsigned char>(letter);
            escaped += {'%', Digits[byte / 16], Digits[byte % 16]};
        }
    }
    return escaped;
}

}  // namespace

Website::Website() : Website(ORDOVAN_WEBSITE) {}

std::string Website::AddressOf(Page page, std::string_view platform) const {
    if (page == Page::Help) {
        return origin_ + "/help/";
    }
    return origin_ + "/contact/?type=" + (page == Page::Feedback ? "feedback" : "bug") +
           "&v=" + Escape(ORDOVAN_VERSION) + "&platform=" + Escape(platform);
}

void Website::Open(Page page) const {
    Engine::OpenLink(AddressOf(page, Engine::DeviceFacts::Read().Platform));
}

}  // namespace Ordovan::UI

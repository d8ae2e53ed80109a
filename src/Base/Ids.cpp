#include "Base/Ids.h"

#include <charconv>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/RandomStream.h"

namespace Ordovan {

std::string Uid::ToString() const {
    std::string text(32, '0');
    for (int digit = 0; digit < 16; ++digit) {
        text[15 - digit] = "0123456789abcdef"[(High >> (4 * digit)) & 15];
        text[31 - digit] = "0123456789abcdef"[(Low >> (4 * digit)) & 15];
    }
    return text;
}

std::optional<Uid> Uid::Parse(std::string_view text) {
    if (text.size() != 32 || text.find_first_not_of("0123456789abcdef") != std::string_view::npos) {
        return std::nullopt;
    }
    Uid uid;
    std::from_chars(text.data(), text.data() + 16, uid.High, 16);
    std::from_chars(text.data() + 16, text.data() + 32, uid.Low, 16);
    return uid;
}

Uid FreshUid() {
    Uid uid;
    do {
        if (getentropy(&uid, sizeof uid) != 0) {
            throw InvalidOperationError("The system gives no secure random numbers.");
        }
    } while (uid.IsNone());
    return uid;
}

IdSource SeededIds(std::uint32_t seed) {
    return [stream = RandomStream(seed == 0 ? 1 : seed)]() mutable {
        Uid uid;
        uid.High = std::uint64_t{stream.Next()} << 32;
        uid.High |= stream.Next();
        uid.Low = std::uint64_t{stream.Next()} << 32;
        uid.Low |= stream.Next();
        return uid;
    };
}

}  // namespace Ordovan

#include "Networking/Sockets/HttpClient.h"

#include <cmath>
#include <emscripten.h>
#include <vector>

#include "Base/Text.h"
#include "Definitions/ContentRevision.h"

namespace Ordovan::Networking {

struct HttpCall::Desk {
    explicit Desk(int number) : Number(number) {}
    ~Desk() {
        EM_ASM({ Module.connections.close($0); }, Number);
    }

    int Number;
};

std::optional<HttpAnswer> HttpCall::Take() {
    if (!desk_) {
        return std::nullopt;
    }
    const int number = desk_->Number;
    const int size = EM_ASM_INT({ return Module.connections.take($0, 0); }, number);
    if (size < 0) {
        return std::nullopt;
    }
    const int status = EM_ASM_INT({ return Module.connections.status($0); }, number);
    const double time = EM_ASM_DOUBLE({ return Module.connections.time($0); }, number);
    std::vector<char, WipingAllocator<char>> body(static_cast<std::size_t>(size));
    if (size > 0) {
        EM_ASM({ Module.connections.take($0, $1); }, number, body.data());
    }
    desk_ = nullptr;

    const std::string_view text(body.data(), body.size());
    if (status == 0) {
        return HttpAnswer{.Failure = HttpFailure::Unreachable};
    }
    if (status < 0 || text.size() > HttpAnswer::MaxBody || !IsValidUtf8(text)) {
        return HttpAnswer{.Failure = HttpFailure::Unusable};
    }
    HttpAnswer answer{.Status = status, .Body = SecretText(text)};
    if (std::isfinite(time)) {
        answer.ServerTime = static_cast<std::int64_t>(time);
    }
    return answer;
}

HttpCall HttpClient::Send(HttpRequest request) {
    const std::string url = "https://" + ServerAddress{server_.Host, server_.Port, {}}.ToString() + request.Path;
    // The browser's texts end with a zero.
    const auto ended = [](const SecretText& text) {
        std::vector<char, WipingAllocator<char>> copy(text.View().begin(), text.View().end());
        copy.push_back('\0');
        return copy;
    };
    const int number = EM_ASM_INT(
        {
            return Module.connections.ask(UTF8ToString($0), $1 ? 'POST' : 'GET', UTF8ToString($2), UTF8ToString($3), $4,
                                          [ UTF8ToString($5), UTF8ToString($6) ]);
        },
        url.c_str(), request.IsPost, ended(CredentialsFor(request, server_)).data(), ended(request.Body).data(),
        static_cast<int>(std::chrono::milliseconds(Patience).count()), VersionHeader, GameVersion().c_str());
    return HttpCall(std::make_shared<HttpCall::Desk>(number));
}

}  // namespace Ordovan::Networking

#include "Server/Server.h"

#include <algorithm>
#include <iterator>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Log.h"

namespace Ordovan::Server {

using namespace Networking;

namespace {

constexpr std::chrono::milliseconds StepPeriod{50};
/// Until awards that could not be kept are tried again.
constexpr std::chrono::seconds AwardPause{5};
/// Until whoever was removed notices.
constexpr std::chrono::seconds GuestListPeriod{2};

/// Beside the accounts, for whoever looks after them while the server runs.
constexpr const char* AddressFile = "address";

const std::filesystem::path& Made(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    return folder;
}

}  // namespace

ServerAddress LastAddress(const std::filesystem::path& data) {
    const auto text = ReadFile(data / AddressFile, 512);
    const auto address = text ? ServerAddress::Parse(std::string(text->begin(), text->end())) : std::nullopt;
    if (!address) {
        throw IoError("Start the server once more first: it then knows the line for friends.");
    }
    return *address;
}

Server::Server(const ServerOptions& options)
    : certificate_(options.Certificate ? *options.Certificate : Certificate::OwnIn(Made(options.Data))),
      allowances_(options.Limits),
      accounts_(Made(options.Data)),
      worker_(loop_),
      rooms_(worker_, options.Patience,
             [this](const Match::MatchStamp& match, std::int64_t owner, Match::OnlineMatchFacts facts) {
                 facts.PvpEnabled = true;
                 KeepAward({match, owner, facts});
             }),
      routes_(options.Data, options.Pages, accounts_, worker_, allowances_, rooms_),
      listener_(loop_, options.Port, certificate_, allowances_,
                {.Asked = [this](WebRequest request,
                                 Listener::Respond respond) { routes_.Answer(std::move(request), std::move(respond)); },
                 .Connected = [this](const std::shared_ptr<WebSocket>& socket) { Welcome(socket); }}) {
    const std::string address = ServerAddress{Listener::Host(), listener_.Port(), certificate_.PublicKey}.ToString();
    WriteFileDurably(options.Data / AddressFile, std::vector<std::uint8_t>(address.begin(), address.end()));

    loop_.Every(StepPeriod, [this] { Step(); });
    loop_.Every(AwardPause, [this] {
        for (const Award& award : std::exchange(owed_, {})) {
            KeepAward(award);
        }
    });
    loop_.Every(GuestListPeriod, [this] { DismissTheRemoved(); });
}

ServerAddress Server::Address() {
    return {Listener::Host(), listener_.Port(), certificate_.PublicKey, std::string(accounts_.Secret().View())};
}

void Server::EndSoon() {
    rooms_.Close();
    if (std::exchange(isEnding_, true)) {
        End();
    } else if (rooms_.MatchCount() > 0) {
        Log::Information("OV Server", "The server ends when the running matches are over. Ctrl+C again ends it now.");
    }
}

void Server::Welcome(const std::shared_ptr<WebSocket>& socket) {
    socket->Listen({.Received =
                        [this, player = std::weak_ptr(socket)](const SocketMessage& message) {
                            const auto door = player.lock();
                            try {
                                const Json json = Json::Read(message.Bytes, 128);
                                json.Expect({"ticket"}, {"sessionId"});
                                const Json* session = json.Find("sessionId");
                                if (!rooms_.Admit(json["ticket"].Text(43), door, session ? session->Text(32) : "")) {
                                    door->Close("ticket");
                                }
                            } catch (const FormatError&) {
                                door->Close("protocol");
                            }
                        },
                    .Closed = {}});
}

void Server::DismissTheRemoved() {
    worker_.Run([this] { return accounts_.Accounts(); },
                [this](const std::optional<std::vector<Identity>>& accounts) {
                    if (accounts) {
                        std::set<std::int64_t> owners;
                        std::ranges::transform(*accounts, std::inserter(owners, owners.end()), &Identity::Owner);
                        rooms_.KeepOnly(owners);
                    }
                });
}

void Server::KeepAward(const Award& award) {
    worker_.Run([this, award] { return accounts_.Award(award.Match, award.Owner, award.Facts), true; },
                [this, award](std::optional<bool> isKept) {
                    if (!isKept) {
                        owed_.push_back(award);
                    }
                });
}

void Server::Step() {
    const auto now = std::chrono::steady_clock::now();
    rooms_.Advance(std::chrono::duration<double>(now - std::exchange(lastStep_, now)).count());
    if (isEnding_ && rooms_.MatchCount() == 0) {
        End();
    }
}

}  // namespace Ordovan::Server

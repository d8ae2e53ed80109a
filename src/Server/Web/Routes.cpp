#include "Server/Web/Routes.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Definitions/ContentRevision.h"
#include "Networking/Wire/ProgressText.h"
#include "Networking/Wire/RoomText.h"
#include "Server/Web/Refusal.h"

namespace Ordovan::Server {

using namespace Networking;

namespace {

constexpr std::size_t MaxBody = 4096;
constexpr std::size_t MaxReport = 16'384;
constexpr std::string_view ReportPath = "/v1/telemetry";

WebAnswer Text(std::string text, int status = 200) {
    return {.Status = status, .Body = SecretText::Take(text)};
}

SecretText Secret(const Json& body, std::string_view key) {
    return SecretText(body[key].Text(512));
}

std::string Username(const Json& body) {
    const std::string_view name = body["username"].Text(24);
    if (!IsUsername(name)) {
        throw FormatError("This is no name for a player.");
    }
    return std::string(name);
}

SecretText NewPassword(const Json& body, std::string_view key) {
    SecretText password = Secret(body, key);
    if (!IsPassword(password.View())) {
        throw FormatError("This is no password.");
    }
    return password;
}

}  // namespace

const std::vector<Routes::Route> Routes::Table{
    {"/v1/accounts", true, For::SignIn, &Routes::Register},
    {"/v1/sessions", true, For::SignIn, &Routes::SignIn},
    {"/v1/sessions/refresh", true, For::Everybody, &Routes::Refresh},
    {"/v1/sessions/logout", true, For::Players, &Routes::SignOut},
    {"/v1/me", false, For::Players, &Routes::TellWho},
    {"/v1/recovery/redeem", true, For::SignIn, &Routes::Recover},
    {"/v1/account/delete", true, For::Players, &Routes::Delete},

    {"/v1/matches/rooms", true, For::Players, &Routes::OpenRoom},
    {"/v1/matches/rooms/join", true, For::Players, &Routes::JoinRoom},
    {"/v1/matches/room", false, For::Players, &Routes::TellRoom},
    {"/v1/matches/room/ready", true, For::Players, &Routes::SetReady},
    {"/v1/matches/room/start", true, For::Players, &Routes::StartMatch},
    {"/v1/matches/room/ticket", true, For::Players, &Routes::GiveTicket},
    {"/v1/matches/room/leave", true, For::Players, &Routes::LeaveRoom},

    {"/v1/profile", false, For::Players, &Routes::TellProfile},
    {"/v1/leaderboard?page=1", false, For::Players, &Routes::TellBoard},
    {"/v1/leaderboard?page=2", false, For::Players, &Routes::TellBoard},
    {ReportPath, true, For::Everybody, &Routes::KeepReport},
};

Routes::Routes(const std::filesystem::path& folder, const std::filesystem::path& pages, AccountStore& accounts,
               Worker& worker, Allowances& allowances, RoomRegistry& rooms)
    : pages_(pages),
      reports_(std::make_shared<Reports>(folder)),
      accounts_(accounts),
      quick_(folder),
      worker_(worker),
      allowances_(allowances),
      rooms_(rooms) {}

void Routes::Answer(WebRequest request, Listener::Respond respond) {
    const auto route = std::ranges::find_if(
        Table, [&](const Route& each) { return each.Path == request.Path && each.IsPost == request.IsPost; });
    if (route == Table.end()) {
        const Page* page = request.IsPost ? nullptr : pages_.Find(request.Path.substr(0, request.Path.find('?')));
        respond(page ? WebAnswer{.Status = 200, .File = page} : WebAnswer{.Status = 404});
        return;
    }
    Call call{std::move(request), {}, {}, std::move(respond)};
    const auto refuse = [&](int status) { call.Respond({.Status = status}); };
    try {
        Take(*route, call);
    } catch (const Refusal& refusal) {
        refuse(refusal.Status());
    } catch (const FormatError&) {
        refuse(400);
    } catch (...) {
        faults_.RecordCurrent("request");
        refuse(503);
    }
}

void Routes::Take(const Route& route, Call& call) {
    const std::string_view body = call.Request.Body.View();
    if (!body.empty()) {
        call.Body = Json::Read(body, route.Path == ReportPath ? MaxReport : MaxBody);
    }
    if (route.Whom == For::Players) {
        auto who = quick_.Find(call.Request.Token.View());
        if (!who) {
            throw Refusal(401);
        }
        call.Who = *std::move(who);
        allowances_.Befriend(call.Request.Address);
        if (const Json* room = body.empty() ? nullptr : call.Body.Find("roomId")) {
            // On another device, they may have gone on to the next one.
            rooms_.Expect(call.Who.Owner, room->Text(32));
        }
    }
    if (route.Whom == For::SignIn) {
        // Passwords take the worker's time, and must not keep those who play from theirs.
        if (worker_.IsBusy()) {
            throw Refusal(503);
        }
        if (!allowances_.TrySignIn(call.Request.Address)) {
            throw Refusal(429);
        }
    }
    (this->*route.Take)(call);
}

template <typename Work>
void Routes::Later(Call& call, Work work) {
    auto place = allowances_.TryWait(call.Request.Address);
    if (!place) {
        throw Refusal(503);
    }
    worker_.Run(std::move(work), [respond = call.Respond, place = *std::move(place)](std::optional<WebAnswer> answer) {
        respond(answer ? *std::move(answer) : WebAnswer{.Status = 503});
    });
}

void Routes::Register(Call& call) {
    call.Body.Expect({"username", "password"});
    if (!quick_.IsSecret(call.Request.Secret.View())) {
        throw Refusal(403);
    }
    Later(call, [&accounts = accounts_, name = Username(call.Body), password = NewPassword(call.Body, "password")] {
        const auto result = accounts.Register(name, password.View());
        if (const auto* refusal = std::get_if<AccountRefusal>(&result)) {
            return WebAnswer{.Status = *refusal == AccountRefusal::NameIsTaken ? 409 : 503};
        }
        return WebAnswer{.Status = 201, .Body = WriteNewAccount(std::get<NewAccount>(result))};
    });
}

void Routes::SignIn(Call& call) {
    call.Body.Expect({"username", "password"});
    Later(call, [&accounts = accounts_, name = Username(call.Body), password = Secret(call.Body, "password")] {
        const auto session = accounts.SignIn(name, password.View());
        return session ? WebAnswer{.Status = 200, .Body = WriteGrant(*session)} : WebAnswer{.Status = 401};
    });
}

void Routes::Refresh(Call& call) {
    call.Body.Expect({"refreshToken"});
    SecretText token = Secret(call.Body, "refreshToken");
    if (!quick_.CanRefresh(token.View())) {
        // Anybody can make one up, and keep the worker from those who sign in.
        throw Refusal(401);
    }
    Later(call, [&accounts = accounts_, token = std::move(token)] {
        const auto session = accounts.Refresh(token.View());
        return session ? WebAnswer{.Status = 200, .Body = WriteGrant(*session)} : WebAnswer{.Status = 401};
    });
}

void Routes::TellWho(Call& call) {
    call.Respond({.Status = 200, .Body = WriteIdentity(call.Who)});
}

void Routes::SignOut(Call& call) {
    rooms_.SayGoodbye(call.Who.Owner);
    Later(call, [&accounts = accounts_, token = std::move(call.Request.Token)] {
        accounts.SignOut(token.View());
        return WebAnswer();
    });
}

void Routes::Recover(Call& call) {
    call.Body.Expect({"username", "recoveryCode", "newPassword"});
    Later(call, [&accounts = accounts_, name = Username(call.Body), code = Secret(call.Body, "recoveryCode"),
                 password = NewPassword(call.Body, "newPassword")] {
        return WebAnswer{.Status = accounts.Recover(name, code.View(), password.View()) ? 204 : 401};
    });
}

void Routes::Delete(Call& call) {
    call.Body.Expect({"password"});
    if (!allowances_.TrySignIn(call.Request.Address)) {
        throw Refusal(429);
    }
    const std::int64_t owner = call.Who.Owner;
    call.Respond = [this, owner, respond = std::move(call.Respond)](WebAnswer answer) {
        if (answer.Status == 204) {
            rooms_.Leave(owner);
        }
        respond(std::move(answer));
    };
    Later(call, [&accounts = accounts_, owner, password = Secret(call.Body, "password")] {
        return WebAnswer{.Status = accounts.Delete(owner, password.View()) ? 204 : 401};
    });
}

void Routes::OpenRoom(Call& call) {
    call.Body.Expect({"mode"});
    const auto mode = TryParseRoomMode(call.Body["mode"].Text(4));
    if (!mode) {
        throw FormatError("This mode is unknown.");
    }
    // Each version of the game understands at least that it can't read this answer.
    const bool canPlay = call.Request.Version == GameVersion();
    call.Respond({.Status = 201, .Body = canPlay ? WriteNewRoom(rooms_.Open(call.Who, *mode)) : WriteVersion()});
}

void Routes::JoinRoom(Call& call) {
    call.Body.Expect({"inviteCode"});
    const std::string_view invitation = call.Body["inviteCode"].Text(43);
    if (call.Request.Version == GameVersion()) {
        rooms_.Join(call.Who, invitation);
        TellRoom(call);
    } else {
        rooms_.TurnAway(call.Who, invitation);
        call.Respond({.Status = 200, .Body = WriteVersion()});
    }
}

void Routes::TellRoom(Call& call) {
    const std::int64_t owner = call.Who.Owner;
    call.Respond({.Status = 200, .Body = WriteRoom(rooms_.Of(owner), rooms_.InvitationOf(owner))});
}

void Routes::SetReady(Call& call) {
    call.Body.Expect({"ready"}, {"faction", "roomId"});
    const Json* text = call.Body.Find("faction");
    const auto faction = text ? TryParseFaction(text->Text(16)) : Faction::Vanguard;
    if (!faction) {
        throw FormatError("This faction is unknown.");
    }
    rooms_.SetReady(call.Who.Owner, call.Body["ready"].Boolean(), *faction);
    TellRoom(call);
}

void Routes::StartMatch(Call& call) {
    rooms_.Start(call.Who.Owner, [respond = call.Respond](const MatchDescriptor* match) {
        respond(match ? Text(WriteDescriptor(*match)) : WebAnswer{.Status = 503});
    });
}

void Routes::GiveTicket(Call& call) {
    call.Respond({.Status = 200, .Body = WriteTicket(rooms_.GiveTicket(call.Who.Owner))});
}

void Routes::LeaveRoom(Call& call) {
    rooms_.Leave(call.Who.Owner);
    call.Respond({});
}

void Routes::TellProfile(Call& call) {
    call.Respond(Text(WriteProfile(quick_.Profile(call.Who.Owner))));
}

void Routes::TellBoard(Call& call) {
    call.Respond(Text(WriteLeaderboard(quick_.Leaderboard(call.Request.Path.back() - '0'))));
}

void Routes::KeepReport(Call& call) {
    Later(call, [reports = reports_, report = std::move(call.Request.Body), address = call.Request.Address] {
        reports->Keep(report.View(), address);
        return WebAnswer();
    });
}

}  // namespace Ordovan::Server

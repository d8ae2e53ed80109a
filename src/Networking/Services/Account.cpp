#include "Networking/Services/Account.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Base/Tokens.h"
#include "Base/UtcTime.h"

namespace Ordovan::Networking {

namespace {

constexpr double RenewalSeconds = 600;
constexpr double RetrySeconds = 10;
constexpr std::int64_t MaxAccessSeconds = 900;
constexpr std::int64_t MaxRefreshSeconds = 604'800;
/// Clocks and answers take their time.
constexpr std::int64_t Tolerance = 5;

template <typename... Members>
SecretText WriteBody(const Members&... members) {
    return WriteJson<SecretText>([&](JsonWriter& json) { (json.Add(members.first, members.second), ...); });
}

std::string_view TroubleOf(const HttpAnswer& answer) {
    if (const auto trouble = NetworkTroubleOf(answer); !trouble.empty()) {
        return trouble;
    }
    switch (answer.Status) {
        case 401:
            return "account_refused";
        case 403:
            return "account_uninvited";
        case 409:
            return "account_taken";
        case 429:
            return "account_tooOften";
        case 503:
            return "account_full";
        default:
            return "account_failed";
    }
}

}  // namespace

std::string_view NetworkTroubleOf(const HttpAnswer& answer) {
    switch (answer.Failure) {
        case HttpFailure::Unreachable:
            return "online_unreachable";
        case HttpFailure::Untrusted:
            return "online_untrusted";
        case HttpFailure::Unusable:
            return "room_rejected";
        default:
            return {};
    }
}

std::int64_t TimeOf(const HttpAnswer& answer) {
    return answer.ServerTime.value_or(UtcNow());
}

void Account::Register(std::string_view name, SecretText password) {
    if (Check(name, password)) {
        Send("/v1/accounts", WriteBody(std::pair("username", name), std::pair("password", password.View())),
             {201, [this](const HttpAnswer& answer) {
                  NewAccount made = ReadNewAccount(answer.Body.View());
                  Accept(std::move(made.Session), answer);
                  codes_ = std::move(made.RecoveryCodes);
              }});
    }
}

void Account::SignIn(std::string_view name, SecretText password) {
    if (Check(name, password)) {
        Send("/v1/sessions", WriteBody(std::pair("username", name), std::pair("password", password.View())),
             {200, [this](const HttpAnswer& answer) { Accept(ReadGrant(answer.Body.View()), answer); }});
    }
}

void Account::Recover(std::string_view name, SecretText code, SecretText newPassword) {
    if (!Check(name, newPassword)) {
        return;
    }
    const std::string_view token = Trim(code.View());
    if (!IsToken(token)) {
        Refuse("account_badCode");
        return;
    }
    Send("/v1/recovery/redeem",
         WriteBody(std::pair("username", name), std::pair("recoveryCode", token),
                   std::pair("newPassword", newPassword.View())),
         {204, [this](const HttpAnswer&) { End(State::Recovered); }});
}

void Account::Delete(SecretText password) {
    if (!IsSignedIn()) {
        Refuse("account_signInAgain");
    } else if (IsPassword(password.View()) || Refuse("account_badPassword")) {
        Send("/v1/account/delete", WriteBody(std::pair("password", password.View())),
             {204, [this](const HttpAnswer&) { End(State::Deleted); }}, true);
    }
}

void Account::SignOut() {
    if (IsBusy()) {
        return;
    }
    trouble_ = {};
    if (grant_) {
        // The player is out whatever the server answers.
        Ask("/v1/sessions/logout", "");
        End(State::SignedOut);
    }
}

bool Account::Check(std::string_view& name, const SecretText& password) {
    name = Trim(name);
    constexpr std::size_t shortest = 3;
    constexpr std::size_t longest = 24;
    const bool hasLength = name.size() >= shortest && name.size() <= longest;
    return (hasLength || Refuse("account_badName")) && (IsUsername(name) || Refuse("account_badLetter")) &&
           (IsPassword(password.View()) || Refuse("account_badPassword"));
}

bool Account::Refuse(std::string_view trouble) {
    if (!IsBusy()) {
        trouble_ = trouble;
    }
    return false;
}

void Account::Send(std::string path, SecretText body, Wish wish, bool inMyName) {
    if (IsBusy()) {
        return;
    }
    trouble_ = {};
    wish_ = std::move(wish);
    call_ = http_.Send({.Path = std::move(path),
                        .IsPost = true,
                        .Token = inMyName ? grant_->Access.Copy() : SecretText(),
                        .Body = std::move(body)});
}

HttpCall Account::Ask(std::string path, std::optional<std::string> body) const {
    return http_.Send({.Path = std::move(path),
                       .IsPost = body.has_value(),
                       .Token = grant_->Access.Copy(),
                       .Body = SecretText(body.value_or(std::string()))});
}

std::optional<HttpAnswer> Account::Take(HttpCall& asked) {
    auto answer = asked.Take();
    if (answer && answer->Status == 401) {
        // After a long sleep, it may only need to be renewed.
        renewAt_ = now_;
    }
    return answer;
}

void Account::Cancel() {
    if (IsBusy() && !IsSignedIn()) {
        state_ = State::Canceled;
    }
    call_ = {};
    trouble_ = {};
}

void Account::Update(double now) {
    now_ = now;
    if (const auto answer = call_.Take()) {
        Finish(*answer);
    }
    if (const auto answer = renewal_.Take()) {
        TakeRenewal(*answer);
    }
    if (!grant_) {
        return;
    }
    if (now >= refreshEndsAt_) {
        End(State::Expired);
    } else if (now >= renewAt_ && !renewal_.IsOpen()) {
        Renew();
    }
}

void Account::Finish(const HttpAnswer& answer) {
    if (answer.Failure == HttpFailure::Untrusted && http_.Server().Key.empty()) {
        // Only the whole line says how to know a server for which nobody else vouches.
        trouble_ = "account_cutServer";
        return;
    }
    if (answer.Failure != HttpFailure::None || answer.Status != wish_.Expected) {
        trouble_ = TroubleOf(answer);
        return;
    }
    try {
        wish_.Fulfil(answer);
    } catch (const FormatError&) {
        trouble_ = "account_unverified";
    }
}

void Account::Accept(SessionGrant grant, const HttpAnswer& answer) {
    const std::int64_t now = TimeOf(answer);
    const std::int64_t access = grant.AccessExpiresAt - now;
    const std::int64_t refresh = grant.RefreshExpiresAt - now;
    if (access <= 0 || access > MaxAccessSeconds + Tolerance || refresh > MaxRefreshSeconds + Tolerance) {
        throw FormatError("The session's times can't be.");
    }
    if (!grant_ || grant_->Who.Owner != grant.Who.Owner) {
        ++session_;
    }
    grant_ = std::move(grant);
    refreshEndsAt_ = now_ + static_cast<double>(std::min(refresh, MaxRefreshSeconds));
    renewAt_ = now_ + std::min(RenewalSeconds, static_cast<double>(access) / 2);
    state_ = State::SignedIn;
}

void Account::End(State state) {
    ++session_;
    grant_.reset();
    codes_.clear();
    renewal_ = {};
    state_ = state;
}

void Account::Renew() {
    renewAt_ = now_ + RetrySeconds;
    renewal_ = http_.Send({.Path = "/v1/sessions/refresh",
                           .IsPost = true,
                           .Body = WriteBody(std::pair("refreshToken", grant_->Refresh.View()))});
}

void Account::TakeRenewal(const HttpAnswer& answer) {
    // A server that can't be reached just now ends no session: it is asked again, until the session's own time is up.
    if (answer.Failure != HttpFailure::None || answer.Status == 429 || answer.Status >= 500) {
        return;
    }
    try {
        SessionGrant grant = answer.Status == 200 ? ReadGrant(answer.Body.View()) : SessionGrant();
        if (grant.Who.AccountId == grant_->Who.AccountId && grant.Who.Generation == grant_->Who.Generation) {
            Accept(std::move(grant), answer);
            return;
        }
    } catch (const FormatError&) {
    }
    End(State::Dismissed);
}

}  // namespace Ordovan::Networking

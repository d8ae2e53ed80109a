#include "Networking/Wire/AccountText.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Ids.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Base/Tokens.h"
#include "Base/UtcTime.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

namespace {

constexpr std::size_t MaxText = 16'384;
constexpr std::size_t MaxTimeLength = 40;

void Add(JsonWriter& json, const Identity& who) {
    json.Add("accountId", who.AccountId)
        .Add("ownerId", who.Owner)
        .Add("username", who.Name)
        .Add("generation", who.Generation);
}

void Add(JsonWriter& json, const SessionGrant& grant) {
    json.AddObject("account", [&] { Add(json, grant.Who); })
        .Add("accessToken", grant.Access.View())
        .Add("refreshToken", grant.Refresh.View())
        .Add("accessExpiresAt", WriteUtcTime(grant.AccessExpiresAt))
        .Add("refreshExpiresAt", WriteUtcTime(grant.RefreshExpiresAt));
}

Identity Read(const Json& json, Identity) {
    json.Expect({"accountId", "ownerId", "username", "generation"});
    Identity who{std::string(json["accountId"].Text(32)), json["ownerId"].Integer(1),
                 std::string(json["username"].Text(24)), json["generation"].Integer(1)};
    RequireSound(Uid::Parse(who.AccountId) && IsUsername(who.Name));
    return who;
}

std::int64_t ReadTime(const Json& json) {
    const auto time = ReadUtcTime(json.Text(MaxTimeLength));
    RequireSound(time.has_value());
    return *time;
}

SessionGrant Read(const Json& json, SessionGrant) {
    json.Expect({"account", "accessToken", "refreshToken", "accessExpiresAt", "refreshExpiresAt"});
    SessionGrant grant{.Who = Read(json["account"], Identity{}),
                       .Access = ReadToken(json["accessToken"]),
                       .Refresh = ReadToken(json["refreshToken"]),
                       .AccessExpiresAt = ReadTime(json["accessExpiresAt"]),
                       .RefreshExpiresAt = ReadTime(json["refreshExpiresAt"])};
    RequireSound(grant.Access.View() != grant.Refresh.View() && grant.RefreshExpiresAt >= grant.AccessExpiresAt);
    return grant;
}

}  // namespace

bool IsUsername(std::string_view text) {
    return text.size() >= 3 && text.size() <= 24 && std::ranges::all_of(text, [](char c) {
               return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
                      c == '-';
           });
}

bool IsPassword(std::string_view text) {
    constexpr std::size_t MaxBytes = 512;
    const std::size_t length = Utf16Length(text);
    if (length < 6 || length > 128 || text.size() > MaxBytes) {
        return false;
    }
    for (std::size_t at = 0; at < text.size();) {
        const auto character = DecodeUtf8(text, at);
        if (!character || IsControlCharacter(*character)) {
            return false;
        }
    }
    return true;
}

SecretText ReadToken(const Json& json) {
    const std::string_view token = json.Text(43);
    RequireSound(IsToken(token));
    return SecretText(token);
}

SecretText WriteIdentity(const Identity& who) {
    return WriteJson<SecretText>([&](JsonWriter& json) { Add(json, who); });
}

SecretText WriteGrant(const SessionGrant& grant) {
    return WriteJson<SecretText>([&](JsonWriter& json) { Add(json, grant); });
}

SecretText WriteNewAccount(const NewAccount& account) {
    std::vector<std::string_view> codes;
    for (const SecretText& code : account.RecoveryCodes) {
        codes.push_back(code.View());
    }
    return WriteJson<SecretText>([&](JsonWriter& json) {
        json.AddObject("session", [&] { Add(json, account.Session); }).Add("recoveryCodes", codes);
    });
}

SessionGrant ReadGrant(std::string_view text) {
    return Read(Json::Read(text, MaxText), SessionGrant{});
}

NewAccount ReadNewAccount(std::string_view text) {
    const Json json = Json::Read(text, MaxText);
    json.Expect({"session", "recoveryCodes"});
    NewAccount account{.Session = Read(json["session"], SessionGrant{}), .RecoveryCodes = {}};
    for (const Json& code : json["recoveryCodes"].Items(NewAccount::CodeCount)) {
        SecretText read = ReadToken(code);
        RequireSound(std::ranges::find(account.RecoveryCodes, read.View(), &SecretText::View) ==
                     account.RecoveryCodes.end());
        account.RecoveryCodes.push_back(std::move(read));
    }
    RequireSound(account.RecoveryCodes.size() == NewAccount::CodeCount);
    return account;
}

}  // namespace Ordovan::Networking

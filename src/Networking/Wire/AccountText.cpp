#include "Networking/Wire/AccountText.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "Base/Ids.h"
#include "Base/Text.h"
#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

namespace {

constexpr std::size_t MaxText = 16'384;

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Identity>& who) {
    auto& [accountId, owner, name, generation] = who;
    fields.Text("accountId", accountId, 32);
    fields.Id("ownerId", owner);
    fields.Text("username", name, 24);
    fields.Id("generation", generation);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, SessionGrant>& grant) {
    auto& [who, access, refresh, accessExpiresAt, refreshExpiresAt] = grant;
    fields.Object("account", [&](JsonFields<W>& inner) { Describe(inner, who); });
    fields.Token("accessToken", access);
    fields.Token("refreshToken", refresh);
    fields.Time("accessExpiresAt", accessExpiresAt);
    fields.Time("refreshExpiresAt", refreshExpiresAt);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, NewAccount>& account) {
    fields.Object("session", [&](JsonFields<W>& inner) { Describe(inner, account.Session); });
    fields.Tokens("recoveryCodes", account.RecoveryCodes, NewAccount::CodeCount);
}

void Check(const SessionGrant& grant) {
    RequireSound(Uid::Parse(grant.Who.AccountId) && IsUsername(grant.Who.Name) &&
                 grant.Access.View() != grant.Refresh.View() && grant.RefreshExpiresAt >= grant.AccessExpiresAt);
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

SecretText WriteIdentity(const Identity& who) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, who); });
}

SecretText WriteGrant(const SessionGrant& grant) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, grant); });
}

SecretText WriteNewAccount(const NewAccount& account) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, account); });
}

SessionGrant ReadGrant(std::string_view text) {
    SessionGrant grant;
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, grant); });
    Check(grant);
    return grant;
}

NewAccount ReadNewAccount(std::string_view text) {
    NewAccount account;
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, account); });
    Check(account.Session);
    std::set<std::string_view> codes;
    std::ranges::transform(account.RecoveryCodes, std::inserter(codes, codes.end()), &SecretText::View);
    RequireSound(codes.size() == NewAccount::CodeCount);
    return account;
}

}  // namespace Ordovan::Networking

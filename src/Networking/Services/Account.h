#pragma once

// The player's account on a server. They sign in anew after each start of the game: nothing of it is ever stored.
//
//     account.SignIn(name, SecretText::Take(password));
//     ...once a frame:
//     account.Update(now);
//     if (account.IsSignedIn()) Greet(account.Who().Name);

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Networking/Sockets/HttpClient.h"
#include "Networking/Wire/AccountText.h"

namespace Ordovan::Networking {

/// What time the server has, in seconds since 1970: its answer tells, else the device's own clock.
std::int64_t TimeOf(const HttpAnswer& answer);
/// The text on why the server has not answered; empty when it has.
std::string_view NetworkTroubleOf(const HttpAnswer& answer);

class Account {
public:
    /// Dismissed: by the server, since a new password was set elsewhere or the account removed.
    enum class State { Guest, SignedIn, Expired, Dismissed, SignedOut, Recovered, Deleted, Canceled };
    friend constexpr State LastOf(State) { return State::Canceled; }

    explicit Account(HttpClient& http) : http_(http) {}
    Account(const Account&) = delete;
    Account& operator=(const Account&) = delete;

    // One at a time: while IsBusy, these do nothing. What is refused leaves everything as it was.

    void Register(std::string_view name, SecretText password);
    void SignIn(std::string_view name, SecretText password);
    /// Sets a new password; the player signs in with it afterwards.
    void Recover(std::string_view name, SecretText code, SecretText newPassword);
    /// For good.
    void Delete(SecretText password);
    void SignOut();
    /// The player no longer waits for what they asked. It ends no session.
    void Cancel();

    /// Takes answers, and renews the session in time. `now` in seconds, on a clock that never jumps.
    void Update(double now);

    bool IsBusy() const { return call_.IsOpen(); }
    bool IsSignedIn() const { return state_ == State::SignedIn; }
    State Now() const { return state_; }
    /// Another number for each session: whoever holds something of an earlier one lets go of it.
    int Session() const { return session_; }
    /// Only while signed in.
    const Identity& Who() const { return grant_->Who; }
    /// The text on why the last wish failed; empty when it didn't.
    std::string_view Trouble() const { return trouble_; }
    /// Of an account just made; once.
    std::vector<SecretText> TakeRecoveryCodes() { return std::exchange(codes_, {}); }

    /// Asks in the player's name; only while signed in. Without a body it only reads.
    HttpCall Ask(std::string path, std::optional<std::string> body = std::nullopt) const;
    /// The answer to such a question, once. Whichever shows first that the server no longer knows the session, the
    /// account then finds out whether it is over.
    std::optional<HttpAnswer> Take(HttpCall& asked);

private:
    /// What an answer of this status means.
    struct Wish {
        int Expected = 0;
        std::function<void(const HttpAnswer&)> Fulfil;
    };

    void Send(std::string path, SecretText body, Wish wish, bool inMyName = false);
    /// Whether both can be sent. Blanks around the name go: phones add one to each word.
    bool Check(std::string_view& name, const SecretText& password);
    bool Refuse(std::string_view trouble);
    void Finish(const HttpAnswer& answer);
    void Accept(SessionGrant grant, const HttpAnswer& answer);
    void End(State state);
    void Renew();
    void TakeRenewal(const HttpAnswer& answer);

    HttpClient& http_;
    HttpCall call_;
    Wish wish_;
    State state_ = State::Guest;
    int session_ = 0;
    std::string_view trouble_;
    std::vector<SecretText> codes_;

    std::optional<SessionGrant> grant_;
    double now_ = 0;
    double refreshEndsAt_ = 0;
    double renewAt_ = 0;
    HttpCall renewal_;
};

}  // namespace Ordovan::Networking

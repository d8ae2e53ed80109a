#pragma once

#include <array>
#include <functional>

#include "Networking/Services/Online.h"
#include "UI/Look/Pieces/ChoiceRow.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::Bootstrap {

/// Where a player names the server that they play on, makes an account there, signs in and out. It opens at once.
///
///     account_.emplace(look, online, lastName, [this] { KeepServer(); });
///     ...each frame: account_->Update();
class AccountWindow {
public:
    /// `name` is the one that the player had last time, if any. `serverChosen` is called once a server was named.
    AccountWindow(const UI::Look& look, Networking::Online& online, std::string_view name,
                  std::function<void()> serverChosen);
    ~AccountWindow();
    AccountWindow(const AccountWindow&) = delete;
    AccountWindow& operator=(const AccountWindow&) = delete;

    /// The page was opened by a friend's link, which names their server, with its secret.
    static bool IsInvited();

    void Update();
    bool IsOpen() const { return window_.IsOpen(); }

private:
    enum class Page { SignIn, Register, Recovery, Account, Deletion, Codes };
    static constexpr std::size_t PageCount = 6;

    /// A page with what is typed there.
    struct Form {
        Engine::Element* Column = nullptr;
        std::vector<Engine::InputField*> Fields{};
        /// As its first button does.
        std::function<void()> Send{};
    };

    Form& FormOf(Page page) { return forms_[static_cast<std::size_t>(page)]; }
    Engine::Element& AddPage(Page page);
    Engine::InputField& AddField(Page page, std::string_view key, int limit, bool isSecret = false);
    /// The page's first button, which Enter presses, too.
    void AddSending(Page page, std::string_view key, const std::function<void()>& send);
    void AddSignIn();
    void AddRegister();
    void AddRecovery();
    void AddAccount();
    void AddDeletion();
    void AddCodes();

    void Show(Page page);
    /// The player wants to see it.
    void TurnTo(Page page);
    /// Whoever finds that they need an account first has typed their name already.
    void TakeNameAlong(Page page);
    /// Else a field that gets the focus would bring up a phone's keyboard, or take the gamepad along.
    bool HasKeyboard() const { return !look_.Touch && !look_.Ui.GamepadInUse(); }
    /// Puts the player where something is still to be typed; false when nothing is.
    bool FocusEmptyField();
    /// Puts the player where they typed what was refused, or where they go on.
    void FocusNeededField();
    /// Enter in a field: on to the next that is empty, or the same as the page's first button.
    void Enter();
    /// What was typed there; nothing of it stays.
    static SecretText Take(Engine::InputField& field);
    void ClearSecrets();
    /// The account on the server that the player has named; null when that is no address.
    Networking::Account* Reach();
    /// What has become of the account.
    void HearNews();
    void ShowCodes();
    void ShowState();
    void Refuse(std::string_view key) { Tell(key, UI::Palette::Bad); }
    void Tell(std::string_view key, Engine::Color tone);

    const UI::Look& look_;
    Networking::Online& online_;
    std::function<void()> serverChosen_;
    UI::Window window_;
    Engine::InputField* server_ = nullptr;
    UI::ChoiceRow* tabs_ = nullptr;
    std::array<Form, PageCount> forms_{};
    std::vector<Engine::InputField*> secrets_;
    Engine::Label* who_ = nullptr;
    Engine::Label* codes_ = nullptr;
    Engine::Label* state_ = nullptr;
    Page page_{};
    /// The player waits to hear what becomes of what they sent.
    bool isSent_ = false;
    /// What the player knows of their account.
    Networking::Account::State known_{};
    /// What the window itself has to say; empty when the account's own state counts.
    std::string_view notice_;
    Engine::Color noticeTone_;
};

}  // namespace Ordovan::Bootstrap

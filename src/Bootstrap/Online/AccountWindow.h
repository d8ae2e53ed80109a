#pragma once

#include <array>
#include <functional>

#include "Networking/Services/Online.h"
#include "UI/Look/Pieces/ChoiceRow.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::Bootstrap {

/// Where a player names the server that they play on, makes an account there, signs in and out. It opens at once.
///
///     account_.emplace(look, online, [this] { KeepServer(); });
///     ...each frame: account_->Update();
class AccountWindow {
public:
    /// `serverChosen` is called once a server was named.
    AccountWindow(const UI::Look& look, Networking::Online& online, std::function<void()> serverChosen);
    ~AccountWindow();
    AccountWindow(const AccountWindow&) = delete;
    AccountWindow& operator=(const AccountWindow&) = delete;

    void Update();
    bool IsOpen() const { return window_.IsOpen(); }
    /// The player is signed in, and has put their recovery codes away.
    bool IsSettled() const { return page_ == Page::Account; }

private:
    enum class Page { SignIn, Register, Recovery, Account, Deletion, Codes };
    static constexpr std::size_t PageCount = 6;

    Engine::Element& AddPage(Page page);
    Engine::InputField& AddField(Page page, std::string_view key, int limit, bool isSecret = false);
    void AddSignIn();
    void AddRegister();
    void AddRecovery();
    void AddAccount();
    void AddDeletion();
    void AddCodes();

    void Show(Page page);
    /// What a field holds, which is empty afterwards.
    static SecretText Take(Engine::InputField& field);
    void ClearSecrets();
    /// The account on the server that the player has named; null when that is no address.
    Networking::Account* Reach();
    void Register();
    void ShowCodes();
    void ShowState();
    void Tell(std::string_view key, Engine::Color tone);

    const UI::Look& look_;
    Networking::Online& online_;
    std::function<void()> serverChosen_;
    UI::Window window_;
    Engine::InputField* server_ = nullptr;
    UI::ChoiceRow* tabs_ = nullptr;
    std::array<Engine::Element*, PageCount> pages_{};
    std::vector<Engine::InputField*> secrets_;
    /// On the first three pages.
    std::array<Engine::InputField*, 3> names_{};
    Engine::Label* who_ = nullptr;
    Engine::Label* codes_ = nullptr;
    UI::Phrase* state_ = nullptr;
    Page page_{};
    /// What the window itself has to say; empty when the account's own state counts.
    std::string_view notice_;
    Engine::Color noticeTone_;
};

}  // namespace Ordovan::Bootstrap

#include "Bootstrap/Online/AccountWindow.h"

#include <algorithm>
#include <utility>

#include "Base/Enums.h"
#include "Base/Text.h"
#include "Engine/System/Host.h"

namespace Ordovan::Bootstrap {

using namespace Engine;
using Networking::Account;
using UI::Look;
namespace Palette = UI::Palette;
using UI::Type;

namespace {

constexpr int MaxName = 24;
constexpr int MaxPassword = 128;
/// A code, and the blanks that were copied with it.
constexpr int MaxCode = 64;

std::string_view StateText(Account::State state) {
    constexpr EnumTable<Account::State, std::string_view> states{
        {"account_guest", "account_signedIn", "account_expired", "account_dismissed", "account_signedOut",
         "account_recovered", "account_deleted"}};
    return states[state];
}

}  // namespace

AccountWindow::AccountWindow(const Look& look, Networking::Online& online, std::string_view name,
                             std::function<void()> serverChosen)
    : look_(look),
      online_(online),
      serverChosen_(std::move(serverChosen)),
      window_(look, "account_title", 480),
      ownName_(name) {
    Element& body = window_.Body();
    server_ = &look.AddField(body, "account_server");
    server_->SetWrapped(true);
    server_->SetText(online.Server() ? online.Server()->ToString() : "");
    server_->OnSubmit = [this](const std::string&) { Enter(); };
    tabs_ = &UI::ChoiceRow::AddTo(body, look, {"account_tabSignIn", "account_tabRegister"},
                                  [this](int choice) { Show(choice == 0 ? Page::SignIn : Page::Register); });
    AddSignIn();
    AddRegister();
    AddRecovery();
    AddAccount();
    AddDeletion();
    AddCodes();
    state_ = &look.AddPhrase(window_.Foot(), Type::Body, "account_guest");
    window_.OnClose = [this] {
        StopWaiting();
        ClearSecrets();
    };
    FormOf(Page::SignIn).Fields.front()->SetText(name);
    Show(online.IsSignedIn() ? Page::Account : name.empty() ? Page::Register : Page::SignIn);
}

bool AccountWindow::IsInvited() {
    return Host::PageServer().find('#') != std::string::npos;
}

AccountWindow::~AccountWindow() {
    ClearSecrets();
}

Element& AccountWindow::AddPage(Page page) {
    Element& column = look_.AddColumn(window_.Body());
    FormOf(page).Column = &column;
    return column;
}

InputField& AccountWindow::AddField(Page page, std::string_view key, int limit, bool isSecret) {
    Form& form = FormOf(page);
    InputField& field = look_.AddField(*form.Column, key);
    form.Fields.push_back(&field);
    field.SetCharacterLimit(limit);
    field.OnSubmit = [this](const std::string&) { Enter(); };
    if (isSecret) {
        field.SetPassword(true);
        secrets_.push_back(&field);
    }
    return field;
}

void AccountWindow::AddSending(Page page, std::string_view key, const std::function<void()>& send) {
    Form& form = FormOf(page);
    form.Send = [this, send] {
        isSent_ = true;
        send();
    };
    look_.AddButton(*form.Column, key, form.Send, UI::ButtonKind::Primary);
}

void AccountWindow::AddSignIn() {
    Element& page = AddPage(Page::SignIn);
    InputField& name = AddField(Page::SignIn, "account_name", MaxName);
    InputField& password = AddField(Page::SignIn, "account_password", MaxPassword, true);
    AddSending(Page::SignIn, "account_signIn", [this, &name, &password] {
        if (Account* account = Reach()) {
            account->SignIn(name.GetText(), Typed(password));
        }
    });
    look_.AddButton(
        page, "account_useCode", [this] { Show(Page::Recovery); }, UI::ButtonKind::Quiet);
    look_.AddPhrase(page, Type::Caption, "account_offlineNote");
}

void AccountWindow::AddRegister() {
    Element& page = AddPage(Page::Register);
    InputField& name = AddField(Page::Register, "account_newName", MaxName);
    InputField& password = AddField(Page::Register, "account_newPassword", MaxPassword, true);
    InputField& again = AddField(Page::Register, "account_again", MaxPassword, true);
    AddSending(Page::Register, "account_register", [this, &name, &password, &again] {
        if (password.GetText() != again.GetText()) {
            Tell("account_differ", Palette::Bad);
        } else if (Account* account = Reach()) {
            account->Register(name.GetText(), Typed(password));
        }
    });
    look_.AddPhrase(page, Type::Caption, "account_registerNote");
}

void AccountWindow::AddRecovery() {
    Element& page = AddPage(Page::Recovery);
    look_.AddPhrase(page, Type::Body, "account_recoveryNote");
    InputField& name = AddField(Page::Recovery, "account_name", MaxName);
    InputField& code = AddField(Page::Recovery, "account_code", MaxCode, true);
    // It is long, and typed from a piece of paper.
    code.SetPassword(false);
    InputField& password = AddField(Page::Recovery, "account_newPassword", MaxPassword, true);
    AddSending(Page::Recovery, "account_reset", [this, &name, &code, &password] {
        if (Account* account = Reach()) {
            account->Recover(name.GetText(), Typed(code), Typed(password));
        }
    });
    look_.AddButton(
        page, "account_back", [this] { Show(Page::SignIn); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddAccount() {
    Element& page = AddPage(Page::Account);
    who_ = &look_.AddLabel(page, Type::Heading);
    look_.AddPhrase(page, Type::Body, "account_separate");
    look_.AddButton(page, "account_signOut", [this] { online_.Account()->SignOut(); });
    look_.AddButton(
        page, "account_delete", [this] { Show(Page::Deletion); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddDeletion() {
    Element& page = AddPage(Page::Deletion);
    look_.AddPhrase(page, Type::Body, "account_deletionNote");
    InputField& password = AddField(Page::Deletion, "account_currentPassword", MaxPassword, true);
    look_.AddButton(page, "account_confirmDeletion", [this, &password] {
        isSent_ = true;
        online_.Account()->Delete(Typed(password));
    });
    look_.AddButton(
        page, "account_keep", [this] { Show(Page::Account); }, UI::ButtonKind::Primary);
}

void AccountWindow::AddCodes() {
    Element& page = AddPage(Page::Codes);
    look_.AddPhrase(page, Type::Body, "account_codesNote");
    codes_ = &look_.AddLabel(page, Type::Body);
    // Each on one line, also on a phone.
    Engine::TextStyle style = codes_->Style();
    style.Color = UI::Palette::Bright;
    style.SmallestSize = 9;
    codes_->SetStyle(style);
    look_.AddButton(page, "account_copyCodes", [this] {
        const bool isCopied = look_.Ui.Clipboard.Write(codes_->GetText());
        Tell(isCopied ? "account_copied" : "account_notCopied", isCopied ? Palette::Good : Palette::Bad);
    });
    look_.AddButton(
        page, "account_codesSaved", [this] { Show(Page::Account); }, UI::ButtonKind::Primary);
}

bool AccountWindow::FocusEmptyField() {
    std::vector<InputField*> fields{server_};
    const Form& form = FormOf(page_);
    fields.insert(fields.end(), form.Fields.begin(), form.Fields.end());
    const auto empty = std::ranges::find_if(
        fields, [](const InputField* field) { return field->IsVisible() && field->GetText().empty(); });
    if (empty == fields.end()) {
        return false;
    }
    look_.Ui.Focus(**empty);
    return true;
}

void AccountWindow::FocusRefusedField() {
    const std::string_view refusal = notice_.empty() ? online_.Account()->Trouble() : notice_;
    const auto isAbout = [refusal](std::initializer_list<std::string_view> refusals) {
        return std::ranges::find(refusals, refusal) != refusals.end();
    };
    const auto& fields = FormOf(page_).Fields;
    if (isAbout({"account_emptyServer", "account_noServer", "account_cutServer", "account_uninvited"}) &&
        server_->IsVisible()) {
        look_.Ui.Focus(*server_);
    } else if (isAbout({"account_badName", "account_badLetter", "account_taken"})) {
        look_.Ui.Focus(*fields.front());
    } else {
        look_.Ui.Focus(**std::ranges::find_first_of(fields, secrets_));
    }
}

void AccountWindow::Enter() {
    if (const auto& send = FormOf(page_).Send; !FocusEmptyField() && send) {
        send();
    }
}

void AccountWindow::ClearSecrets() {
    for (InputField* field : secrets_) {
        field->SetText("");
    }
    codes_->SetText("");
}

void AccountWindow::StopWaiting() {
    notice_ = {};
    if (Account* account = online_.Account()) {
        account->Cancel();
    }
}

void AccountWindow::Show(Page page) {
    const auto isOutside = [](Page each) { return each <= Page::Recovery; };
    if (isOutside(page) && isOutside(page_)) {
        // Whoever finds that they need an account first has typed everything already. Who has one wants another.
        InputField& name = *FormOf(page).Fields.front();
        const std::string& typed = FormOf(page_).Fields.front()->GetText();
        if (name.GetText().empty() && !(page == Page::Register && typed == ownName_)) {
            name.SetText(typed);
        }
    } else if (page != Page::Codes) {
        ClearSecrets();
    }
    page_ = page;
    StopWaiting();
    for (std::size_t i = 0; i < PageCount; ++i) {
        forms_[i].Column->SetActive(i == static_cast<std::size_t>(page));
    }
    const bool isOut = page == Page::SignIn || page == Page::Register;
    server_->SetActive(isOutside(page) && !IsInvited());
    tabs_->SetActive(isOut);
    tabs_->SetChosen(page == Page::Register ? 1 : 0);
    window_.Open();
    if (HasKeyboard()) {
        FocusEmptyField();
    }
}

Account* AccountWindow::Reach() {
    notice_ = {};
    if (!online_.TrySetServer(server_->GetText())) {
        Tell(server_->GetText().empty() ? "account_emptyServer" : "account_noServer", Palette::Bad);
        return nullptr;
    }
    serverChosen_();
    return online_.Account();
}

void AccountWindow::Tell(std::string_view key, Color tone) {
    notice_ = key;
    noticeTone_ = tone;
}

void AccountWindow::ShowCodes() {
    std::string text;
    for (const SecretText& code : online_.Account()->TakeRecoveryCodes()) {
        text += text.empty() ? "" : "\n";
        text += code.View();
    }
    if (!text.empty()) {
        codes_->SetText(text);
        Show(Page::Codes);
    }
    SecretText::Take(text);
}

void AccountWindow::Update() {
    if (!IsOpen()) {
        return;
    }
    const bool isIn = online_.IsSignedIn();
    if (isIn) {
        ShowCodes();
    }
    const bool isInside = page_ == Page::Account || page_ == Page::Deletion || page_ == Page::Codes;
    if (isIn) {
        ownName_ = online_.Account()->Who().Name;
        who_->SetText(UI::Text("account_who", {ownName_}));
        // For who signs out, to sign in again or make another account.
        FormOf(Page::SignIn).Fields.front()->SetText(ownName_);
        FormOf(Page::Register).Fields.front()->SetText("");
        if (!isInside) {
            Show(Page::Account);
        }
    } else if (isInside) {
        Show(Page::SignIn);
    }
    const Account* account = online_.Account();
    if (const Account::State now = account ? account->Now() : Account::State::Guest;
        std::exchange(shown_, now) != now) {
        if (now == Account::State::Recovered) {
            ClearSecrets();
            Show(Page::SignIn);
        }
    }
    ShowState();
    window_.Fit();
    if (isSent_ && !(account && account->IsBusy())) {
        isSent_ = false;
        const bool isRefused = !notice_.empty() || (account && !account->Trouble().empty());
        if (isRefused && HasKeyboard()) {
            FocusRefusedField();
        }
    }
}

void AccountWindow::ShowState() {
    const Account* account = online_.Account();
    const bool isBusy = account && account->IsBusy();
    for (const Form& form : forms_) {
        form.Column->SetInteractable(!isBusy);
    }
    const auto show = [this](std::string_view key, Color tone) {
        state_->SetKey(key);
        state_->SetColor(tone);
    };
    if (!notice_.empty()) {
        show(notice_, noticeTone_);
    } else if (isBusy) {
        show("account_busy", Palette::Warning);
    } else if (account && !account->Trouble().empty()) {
        show(account->Trouble(), Palette::Bad);
    } else {
        const Account::State now = account ? account->Now() : Account::State::Guest;
        const bool isSurprise = now == Account::State::Expired || now == Account::State::Dismissed;
        show(StateText(now), isSurprise ? Palette::Warning : Palette::Soft);
    }
}

}  // namespace Ordovan::Bootstrap

/*
 * Builds all pages of the account window once and then shows one at a time. A page's button or
 * Enter takes the secrets out of their fields, checks them, and hands them to the account that
 * Reach finds on the named server. The answer comes later: Update, called each frame, compares the
 * account's state with the last one known, turns to the fitting page and writes the line at the
 * foot. What the window itself has to say is kept in a notice, which goes before the account's own
 * state until it is cleared.
 */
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
constexpr int MaxCode = 43;

/// How the account stands.
std::string_view StateText(Account::State state) {
    // A text's place is that of its state, here and in SuccessText: a new state needs an entry at
    // the same place in both.
    constexpr EnumTable<Account::State, std::string_view> states{
        {"account_guest", "account_signedIn", "account_expired", "account_dismissed", "account_signedOut",
         "account_recovered", "account_deleted", "account_canceled"}};
    return states[state];
}

/// That the player has just brought it about; empty for what they haven't.
std::string_view SuccessText(Account::State state) {
    // An empty text leaves the notice empty, so ShowState falls back on StateText. An expired
    // session is thus told as "account_expired".
    constexpr EnumTable<Account::State, std::string_view> successes{
        {"", "account_welcome", "", "", "account_goodbye", "account_resetDone", "account_deleted", ""}};
    return successes[state];
}

}  // namespace

// All pages have to be added before the first Show, which goes through every form's column.
// `known_` starts with the present state, so that HearNews doesn't tell the player what was so
// before the window opened.
AccountWindow::AccountWindow(const Look& look, Networking::Online& online, std::string_view name,
                             std::function<void()> serverChosen)
    : look_(look),
      online_(online),
      serverChosen_(std::move(serverChosen)),
      window_(look, "account_title", 480),
      known_(online.Account() ? online.Account()->Now() : Account::State::Guest) {
    window_.Docks = true;
    Element& body = window_.Body();
    server_ = &look.AddField(body, "account_server");
    server_->SetWrapped(true);
    server_->SetText(online.Server() ? online.Server()->ToString() : "");
    server_->OnSubmit = [this](const std::string&) { Enter(); };
    tabs_ = &UI::ChoiceRow::AddTo(body, look, {"account_tabSignIn", "account_tabRegister"},
                                  [this](int choice) { TurnTo(choice == 0 ? Page::SignIn : Page::Register); });
    AddSignIn();
    AddRegister();
    AddRecovery();
    AddAccount();
    AddDeletion();
    AddCodes();
    state_ = &look.AddLabel(window_.Foot(), Type::Body);
    look.AddButton(window_.Foot(), "account_close", [this] { window_.Close(); });
    window_.OnClose = [this] {
        if (Account* account = online_.Account()) {
            account->Cancel();
        }
        ClearSecrets();
    };
    // Before Show, which puts the focus on the first empty field: with a name from last time, that
    // can be the password.
    FormOf(Page::SignIn).Fields.front()->SetText(name);
    Show(online.IsSignedIn() ? Page::Account : Page::SignIn);
}

// Any '#' in the page's address counts. Show then hides the server field, yet Reach still reads
// the server from it.
bool AccountWindow::IsInvited() {
    return Host::PageServer().find('#') != std::string::npos;
}

AccountWindow::~AccountWindow() {
    ClearSecrets();
}

// Comes first for each page: AddField and AddSending put their elements into the column that is
// set here.
Element& AccountWindow::AddPage(Page page) {
    Element& column = look_.AddColumn(window_.Body());
    FormOf(page).Column = &column;
    return column;
}

// Fields are kept in the order of the calls, in which Enter visits them. On the pages for signing
// in, registering and recovery the first has to be the name, since others reach it through
// `Fields.front()`. A secret field is also listed for ClearSecrets.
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

// The button and Enter share one function. It marks the form as sent even if `send` refuses it at
// once, so that Update moves the focus to what is to be corrected.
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
    look_.AddPhrase(page, Type::Body, "account_offlineNote");
    InputField& name = AddField(Page::SignIn, "account_name", MaxName);
    InputField& password = AddField(Page::SignIn, "account_password", MaxPassword, true);
    AddSending(Page::SignIn, "account_signIn", [this, &name, &password] {
        // The field is emptied before any check, so after a refusal the password has to be typed
        // again.
        SecretText secret = Take(password);
        if (name.GetText().empty() || secret.IsEmpty()) {
            Refuse("account_fillSignIn");
        } else if (Account* account = Reach()) {
            account->SignIn(name.GetText(), std::move(secret));
        }
    });
    look_.AddButton(
        page, "account_toRegister", [this] { TurnTo(Page::Register); }, UI::ButtonKind::Quiet);
    look_.AddButton(
        page, "account_useCode", [this] { TurnTo(Page::Recovery); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddRegister() {
    Element& page = AddPage(Page::Register);
    look_.AddPhrase(page, Type::Body, "account_registerNote");
    InputField& name = AddField(Page::Register, "account_name", MaxName);
    InputField& password = AddField(Page::Register, "account_password", MaxPassword, true);
    InputField& again = AddField(Page::Register, "account_again", MaxPassword, true);
    AddSending(Page::Register, "account_register", [this, &name, &password, &again] {
        SecretText secret = Take(password);
        const SecretText repeated = Take(again);
        // Both passwords are taken by now, so neither stays behind, whichever check fails. A
        // second one left empty isn't caught here but below, as different from the first.
        if (name.GetText().empty() || secret.IsEmpty()) {
            Refuse("account_fillRegister");
        } else if (!Networking::IsPassword(secret.View())) {
            Refuse("account_badPassword");
        } else if (secret.View() != repeated.View()) {
            Refuse("account_differ");
        } else if (Account* account = Reach()) {
            account->Register(name.GetText(), std::move(secret));
        }
    });
    look_.AddButton(
        page, "account_toSignIn", [this] { TurnTo(Page::SignIn); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddRecovery() {
    Element& page = AddPage(Page::Recovery);
    look_.AddPhrase(page, Type::Body, "account_recoveryNote");
    InputField& name = AddField(Page::Recovery, "account_knownName", MaxName);
    InputField& code = AddField(Page::Recovery, "account_code", MaxCode, true);
    InputField& password = AddField(Page::Recovery, "account_newPassword", MaxPassword, true);
    // When the reset succeeds, HearNews turns to the page for signing in, where the name then
    // stands already.
    AddSending(Page::Recovery, "account_reset", [this, &name, &code, &password] {
        SecretText typedCode = Take(code);
        SecretText secret = Take(password);
        if (name.GetText().empty() || typedCode.IsEmpty() || secret.IsEmpty()) {
            Refuse("account_fillRecovery");
        } else if (Account* account = Reach()) {
            // Next, they sign in with it.
            FormOf(Page::SignIn).Fields.front()->SetText(name.GetText());
            account->Recover(name.GetText(), std::move(typedCode), std::move(secret));
        }
    });
    look_.AddButton(
        page, "account_back", [this] { TurnTo(Page::SignIn); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddAccount() {
    Element& page = AddPage(Page::Account);
    who_ = &look_.AddLabel(page, Type::Heading);
    look_.AddPhrase(page, Type::Body, "account_separate");
    // This page is reached only by someone signed in, so there is an account to ask.
    look_.AddButton(page, "account_signOut", [this] { online_.Account()->SignOut(); });
    look_.AddButton(
        page, "account_delete", [this] { TurnTo(Page::Deletion); }, UI::ButtonKind::Quiet);
}

void AccountWindow::AddDeletion() {
    Element& page = AddPage(Page::Deletion);
    look_.AddPhrase(page, Type::Body, "account_deletionNote");
    InputField& password = AddField(Page::Deletion, "account_currentPassword", MaxPassword, true);
    // Not added with AddSending: the page has no Send, so Enter in the password field can't delete
    // the account. That is why the form is marked as sent by hand.
    look_.AddButton(page, "account_confirmDeletion", [this, &password] {
        isSent_ = true;
        SecretText secret = Take(password);
        if (secret.IsEmpty()) {
            Refuse("account_fillDeletion");
        } else {
            // Reach, which clears the notice elsewhere, isn't called here. An earlier refusal
            // would otherwise cover what the account has to say.
            notice_ = {};
            online_.Account()->Delete(std::move(secret));
        }
    });
    look_.AddButton(
        page, "account_keep", [this] { TurnTo(Page::Account); }, UI::ButtonKind::Primary);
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
        page, "account_codesSaved", [this] { TurnTo(Page::Account); }, UI::ButtonKind::Primary);
}

// The server comes first, then the page's fields in their order. A hidden server field is passed
// over, even when it is empty.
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

// Looks at the notice before the account's trouble, as ShowState does, so the focus goes with the
// text that the player reads.
void AccountWindow::FocusNeededField() {
    const std::string_view refusal = notice_.empty() ? online_.Account()->Trouble() : notice_;
    const auto isAbout = [refusal](std::initializer_list<std::string_view> refusals) {
        return std::ranges::find(refusals, refusal) != refusals.end();
    };
    if (server_->IsVisible() && isAbout({"account_emptyServer", "account_noServer", "account_cutServer",
                                         "account_uninvited", "online_untrusted"})) {
        look_.Ui.Focus(*server_);
    } else if (isAbout({"account_badName", "account_badLetter", "account_taken"})) {
        look_.Ui.Focus(*FormOf(page_).Fields.front());
    } else {
        // Secrets were emptied when they were sent, so after a wrong password the focus lands on
        // its field.
        FocusEmptyField();
    }
}

void AccountWindow::Enter() {
    // The focus moves first, and only a complete form is sent. With a name but no password, Enter
    // goes to the password; with both, it signs in.
    if (const auto& send = FormOf(page_).Send; !FocusEmptyField() && send) {
        send();
    }
}

// An empty field gives an empty secret, which the callers refuse.
SecretText AccountWindow::Take(InputField& field) {
    SecretText typed(field.GetText());
    field.SetText("");
    return typed;
}

// Empties the recovery codes, too: they are gone from the window once the player leaves their
// page. It needs `codes_`, so it mustn't run before AddCodes.
void AccountWindow::ClearSecrets() {
    for (InputField* field : secrets_) {
        field->SetText("");
    }
    codes_->SetText("");
}

// Touches neither the notice nor the secrets, so that HearNews and ShowCodes can set their text
// first and then change the page. For a player's own change of page, TurnTo clears both.
void AccountWindow::Show(Page page) {
    constexpr std::array<std::string_view, PageCount> titles{"account_signInTitle",   "account_registerTitle",
                                                             "account_recoveryTitle", "account_title",
                                                             "account_title",         "account_title"};
    page_ = page;
    for (std::size_t i = 0; i < PageCount; ++i) {
        forms_[i].Column->SetActive(i == static_cast<std::size_t>(page));
    }
    const bool isOut = page == Page::SignIn || page == Page::Register;
    // Relies on the order of Page: those up to Recovery are used without being signed in and need
    // a server. A new page's place in the enum decides this, here and in TurnTo.
    server_->SetActive(page <= Page::Recovery && !IsInvited());
    tabs_->SetActive(isOut);
    tabs_->SetChosen(page == Page::Register ? 1 : 0);
    window_.SetTitle(titles[static_cast<std::size_t>(page)]);
    window_.Open();
    if (HasKeyboard()) {
        FocusEmptyField();
    }
}

void AccountWindow::TurnTo(Page page) {
    notice_ = {};
    ClearSecrets();
    if (page <= Page::Recovery) {
        // Before Show, so that the focus skips a name that was brought along.
        TakeNameAlong(page);
    }
    Show(page);
}

void AccountWindow::TakeNameAlong(Page page) {
    InputField& name = *FormOf(page).Fields.front();
    for (const Page other : {Page::SignIn, Page::Register}) {
        const std::string& typed = FormOf(other).Fields.front()->GetText();
        // A name typed for signing in goes along to an empty registration, but doesn't replace
        // another one there. Recovery takes it in any case, the one for signing in before the one
        // for registering.
        if (other != page && !typed.empty() && (name.GetText().empty() || page == Page::Recovery)) {
            name.SetText(typed);
            return;
        }
    }
}

// The old notice goes first, or it would hide how the new request fares. `serverChosen_` follows
// the server's change, since its receiver may read the new address from `online_`, and it is
// called each time, also for the same server.
Account* AccountWindow::Reach() {
    notice_ = {};
    if (!online_.TrySetServer(server_->GetText())) {
        Refuse(server_->GetText().empty() ? "account_emptyServer" : "account_noServer");
        return nullptr;
    }
    serverChosen_();
    return online_.Account();
}

// Only a view of the key is kept, so it has to outlive the window, as literals do. An empty key
// takes the notice away.
void AccountWindow::Tell(std::string_view key, Color tone) {
    notice_ = key;
    noticeTone_ = tone;
}

void AccountWindow::HearNews() {
    const Account* account = online_.Account();
    const Account::State now = account ? account->Now() : Account::State::Guest;
    // The exchange comes first, so the state is remembered even when there is nothing to tell.
    // Each change is therefore told once.
    if (std::exchange(known_, now) == now || now == Account::State::Guest) {
        return;
    }
    // Has to come before ShowCodes, whose text it would erase.
    ClearSecrets();
    Tell(SuccessText(now), Palette::Good);
    Show(account && account->IsSignedIn() ? Page::Account : Page::SignIn);
    if (account && account->IsSignedIn()) {
        ShowCodes();
    }
}

// Without new codes nothing changes, and the welcome from HearNews stays. With some, their page
// and notice replace those that HearNews has just set.
void AccountWindow::ShowCodes() {
    std::string text;
    for (const SecretText& code : online_.Account()->TakeRecoveryCodes()) {
        text += text.empty() ? "" : "\n";
        text += code.View();
    }
    if (!text.empty()) {
        codes_->SetText(text);
        Tell("account_created", Palette::Good);
        Show(Page::Codes);
    }
    SecretText::Take(text);
}

void AccountWindow::Update() {
    if (!IsOpen()) {
        return;
    }
    // News may change page and notice, which ShowState then writes in the same frame; the window
    // is fitted once the texts are known.
    HearNews();
    ShowState();
    window_.Fit();
    const Account* account = online_.Account();
    // Nothing is under way any more: the account has answered, or the form was refused before it
    // was sent. The focus moves only now, after ShowState has made the fields usable again.
    if (isSent_ && !(account && account->IsBusy())) {
        isSent_ = false;
        if (HasKeyboard()) {
            FocusNeededField();
        }
    }
}

// One line tells the most pressing thing: the notice, then that the account is busy, then its
// trouble, then its state. While it is busy, the pages take no input, so the same form can't be
// sent twice.
void AccountWindow::ShowState() {
    const Account* account = online_.Account();
    const bool isBusy = account && account->IsBusy();
    for (const Form& form : forms_) {
        form.Column->SetInteractable(!isBusy);
    }
    const std::string name = online_.IsSignedIn() ? account->Who().Name : "";
    who_->SetText(UI::Text("account_who", {name}));
    const auto show = [&](std::string_view key, Color tone) {
        state_->SetText(UI::Text(key, {name}));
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
        // What the player didn't bring about stands out in the warning colour.
        const bool isSurprise = now == Account::State::Expired || now == Account::State::Dismissed;
        show(StateText(now), isSurprise ? Palette::Warning : Palette::Soft);
    }
}

}  // namespace Ordovan::Bootstrap

#pragma once

// Everything that players can ask the server for over HTTP; the table in Routes.cpp lists it. Answers never repeat what
// was sent.

#include <filesystem>
#include <string_view>

#include "Base/Faults.h"
#include "Base/Json.h"
#include "Networking/Wire/AccountText.h"
#include "Server/Accounts/AccountStore.h"
#include "Server/Rooms/RoomRegistry.h"
#include "Server/Web/Listener.h"
#include "Server/Web/Reports.h"
#include "Server/Worker.h"

namespace Ordovan::Server {

class Routes {
public:
    /// `accounts`, which lie in `folder`, are for the worker alone. The folder also takes what players report.
    Routes(const std::filesystem::path& folder, const std::filesystem::path& pages, AccountStore& accounts,
           Worker& worker, Allowances& allowances, RoomRegistry& rooms);

    void Answer(WebRequest request, Listener::Respond respond);

private:
    struct Call {
        WebRequest Request;
        Json Body;
        /// Who asks; only on routes that are for players.
        Networking::Identity Who;
        Listener::Respond Respond;
    };
    enum class For { Everybody, SignIn, Players };
    struct Route {
        std::string_view Path;
        bool IsPost;
        For Whom;
        void (Routes::*Take)(Call&);
    };
    static const std::vector<Route> Table;

    void Take(const Route& route, Call& call);
    /// Answers with what `work` gives back, once the worker has done it.
    template <typename Work>
    void Later(Call& call, Work work);

    void Register(Call& call);
    void SignIn(Call& call);
    void Refresh(Call& call);
    void TellWho(Call& call);
    void SignOut(Call& call);
    void Recover(Call& call);
    void Delete(Call& call);
    void OpenRoom(Call& call);
    void JoinRoom(Call& call);
    void TellRoom(Call& call);
    void SetReady(Call& call);
    void StartMatch(Call& call);
    void GiveTicket(Call& call);
    void LeaveRoom(Call& call);
    void TellProfile(Call& call);
    void TellBoard(Call& call);
    void KeepReport(Call& call);

    Pages pages_;
    /// The worker may need it a moment longer.
    std::shared_ptr<Reports> reports_;
    AccountStore& accounts_;
    /// On the same accounts, for questions that can't wait for the worker.
    AccountStore quick_;
    Worker& worker_;
    Allowances& allowances_;
    RoomRegistry& rooms_;
    Faults faults_{"OV Server"};
};

}  // namespace Ordovan::Server

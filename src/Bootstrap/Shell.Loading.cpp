// How a match comes about, until its battle can be shown.

#include "Bootstrap/Shell.h"

#include <algorithm>

#include "Base/Log.h"
#include "Base/ThrownFrom.h"
#include "Bootstrap/MatchTerms.h"
#include "Networking/Match/OnlineMatch.h"

namespace Ordovan::Bootstrap {
namespace {

/// Of all loading, what the match itself takes.
constexpr float MatchShare = 0.3f;

UI::LoadingScreen::Subject SubjectOf(const std::optional<Hosting::MatchRequest>& request) {
    if (!request) {
        return {.Biome = Networking::MatchDescriptor::Biome};
    }
    UI::LoadingScreen::Subject subject{.Biome = request->Biome};
    if (Match::IsContest(request->Kind)) {
        subject.Sides = {request->HumanFaction, request->AiFaction};
    }
    return subject;
}

/// As many seconds of a frame as leave room for the rest of it. Where drawing is slow they may be as many as that
/// takes: a frame for each piece would be most of the loading.
double ShareOfFrame(double lastFrame) {
    return std::clamp(lastFrame / 2, 0.01, 0.2);
}

}  // namespace

void Shell::Play(const Hosting::MatchRequest& request) {
    const auto coming =
        std::make_shared<Coming<std::unique_ptr<Hosting::LocalMatch>>>(Beside(Hosting::CreateMatch, request));
    Play([coming] { return IsReady(*coming) ? coming->get() : nullptr; }, request);
}

void Shell::Play(MatchSource match, const Recipe& recipe) {
    next_ = [this, match = std::move(match), recipe] {
        Clear();
        shown_.emplace<Loading>(*this, match, recipe);
    };
}

void Shell::PlayOnline() {
    Play(Networking::JoinMatch(online_, [this](const Match::PlayerPicture& lobby) {
        if (auto* loading = std::get_if<Loading>(&shown_)) {
            loading->Screen.ShowMissing(lobby);
        }
    }));
}

Shell::Loading::Loading(Shell& shell, MatchSource match, const Recipe& recipe)
    : Again(recipe),
      Screen(
          shell.look_, SubjectOf(recipe), recipe ? std::function<void()>() : [&shell] { shell.ShowLobby(); }),
      Work(shell.Load(*this, std::move(match))) {}

Gradual Shell::Load(Loading& loading, MatchSource source) {
    std::unique_ptr<Match::PlayedMatch> match;
    while (!(match = source())) {
        co_yield 0.0f;
    }
    loading.Screen.ShowMissing(*match->Picture());
    Engine::Node& node = GetNode().AddChild("Battle");
    node.SetActive(false);
    loading.Battle.reset(node.Add<Battle>(stage_, kit_, audio_, std::move(match)));
    for (Gradual building = loading.Battle->Build();
         !building.AdvanceFor(ShareOfFrame(GetScene().Time().UnscaledDelta));) {
        loading.Screen.SetShare(MatchShare + (1 - MatchShare) * building.Share());
        if (loading.Battle->Match().IsOnline()) {
            // Others must not think that the player is gone.
            loading.Battle->Match().Advance(0);
        }
        co_yield building.Share();
    }
    node.SetActive(true);
    // Nobody sees it before its first picture is on all of it, the LightRehearsal is over, and models on its cards.
    co_yield 1.0f;
    co_yield 1.0f;
    do {
        co_yield 1.0f;
    } while (stage_.Window && kit_.Pictures.AreComing());
}

void Shell::Follow(Loading& loading) {
    const Recipe recipe = loading.Again;
    try {
        if (loading.Work.Advance()) {
            Owned<Battle> battle = std::move(loading.Battle);
            shown_.emplace<Fight>(*this, std::move(battle), recipe);
            // The button that calls a match off may have had it.
            look_.Ui.ReleaseGamepad();
        }
    } catch (const Networking::NoMatchError& error) {
        HandleFailure(recipe, error.what());
    } catch (const std::exception& error) {
        Log::Exception("OV Shell", std::string("No battle could be started: ") + error.what() + ThrownFrom(error));
        HandleFailure(recipe, "tps_failed");
    }
}

void Shell::HandleFailure(const Recipe& recipe, std::string_view reason) {
    OpenLobby();
    const auto retry = [this, recipe] {
        if (recipe) {
            Play(OnAnotherMap(*recipe));
        } else {
            PlayOnline();
        }
    };
    std::get<Lobby>(shown_).Failure.emplace(look_, reason,
                                            std::vector<UI::Question::Answer>{{"hub_retry", retry}, {"hub_close", {}}});
}

}  // namespace Ordovan::Bootstrap

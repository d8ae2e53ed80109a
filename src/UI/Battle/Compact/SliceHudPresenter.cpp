#include "UI/Battle/Compact/SliceHudPresenter.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {

using namespace Match;

namespace {

/// The menu of what it trains, if it is the player's and finished.
std::optional<Menu> TrainMenuOf(const PlayerPicture& picture, const std::optional<EntityKey>& building) {
    const auto own = std::ranges::find(*picture.Buildings, building, &BuildingSnapshot::Key);
    return own == picture.Buildings->end() || !own->IsBuilt ? std::nullopt : MenuOf(own->DefinitionId);
}

}  // namespace

SliceHudPresenter::Power SliceHudPresenter::FormatPower(const PlayerEconomySnapshot& economy, double pulseTime) {
    const double produced = std::floor(economy.EnergyProduced);
    const double consumed = std::floor(economy.EnergyConsumed);
    Power power{.Text = "⚡ " + ToText(produced) + "/" + ToText(consumed), .IsPulsing = produced < consumed};
    if (power.IsPulsing) {
        const auto pulse = static_cast<float>(0.5 + 0.5 * std::sin(7 * pulseTime));
        power.Tone = Mix(Palette::Bad, Palette::Warning, pulse);
    }
    return power;
}

std::string SliceHudPresenter::FormatCredits(const PlayerEconomySnapshot& economy) {
    return "$ " + CreditsText(economy.Credits);
}

std::vector<Offer> SliceHudPresenter::BuildEntries(const PlayerPicture& picture) {
    std::vector<Offer> entries = OffersOf(picture, Menu::Buildings);
    std::ranges::move(OffersOf(picture, Menu::Defenses), std::back_inserter(entries));
    return entries;
}

std::vector<Offer> SliceHudPresenter::TrainEntries(const PlayerPicture& picture,
                                                   const std::optional<EntityKey>& building) {
    const auto menu = TrainMenuOf(picture, building);
    return menu ? OffersOf(picture, *menu, building) : std::vector<Offer>();
}

std::vector<UnitInWorks> SliceHudPresenter::ActiveQueue(const PlayerPicture& picture,
                                                        const std::optional<EntityKey>& building) {
    if (const auto menu = TrainMenuOf(picture, building)) {
        return WorksOf(picture, *menu, building);
    }
    const auto queue =
        std::ranges::find_if(*picture.Queues, [](const ProductionQueueSnapshot& any) { return !any.Items.empty(); });
    return queue == picture.Queues->end() ? std::vector<UnitInWorks>() : UnitsIn(*queue);
}

int SliceHudPresenter::WinnerOf(const PlayerPicture& picture) {
    const int own = picture.Player.Team;
    if (!picture.Verdict || picture.Verdict->Outcome == MatchOutcome::Draw) {
        return 0;
    }
    if (picture.Verdict->Outcome == MatchOutcome::Victory) {
        return own;
    }
    const auto other =
        std::ranges::find_if(*picture.Players, [own](const MatchPlayer& player) { return player.Seat.Team != own; });
    return other == picture.Players->end() ? 0 : other->Seat.Team;
}

}  // namespace Ordovan::UI

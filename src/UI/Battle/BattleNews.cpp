#include "UI/Battle/BattleNews.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Definitions/GameDefinition.h"

namespace Ordovan::UI {

namespace {

/// Of what takes a moment to understand.
constexpr double LongNews = 7;

/// Whose strike it is, nobody tells; but it spares the team that has sent it.
bool IsThreat(const Match::AbilityReadout& strike, const Match::PlayerPicture& picture) {
    const GameDefinition& game = GameDefinition::Default;
    const double radius = strike.Event == Match::StrikeEvent::NukeLaunch ? game.NukeRadius : game.IonRadius;
    return std::ranges::any_of(*picture.View->Entities, [&](const auto& entity) {
        return entity->Team == picture.Player.Team && entity->IsAlive &&
               Match::GroundDistance(entity->Position, strike.Position) <= radius + entity->SelectionRadius;
    });
}

}  // namespace

std::vector<BattleNews::Item> BattleNews::Read(const Match::PlayerPicture& picture) {
    ReadStorm(*picture.View);
    if (picture.Phase == Match::MatchPhase::Running) {
        ReadHarvesters(picture);
    }
    ReadStrikes(picture);
    ReadQueues(picture);
    return std::exchange(items_, {});
}

void BattleNews::ReadStorm(const Match::ViewProjection& view) {
    const bool isStormy = view.Storm && view.Storm->Active;
    if (std::exchange(isStormy_, isStormy) != isStormy) {
        const Presentation::FpsSeat* seat = desk_.FirstPerson.Seat();
        const bool isFlying = seat && seat->Unit().IsAir;
        items_.push_back({.Text = Text(!isStormy  ? "stormEnds"
                                       : isFlying ? "stormBegins_flying"
                                                  : "stormBegins"),
                          .Tone = isStormy ? Palette::Warning : desk_.Look.Accent,
                          .Seconds = LongNews});
    }
}

void BattleNews::ReadHarvesters(const Match::PlayerPicture& picture) {
    // Some only wait for a way or for their next field.
    constexpr double Patience = 30;
    const std::vector<Match::HarvesterSnapshot>& harvesters = *picture.Harvesters;
    const std::string name = NameOf(desk_.Look.Side, "Harvester");
    if (std::exchange(hasHarvesters_, !harvesters.empty()) && harvesters.empty()) {
        items_.push_back({.Text = Text("lastHarvester", {name}), .Seconds = LongNews});
    }
    const bool isAnyAtWork = std::ranges::any_of(
        harvesters, [](const Match::HarvesterSnapshot& harvester) { return !harvester.IsResting(); });
    const bool isCrystalLeft = std::ranges::any_of(*picture.Crystal, [](const auto& cell) { return cell.Amount > 0; });
    const bool isKnown = !isCrystalLeft && isCrystalGoneTold_;
    if (harvesters.empty() || isAnyAtWork || isKnown || desk_.FirstPerson.Seat()) {
        workedAt_ = picture.ElapsedSeconds;
    } else if (picture.ElapsedSeconds - workedAt_ > Patience && Match::IsContest(picture.Kind)) {
        // Once, until they have worked again.
        workedAt_ = std::numeric_limits<double>::infinity();
        // It grows back bit by bit, and each is soon taken.
        isCrystalGoneTold_ |= !isCrystalLeft;
        const auto idle = picture.View->Find(harvesters.front().Key);
        const bool hasRefinery =
            std::ranges::count(*picture.Buildings, Name("Refinery"), &Match::BuildingSnapshot::DefinitionId);
        items_.push_back({.Text = !hasRefinery    ? Text("refineryGone", {NameOf(desk_.Look.Side, "Refinery")})
                                  : isCrystalLeft ? Text("idleHarvesters", {name})
                                                  : Text("crystalGone"),
                          .Place = idle ? std::optional(idle->Position) : std::nullopt,
                          .Tone = Palette::Warning,
                          .Seconds = LongNews});
    }
}

void BattleNews::ReadStrikes(const Match::PlayerPicture& picture) {
    for (const Match::AbilityReadout& strike : *picture.View->AbilityReadouts) {
        const bool isComing = strike.Kind == Match::CommandKind::IonStrike && strike.Owner != picture.Player.Owner &&
                              strike.ImpactAt > picture.View->ServerTime;
        if (isComing && IsThreat(strike, picture)) {
            items_.push_back({.Text = Text("strikeComing"), .Place = strike.Position, .IsUrgent = true});
        }
    }
}

void BattleNews::ReadQueues(const Match::PlayerPicture& picture) {
    const auto stuck = std::ranges::find_if(*picture.Queues, [](const Match::ProductionQueueSnapshot& queue) {
        return !queue.Items.empty() && queue.Items.front().BlockedByCapacity;
    });
    if (stuck == picture.Queues->end()) {
        stuck_.reset();
    } else if (stuck_ != stuck->BuildingKey) {
        stuck_ = stuck->BuildingKey;
        const auto building = picture.View->Find(stuck->BuildingKey);
        items_.push_back({.Text = Text("noRoomFor", {NameOf(desk_.Look.Side, stuck->Items.front().UnitType)}),
                          .Place = building ? std::optional(building->Position) : std::nullopt,
                          .Tone = Palette::Warning});
    }
}

}  // namespace Ordovan::UI

#include "Input/StanceSwitch.h"

#include <algorithm>

#include "Base/Enums.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Input {
namespace {

/// Seconds until a picture shows what it has changed, on a slow line.
constexpr double LongestWayOfAnOrder = 2;

}  // namespace

StanceSwitch::StanceSwitch(const PlayerBinding& player, const SelectionState& selection, OrderDesk& orders)
    : player_(player),
      selection_(selection),
      orders_(orders),
      answers_(player.Match.Answered.Subscribe([this](const Match::CommandAnswer& answer) { HearAnswer(answer); })) {}

Match::UnitStance StanceSwitch::Current() const {
    const auto& units = selection_.SelectedUnits();
    if (units.empty()) {
        return Match::UnitStance::Aggressive;
    }
    const auto picture = player_.Match.Picture();
    const auto expected = expected_.find(units.front());
    if (expected != expected_.end() && picture->ElapsedSeconds < expected->second.Until) {
        return expected->second.Stance;
    }
    const auto given = std::ranges::find(*picture->Stances, units.front(), &Match::GivenStance::Unit);
    return given == picture->Stances->end() ? Match::UnitStance::Aggressive : given->Stance;
}

bool StanceSwitch::Next() {
    const auto next =
        static_cast<Match::UnitStance>((static_cast<std::size_t>(Current()) + 1) % CountOf<Match::UnitStance>);
    const Match::Payload::UnitsStance order{IdsOf(selection_.SelectedUnits()), next};
    if (!orders_.Submit(Match::CommandKind::SetStance, order)) {
        return false;
    }
    const double until = player_.Match.Picture()->ElapsedSeconds + LongestWayOfAnOrder;
    for (const Match::EntityKey& unit : selection_.SelectedUnits()) {
        expected_[unit] = {next, until};
    }
    return true;
}

void StanceSwitch::HearAnswer(const Match::CommandAnswer& answer) {
    const auto* order = std::get_if<Match::Payload::UnitsStance>(&answer.Payload);
    if (order && answer.Result.Reason != Match::SafeRefusal::None) {
        std::erase_if(expected_, [order](const auto& expected) {
            return expected.second.Stance == order->Stance && std::ranges::count(order->Selection, expected.first.Id);
        });
    }
}

}  // namespace Ordovan::Input

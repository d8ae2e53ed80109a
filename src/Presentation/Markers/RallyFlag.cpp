#include "Presentation/Markers/RallyFlag.h"

#include <algorithm>

#include "Content/ModelLibrary.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Tone{0.2f, 0.6f, 1, 0.8f};
/// The model hangs around the middle of its banner.
constexpr float FlagHeight = 2.7f;

Vector3 OnGround(const Match::WorldPosition& place) {
    return {place.X, GroundLevels::Markers, place.Z};
}

}  // namespace

RallyFlag::RallyFlag(Node& node, SelectionSource selection)
    : Component(node),
      selection_(std::move(selection)),
      lines_(node, "Rally line", 2),
      flag_(Content::FindModel("Flag")->Place(node)) {
    Content::PaintTeam(flag_, PaintOfTeam(1, 1));
    flag_.SetActive(false);
}

void RallyFlag::Present(const Match::PlayerPicture& picture) {
    queues_ = picture.Queues;
    view_ = picture.View;
}

std::optional<RallyFlag::Way> RallyFlag::Find() const {
    const auto selection = selection_ ? selection_() : std::nullopt;
    if (!selection || !selection->Building) {
        return std::nullopt;
    }
    const auto queue = std::ranges::find(*queues_, *selection->Building, &Match::ProductionQueueSnapshot::BuildingKey);
    const auto building = queue == queues_->end() ? nullptr : view_->Find(queue->BuildingKey);
    if (!building || !queue->RallyPoint) {
        return std::nullopt;
    }
    return Way{OnGround(building->Position), OnGround(*queue->RallyPoint)};
}

void RallyFlag::LateUpdate() {
    lines_.Begin();
    const auto way = Find();
    flag_.SetActive(way.has_value());
    if (way) {
        flag_.SetLocalPosition(way->To + Vector3(0, FlagHeight, 0));
        lines_.Draw({way->From, way->To}, 0.35f, Tone);
        lines_.Circle(way->To, 1.6f, 0.3f, Tone);
    }
    lines_.Finish();
}

}  // namespace Ordovan::Presentation

#include "Presentation/Markers/OrderMarkersRenderer.h"

#include <algorithm>
#include <cmath>

#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKey;
using Match::OrderMarkerKind;
using Match::OwnOrderSnapshot;
using Match::WorldPosition;

namespace {

constexpr Color MoveColor{0.35f, 1, 0.45f};
constexpr Color AttackColor{1, 0.28f, 0.22f};
constexpr Color StructureColor{1, 0.78f, 0.25f};

/// The smallest cross on a target. A larger target has a larger one, which would lie hidden below it otherwise.
constexpr float TargetRadius = 2.6f;

constexpr int MaxLines = 48;
constexpr int MaxRings = 96;
constexpr int MaxPulses = 12;

constexpr double LingerSeconds = 1.5;
constexpr double ClickSeconds = 0.6;
constexpr double AlertSeconds = 3;
/// Alerts nearer than this are one and the same attack.
constexpr float AlertDistance = 30;

Color ColorOf(OrderMarkerKind kind) {
    switch (kind) {
        case OrderMarkerKind::Move:
            return MoveColor;
        case OrderMarkerKind::AttackMove:
        case OrderMarkerKind::Attack:
        case OrderMarkerKind::AttackStructure:
            return AttackColor;
        default:
            return StructureColor;
    }
}

Vector3 OnGround(const WorldPosition& place) {
    return {place.X, GroundLevels::Markers, place.Z};
}

Vector3 OnGround(const Vector3& place) {
    return {place.x, GroundLevels::Markers, place.z};
}

/// A ring that spreads and vanishes; `share` of it is over. It fades before it is so thin that only dots would be left.
void AddWave(GroundLines& lines, const Vector3& at, float radius, float width, float share, const Color& color) {
    lines.Circle(at, radius, width * (1 - 0.9f * share), color.WithAlpha(1 - share * share));
}

}  // namespace

OrderMarkersRenderer::OrderMarkersRenderer(Node& node)
    : Component(node),
      lines_(node, "OrderLine", MaxLines),
      rings_(node, "OrderRing", MaxRings),
      pulses_(node, "Pulse", MaxPulses) {}

void OrderMarkersRenderer::Bind(SelectionSource selection, const EntityView& entities) {
    selection_ = std::move(selection);
    entities_ = &entities;
}

double OrderMarkersRenderer::Now() const {
    return GetScene().Time().UnscaledNow;
}

void OrderMarkersRenderer::NotifyOrder(const WorldPosition& point, bool attacks) {
    if (!point.IsFinite()) {
        return;
    }
    clicks_[nextClick_] = {OnGround(point), Now(), attacks};
    nextClick_ = (nextClick_ + 1) % clicks_.size();
    if (const auto selection = selection_ ? selection_() : std::nullopt) {
        lingering_ = selection->Units;
        lingerUntil_ = Now() + LingerSeconds;
    }
}

void OrderMarkersRenderer::NotifyAlert(const WorldPosition& point) {
    if (!point.IsFinite()) {
        return;
    }
    const Vector3 at = OnGround(point);
    const auto same = std::ranges::find_if(alerts_, [&](const Pulse& alert) {
        return Now() - alert.Start <= AlertSeconds && glm::distance(alert.At, at) < AlertDistance;
    });
    if (same != alerts_.end()) {
        // By whole waves: they run on in one place, however often somebody is hit beside it.
        if (const double waves = std::floor(Now() - same->Start); waves > 0) {
            *same = {at, same->Start + waves};
        }
        return;
    }
    alerts_[nextAlert_] = {at, Now()};
    nextAlert_ = (nextAlert_ + 1) % alerts_.size();
}

int OrderMarkersRenderer::ActiveAlertPulses() const {
    return static_cast<int>(
        std::ranges::count_if(alerts_, [&](const Pulse& alert) { return Now() - alert.Start <= AlertSeconds; }));
}

void OrderMarkersRenderer::LateUpdate() {
    GroundLines* all[] = {&lines_, &rings_, &pulses_};
    for (GroundLines* drawn : all) {
        drawn->Begin();
    }
    ShowOrders();
    ShowClicks();
    ShowAlerts();
    for (GroundLines* drawn : all) {
        drawn->Finish();
    }
}

std::vector<EntityKey> OrderMarkersRenderer::UnitsToShow() const {
    std::vector<EntityKey> units;
    if (const auto selection = selection_ ? selection_() : std::nullopt) {
        units = selection->Units;
    }
    if (Now() < lingerUntil_) {
        units.insert(units.end(), lingering_.begin(), lingering_.end());
    }
    std::ranges::sort(units);
    units.erase(std::ranges::unique(units).begin(), units.end());
    return units;
}

void OrderMarkersRenderer::ShowOrders() {
    const std::vector<EntityKey> units = UnitsToShow();
    for (const OwnOrderSnapshot& order : *orders_) {
        const EntityVisual* unit = std::ranges::binary_search(units, order.Unit) ? FindAlive(order.Unit) : nullptr;
        if (unit) {
            ShowOrder(order, OnGround(unit->Place()));
        }
    }
}

const EntityVisual* OrderMarkersRenderer::FindAlive(const EntityKey& key) const {
    const auto entity = entities_->LastSeen(key);
    return entity && entity->IsAlive ? entities_->Find(key) : nullptr;
}

void OrderMarkersRenderer::ShowOrder(const OwnOrderSnapshot& order, const Vector3& from) {
    const EntityVisual* target = order.Target ? FindAlive(*order.Target) : nullptr;
    const bool aimsAtTarget = target && order.Kind == OrderMarkerKind::Attack;
    std::vector<Vector3> way{from};
    if (aimsAtTarget || (target && order.Kind == OrderMarkerKind::Capture)) {
        way.push_back(OnGround(target->Place()));
    } else if (order.Goal || order.StructurePoint) {
        way.push_back(OnGround(order.Goal ? *order.Goal : *order.StructurePoint));
    }
    std::ranges::transform(order.Waypoints, std::back_inserter(way),
                           [](const WorldPosition& place) { return OnGround(place); });
    const Color color = ColorOf(order.Kind);
    for (std::size_t i = aimsAtTarget ? 2 : 1; i < way.size(); ++i) {
        rings_.Circle(way[i], 1.6f, 0.25f, color);
    }
    if (way.size() > 1) {
        lines_.Draw(std::move(way), 0.35f, color);
    }
    if (order.Kind == OrderMarkerKind::Capture) {
        return;
    }
    if (target) {
        ShowTarget(OnGround(target->Place()), std::max(target->Radius(), TargetRadius));
    } else if (order.Kind == OrderMarkerKind::AttackStructure && order.StructurePoint) {
        ShowTarget(OnGround(*order.StructurePoint), TargetRadius);
    }
}

void OrderMarkersRenderer::ShowTarget(const Vector3& at, float radius) {
    rings_.Circle(at, radius + 0.35f * static_cast<float>(std::sin(6 * Now())), 0.3f, AttackColor);
    const Vector3 x(radius + 1, 0, 0);
    const Vector3 z(0, 0, radius + 1);
    lines_.Draw({at - x, at + x, at, at - z, at + z}, 0.3f, AttackColor);
}

void OrderMarkersRenderer::ShowClicks() {
    for (const Pulse& click : clicks_) {
        const auto age = static_cast<float>((Now() - click.Start) / ClickSeconds);
        if (age <= 1) {
            AddWave(pulses_, click.At, 0.8f + 2.4f * age, 0.5f, age, click.Attacks ? AttackColor : MoveColor);
        }
    }
}

void OrderMarkersRenderer::ShowAlerts() {
    for (const Pulse& alert : alerts_) {
        const double age = Now() - alert.Start;
        if (age > AlertSeconds) {
            continue;
        }
        // Two waves a second, one after the other.
        for (const double offset : {0.0, 0.5}) {
            const auto share = static_cast<float>(std::fmod(age + offset, 1));
            AddWave(pulses_, alert.At, 3 + 13 * share, 0.9f, share, AttackColor);
        }
    }
}

}  // namespace Ordovan::Presentation

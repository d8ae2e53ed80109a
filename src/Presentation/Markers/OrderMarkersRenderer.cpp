#include "Presentation/Markers/OrderMarkersRenderer.h"

#include <algorithm>
#include <cmath>
#include <functional>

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

// A new order is seen at once, and then steps back: the battle matters more.
constexpr float FreshOpacity = 0.7f;
constexpr float OldOpacity = 0.18f;
constexpr double FreshSeconds = 2.5;

/// Goals nearer than this are one: formations spread.
constexpr float GroupReach = 26;

/// Soldiers would hide what marks them.
constexpr float SmallestTarget = 1.5f;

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
    lines.Circle(at, radius, width * (1 - 0.6f * share), color.WithAlpha(1 - share * share));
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
    freshSince_ = Now();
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
        *same = {at, Now()};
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
    std::vector<EntityKey> units = UnitsToShow();
    if (units != shown_) {
        freshSince_ = Now();
        shown_ = units;
    }
    if (orders_->empty() || units.empty()) {
        return;
    }
    std::vector<Group> groups;
    for (const OwnOrderSnapshot& order : *orders_) {
        const EntityVisual* unit = std::ranges::binary_search(units, order.Unit) ? FindAlive(order.Unit) : nullptr;
        if (!unit) {
            continue;
        }
        std::vector<Vector3> way = WayOf(order, *unit);
        const auto group = std::ranges::find_if(groups, [&](const Group& each) { return Joins(each, order, way); });
        if (group == groups.end()) {
            groups.push_back({&order, std::move(way)});
            continue;
        }
        ++group->Count;
        std::ranges::transform(group->Way, way, group->Way.begin(), std::plus());
    }
    const auto age = static_cast<float>(std::min((Now() - freshSince_) / FreshSeconds, 1.0));
    for (const Group& group : groups) {
        ShowGroup(group, glm::mix(FreshOpacity, OldOpacity, age * age));
    }
}

std::vector<Vector3> OrderMarkersRenderer::WayOf(const OwnOrderSnapshot& order, const EntityVisual& unit) const {
    std::vector<Vector3> way{OnGround(unit.Place())};
    const EntityVisual* target = TargetOf(order);
    if (target && (order.Kind == OrderMarkerKind::Attack || order.Kind == OrderMarkerKind::Capture)) {
        way.push_back(OnGround(target->Place()));
    } else if (order.Goal || order.StructurePoint) {
        way.push_back(OnGround(order.Goal ? *order.Goal : *order.StructurePoint));
    }
    std::ranges::transform(order.Waypoints, std::back_inserter(way),
                           [](const WorldPosition& place) { return OnGround(place); });
    return way;
}

bool OrderMarkersRenderer::Joins(const Group& group, const OwnOrderSnapshot& order, const std::vector<Vector3>& way) {
    return group.Order->Kind == order.Kind && group.Order->Target == order.Target && group.Way.size() == way.size() &&
           glm::distance(group.Point(way.size() - 1), way.back()) < GroupReach;
}

const EntityVisual* OrderMarkersRenderer::FindAlive(const EntityKey& key) const {
    const auto entity = entities_->LastSeen(key);
    return entity && entity->IsAlive ? entities_->Find(key) : nullptr;
}

const EntityVisual* OrderMarkersRenderer::TargetOf(const OwnOrderSnapshot& order) const {
    return order.Target ? FindAlive(*order.Target) : nullptr;
}

void OrderMarkersRenderer::ShowGroup(const Group& group, float opacity) {
    const OwnOrderSnapshot& order = *group.Order;
    const EntityVisual* target = TargetOf(order);
    const bool aimsAtTarget = target && order.Kind == OrderMarkerKind::Attack;
    const Color color = ColorOf(order.Kind).WithAlpha(opacity);
    std::vector<Vector3> way;
    for (std::size_t i = 0; i < group.Way.size(); ++i) {
        way.push_back(group.Point(i));
        if (i >= (aimsAtTarget ? 2 : 1)) {
            rings_.Circle(way[i], 1.2f + 0.4f * std::min(group.Count, 8.0f), 0.25f, color);
        }
    }
    if (way.size() > 1) {
        lines_.Draw(std::move(way), 0.35f, color);
    }
    if (order.Kind == OrderMarkerKind::Capture) {
        return;
    }
    if (target) {
        ShowTarget(OnGround(target->Place()), std::max(target->Radius(), SmallestTarget));
    } else if (order.Kind == OrderMarkerKind::AttackStructure && order.StructurePoint) {
        ShowTarget(OnGround(*order.StructurePoint), 2.6f);
    }
}

void OrderMarkersRenderer::ShowTarget(const Vector3& at, float radius) {
    rings_.Circle(at, radius * (1.1f + 0.05f * static_cast<float>(std::sin(6 * Now()))), 0.35f, AttackColor);
    const float arm = 1.4f * radius;
    const Vector3 x(arm, 0, 0);
    const Vector3 z(0, 0, arm);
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

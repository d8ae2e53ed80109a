#include "Presentation/Markers/OrderMarkersRenderer.h"

#include <algorithm>
#include <cmath>

#include "Engine/Scene/Scene.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Core::EntityKey;
using Core::OrderMarkerKind;
using Core::OwnOrderSnapshot;
using Core::WorldPosition;

namespace {

constexpr Color MoveColor{0.35f, 1, 0.45f};
constexpr Color AttackColor{1, 0.28f, 0.22f};
constexpr Color StructureColor{1, 0.78f, 0.25f};

/// Many units have many ways: they must not hide the ground.
constexpr float WayOpacity = 0.4f;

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

}  // namespace

OrderMarkersRenderer::OrderMarkersRenderer(Node& node)
    : Component(node),
      lines_(node, "OrderLine", MaxLines),
      rings_(node, "OrderRing", MaxRings),
      pulses_(node, "Pulse", MaxPulses) {}

void OrderMarkersRenderer::Bind(SelectionSource selection, const Input::IVisibleEntityProvider& entities,
                                ViewSource view) {
    selection_ = std::move(selection);
    entities_ = &entities;
    view_ = std::move(view);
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
        *same = {at, Now()};
        return;
    }
    alerts_[nextAlert_] = {at, Now()};
    nextAlert_ = (nextAlert_ + 1) % alerts_.size();
}

void OrderMarkersRenderer::ResetMatchLifecycle() {
    lingering_.clear();
    lingerUntil_ = -1;
    clicks_.fill({});
    alerts_.fill({});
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
    return units;
}

void OrderMarkersRenderer::ShowOrders() {
    const auto view = view_ ? view_() : nullptr;
    const std::vector<EntityKey> units = UnitsToShow();
    if (!view || view->OwnOrders->empty() || units.empty()) {
        return;
    }
    places_.clear();
    for (const Input::VisibleEntity& entity : entities_->GetVisibleEntities()) {
        if (entity.IsAlive) {
            places_.emplace(entity.Key, OnGround(entity.Position));
        }
    }
    for (const OwnOrderSnapshot& order : *view->OwnOrders) {
        if (places_.contains(order.Unit) && std::ranges::find(units, order.Unit) != units.end()) {
            ShowOrder(order);
        }
    }
}

void OrderMarkersRenderer::ShowOrder(const OwnOrderSnapshot& order) {
    const auto found = order.Target ? places_.find(*order.Target) : places_.end();
    const bool seesTarget = found != places_.end();
    const bool aimsAtTarget = seesTarget && order.Kind == OrderMarkerKind::Attack;

    std::vector<Vector3> way{places_.at(order.Unit)};
    if (aimsAtTarget) {
        way.push_back(found->second);
    } else if (order.Goal || order.StructurePoint) {
        way.push_back(OnGround(order.Goal ? *order.Goal : *order.StructurePoint));
    }
    if (order.Kind == OrderMarkerKind::Move) {
        std::ranges::transform(order.Waypoints, std::back_inserter(way), OnGround);
    }
    const Color color = ColorOf(order.Kind);
    for (std::size_t i = aimsAtTarget ? 2 : 1; i < way.size(); ++i) {
        rings_.Circle(way[i], 1.6f, 0.25f, color);
    }
    if (way.size() > 1) {
        lines_.Draw(std::move(way), 0.35f, color.WithAlpha(WayOpacity));
    }
    if (order.Kind == OrderMarkerKind::Capture) {
        return;
    }
    if (seesTarget) {
        ShowTarget(found->second);
    } else if (order.Kind == OrderMarkerKind::AttackStructure && order.StructurePoint) {
        ShowTarget(OnGround(*order.StructurePoint));
    }
}

void OrderMarkersRenderer::ShowTarget(const Vector3& at) {
    constexpr float Arm = 3.6f;
    rings_.Circle(at, 2.6f + 0.35f * static_cast<float>(std::sin(6 * Now())), 0.3f, AttackColor);
    for (const Vector3 arm : {Vector3(Arm, 0, 0), Vector3(0, 0, Arm)}) {
        lines_.Draw({at - arm, at + arm}, 0.3f, AttackColor);
    }
}

void OrderMarkersRenderer::ShowClicks() {
    for (const Pulse& click : clicks_) {
        const auto age = static_cast<float>((Now() - click.Start) / ClickSeconds);
        if (age <= 1) {
            pulses_.Circle(click.At, 0.8f + 2.4f * age, 0.5f - 0.45f * age, click.Attacks ? AttackColor : MoveColor);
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
            pulses_.Circle(alert.At, 3 + 13 * share, 0.9f - 0.8f * share, AttackColor);
        }
    }
}

}  // namespace Ordovan::Presentation

#include "Rules/View/EntityPictures.h"

#include <algorithm>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::Rules {
namespace {

constexpr double UnitSelectionRadius = 1.5;

/// What other teams see of a decoy: a heavy tank that has lost as much as the decoy did.
void Disguise(const EntityState& decoy, ViewEntity& picture) {
    picture.DefinitionId = SupplyConfig::DecoyMimicId;
    picture.HealthFraction = SupplyConfig::DisguisedHealthFraction(
        decoy.HitPoints, decoy.MaxHitPoints, FactionDefinitions::Unit(picture.Faction, SupplyConfig::DecoyMimicId).Hp);
}

/// What a team that no longer sees the building goes on knowing of it.
std::shared_ptr<const ViewEntity> MemoryOf(const std::shared_ptr<const ViewEntity>& seen) {
    if (seen->IsRemembered) {
        return seen;
    }
    ViewEntity memory = *seen;
    memory.IsRemembered = true;
    memory.TargetKey.reset();
    memory.AimPosition.reset();
    memory.AimYaw.reset();
    return std::make_shared<const ViewEntity>(memory);
}

}  // namespace

EntityPictures::List EntityPictures::Take(const List& before) const {
    const auto entities = state_.SnapshotEntities();
    std::vector<std::shared_ptr<const ViewEntity>> pictures;
    pictures.reserve(entities->size());
    // Both lists are sorted by key, so one walk over each finds every former record.
    auto former = before->begin();
    for (const EntityState& entity : *entities) {
        if (!visibility_.IsReplicatedTo(team_, entity)) {
            continue;
        }
        while (former != before->end() && (*former)->Key < entity.Key) {
            ++former;
        }
        const bool isKnown = former != before->end() && (*former)->Key == entity.Key;
        if (entity.Key.Kind == EntityKind::Building && !visibility_.IsVisible(team_, entity)) {
            // A neutral one in the fog: no news of it, unless it was a friend's, who has left.
            const bool isNews = !isKnown || (*former)->Team == team_;
            pictures.push_back(MemoryOf(isNews ? std::make_shared<const ViewEntity>(Describe(entity)) : *former));
            continue;
        }
        const ViewEntity picture = Describe(entity);
        const bool holds = isKnown && **former == picture;
        pictures.push_back(holds ? *former : std::make_shared<const ViewEntity>(picture));
    }
    Remember(before, pictures);
    return pictures == *before ? before : Share(std::move(pictures));
}

void EntityPictures::Remember(const List& before, std::vector<std::shared_ptr<const ViewEntity>>& pictures) const {
    const auto keyOf = [](const std::shared_ptr<const ViewEntity>& picture) { return picture->Key; };
    std::vector<std::shared_ptr<const ViewEntity>> remembered;
    for (const auto& old : *before) {
        if (old->Key.Kind != EntityKind::Building || visibility_.IsPositionVisible(team_, old->Position) ||
            std::ranges::binary_search(pictures, old->Key, {}, keyOf)) {
            continue;
        }
        if (old->Team != team_) {
            remembered.push_back(MemoryOf(old));
        } else if (const auto taken = state_.TryGetLiving(old->Key)) {
            // They have seen who took it.
            remembered.push_back(MemoryOf(std::make_shared<const ViewEntity>(Describe(*taken))));
        }
    }
    if (!remembered.empty()) {
        pictures.insert(pictures.end(), remembered.begin(), remembered.end());
        std::ranges::sort(pictures, {}, keyOf);
    }
}

ViewEntity EntityPictures::Describe(const EntityState& entity) const {
    ViewEntity picture{
        .Key = entity.Key,
        .Owner = entity.Owner,
        .DefinitionId = entity.DefinitionId,
        .Position = entity.Position,
        .SelectionRadius = UnitSelectionRadius,
        .IsAlive = entity.IsAlive(),
        .HealthFraction = entity.MaxHitPoints > 0 ? Clamp(entity.HitPoints / entity.MaxHitPoints, 0, 1) : 0};
    if (const RosterEntry* owner = state_.FindPlayer(entity.Owner); owner && owner->Participating) {
        picture.Team = owner->Team;
        picture.Faction = owner->Faction;
    }
    if (entity.Key.Kind == EntityKind::Unit) {
        DescribeUnit(entity, picture);
    } else if (entity.Key.Kind == EntityKind::Building) {
        DescribeBuilding(entity, picture);
    }
    DescribeTarget(entity, picture);
    return picture;
}

void EntityPictures::DescribeUnit(const EntityState& unit, ViewEntity& picture) const {
    if (picture.Team != team_ && UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy)) {
        Disguise(unit, picture);
    }
    picture.Heading = unit.HeadingRadians;
    picture.Rank = sources_.RankOf ? sources_.RankOf(unit.Key) : 0;
    picture.IsReversing = sources_.IsReversing && sources_.IsReversing(unit.Key);
    picture.IsGarrisoned = sources_.IsGarrisoned && sources_.IsGarrisoned(unit.Key);
}

void EntityPictures::DescribeBuilding(const EntityState& building, ViewEntity& picture) const {
    const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
    picture.SelectionRadius = definition ? definition->HalfLength(state_.GridSize()) : state_.GridSize();
    if (const auto record = sources_.BuildingOf ? sources_.BuildingOf(building.Key) : std::nullopt) {
        picture.IsBuilt = record->IsBuilt;
        picture.BuildProgress = record->BuildProgress;
    }
}

void EntityPictures::DescribeTarget(const EntityState& entity, ViewEntity& picture) const {
    const auto key = sources_.TargetOf ? sources_.TargetOf(entity.Key) : std::nullopt;
    const auto target = key ? state_.TryGetEntity(*key) : std::nullopt;
    if (target && visibility_.IsReplicatedTo(team_, *target)) {
        picture.TargetKey = key;
        picture.AimPosition = target->Position;
        picture.AimYaw = GroundVector::Between(entity.Position, target->Position).Heading();
    }
}

}  // namespace Ordovan::Rules

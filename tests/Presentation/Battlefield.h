/*
 * Runs an EntityView in a scene without a server. A test adds entities and changes them through
 * the returned references; each Frame then copies them into a fresh picture, presents it and lets
 * the scene advance. Known holds the entities that can be changed, Now the rest of the picture,
 * and View the last picture handed out.
 */
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "Engine/Scene/Scene.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

/// A match as team 1 sees it, made by hand: change what it knows, then let time pass.
///
///     Battlefield field;
///     field.Add("HeavyTank", {10, 0, 0}).Team = 2;
///     field.Run(0.5);
class Battlefield {
public:
    // Match::ViewEntity still means the namespace inside this class, as the lookup of a name
    // before :: skips variables.
    static constexpr Uid Match{1, 2};

    Battlefield() {
        Now.Stamp = {Match, 1, 1};
        Now.ViewerTeam = 1;
    }

    Match::ViewEntity& Add(Name definition, const Match::WorldPosition& place,
                           Match::EntityKind kind = Match::EntityKind::Unit) {
        // Ids follow the size of Known and start at 1, so removing an entity would let a later one
        // repeat an id.
        const auto id = static_cast<std::int64_t>(Known.size()) + 1;
        // Each entity has its own allocation, so returned references stay good when the vector
        // grows.
        Known.push_back(std::make_unique<Match::ViewEntity>(Match::ViewEntity{.Key = {Match, kind, id},
                                                                              .Owner = 1001,
                                                                              .Team = 1,
                                                                              .DefinitionId = definition,
                                                                              .Position = place,
                                                                              .SelectionRadius = 1.5,
                                                                              .IsAlive = true,
                                                                              .HealthFraction = 1}));
        return *Known.back();
    }

    /// What the team knows now.
    std::shared_ptr<const Match::ViewProjection> Picture() {
        std::vector<std::shared_ptr<const Match::ViewEntity>> entities;
        for (const auto& entity : Known) {
            // Copies keep pictures already handed out unchanged when the test alters an entity.
            entities.push_back(std::make_shared<const Match::ViewEntity>(*entity));
        }
        std::ranges::sort(entities, {}, &Match::ViewEntity::Key);
        Now.Entities = Share(std::move(entities));
        ++Now.Revision;
        Now.ServerTime = Scene.Time().UnscaledNow;
        return View = std::make_shared<const Match::ViewProjection>(Now);
    }
    /// One frame, with a new picture before it.
    void Frame(double seconds = 1.0 / 60) {
        Entities.Present(Picture());
        if (Presented) {
            Presented();
        }
        Scene.RunFrame(seconds);
    }
    void Run(double seconds) {
        // Rounds up to whole frames: Run(0.01) plays one frame of 1/60, and Run(0) none.
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
            Frame();
        }
    }

    std::vector<std::unique_ptr<Match::ViewEntity>> Known;
    Match::ViewProjection Now;
    std::shared_ptr<const Match::ViewProjection> View;
    /// For whoever else is shown each new picture.
    std::function<void()> Presented;
    Engine::Scene Scene;
    // Has to be declared after Scene, because its initializer uses it.
    EntityView& Entities = Scene.Root().AddChild("Entities").Add<EntityView>();
};

}  // namespace Ordovan::Presentation

#pragma once

#include <utility>
#include <vector>

#include "Match/PlayedMatch.h"

namespace Ordovan::Match {

/// A match that shows what a test lays before it, and notes what it is told.
///
///     FakeMatch match;
///     match.Show([](PlayerPicture& picture) { picture.Economy.Credits = 500; });
///     panel.Present(*match.Picture());
///     EXPECT_EQ(match.Orders.back().Kind, CommandKind::ProduceUnit);
class FakeMatch final : public PlayedMatch {
public:
    static constexpr std::int64_t Me = 1001;
    static constexpr std::int64_t Enemy = 2001;

    struct Order {
        CommandKind Kind;
        CommandPayload Payload;
    };

    FakeMatch() {
        Show([](PlayerPicture& picture) {
            picture.Player = {.Owner = Me, .Team = 1};
            picture.Phase = MatchPhase::Running;
            picture.View = std::make_shared<const ViewProjection>(ViewProjection{.Stamp = {{1, 2}, 1, 1}});
        });
    }

    /// The next picture is like the last one but for what `change` does to it.
    template <typename Change>
    void Show(const Change& change) {
        PlayerPicture next = picture_ ? *picture_ : PlayerPicture{};
        change(next);
        picture_ = std::make_shared<const PlayerPicture>(std::move(next));
    }

    std::shared_ptr<const MapBlueprint> Map() const override { return Ground; }
    void Advance(double) override {}
    std::shared_ptr<const PlayerPicture> Picture() const override { return picture_; }
    CommandResult Submit(CommandKind kind, CommandPayload payload) override {
        Orders.push_back({kind, std::move(payload)});
        CommandResult result;
        result.Status = Answer;
        return result;
    }
    void Forfeit() override { HasForfeited = true; }
    void BeginSteering(const EntityKey& unit) override {
        Show([&](PlayerPicture& picture) { picture.Steered = SteeredUnit{.Unit = unit}; });
    }
    void EndSteering() override {
        Show([](PlayerPicture& picture) { picture.Steered.reset(); });
    }
    void Steer(const PossessionInput& input) override { Steering.push_back(input); }
    void UseSteeredAbility() override { ++AbilitiesUsed; }

    std::vector<Order> Orders;
    std::vector<PossessionInput> Steering;
    int AbilitiesUsed = 0;
    bool HasForfeited = false;

    // What it answers
    std::shared_ptr<const MapBlueprint> Ground;
    CommandStatus Answer = CommandStatus::Queued;

private:
    std::shared_ptr<const PlayerPicture> picture_;
};

}  // namespace Ordovan::Match

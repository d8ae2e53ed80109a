#pragma once

#include "UI/Battle/BattleNews.h"

namespace Ordovan::UI {

/// Says at the top of the screen what the player must know at once: attacks on what they own, units lost out of sight,
/// strikes and storms. A click looks there.
class AlertBanner final : public BattlePanel {
public:
    explicit AlertBanner(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    /// And no panel covers it; the banner itself lies over the fight that it tells of.
    bool IsInView(const Match::WorldPosition& place) const;
    void Place();
    void Warn(const Presentation::BaseAlert& alert);
    /// The player may never have seen what they are to destroy.
    void ShowYards(const Match::PlayerPicture& picture);
    /// Something that happens now: with how to get there, until they have.
    void ShowWayTo(const Match::WorldPosition& place, const std::string& text);
    std::optional<std::string> Describe(const Presentation::BaseAlert& alert);
    /// How many of the army have fallen there; none while the player can see it themselves.
    std::optional<std::string> CountLosses(const Presentation::BaseAlert& alert);
    void Show(std::string_view text, const std::optional<Match::WorldPosition>& place,
              Engine::Color tone = Palette::Bad, double seconds = 4);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& banner_;
    Engine::Label& text_;
    Engine::Element& yards_;
    /// None where there is nothing to look at.
    std::optional<Match::WorldPosition> place_{};
    /// It is out of view since this was told.
    bool isElsewhere_ = false;
    Engine::Color tone_;
    /// An alarm pulses.
    bool isAlarm_ = false;
    double hideAt_ = 0;
    /// Lesser warnings wait until this one has been shown.
    int weight_ = 0;
    bool isBesideMenu_ = false;
    bool isGoalTold_ = false;
    BattleNews news_;
    /// Units lost out of sight, and when the last one was.
    int losses_ = 0;
    double lostAt_ = 0;
    /// If what the player must not lose isn't hit again before.
    double fightEndsAt_ = 0;
    Subscription listening_;
};

}  // namespace Ordovan::UI

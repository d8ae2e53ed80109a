#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says at the top of the screen what the player must know at once: attacks on what they own, strikes and storms. A
/// click looks there.
class AlertBanner final : public BattlePanel {
public:
    explicit AlertBanner(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    void Place();
    void Warn(const Presentation::BaseAlert& alert);
    void TellOfGoal(const Match::PlayerPicture& picture);
    void TellOfStorm(const Match::ViewProjection& view);
    void TellOfStrikes(const Match::PlayerPicture& picture);
    void TellOfQueues(const Match::PlayerPicture& picture);
    /// The player may never have seen what they are to destroy.
    void ShowYards(const Match::PlayerPicture& picture);
    /// Something that happens now: with how to get there.
    void ShowWayTo(const Match::WorldPosition& place, const std::string& text);
    void Show(std::string_view text, const std::optional<Match::WorldPosition>& place,
              Engine::Color tone = Palette::Bad, double seconds = 4);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& banner_;
    Engine::Label& text_;
    Engine::Element& yards_;
    /// None where there is nothing to look at.
    std::optional<Match::WorldPosition> place_{};
    Engine::Color tone_;
    /// An alarm pulses.
    bool isAlarm_ = false;
    double hideAt_ = 0;
    bool isBesideMenu_ = false;
    bool isGoalTold_ = false;
    bool isStormy_ = false;
    /// A producer whose finished unit finds no room.
    std::optional<Match::EntityKey> stuck_;
    Subscription listening_;
};

}  // namespace Ordovan::UI

#pragma once

#include <array>

#include "Base/RandomStream.h"
#include "UI/Battle/BattlePanel.h"
#include "UI/Battle/Map/MinimapPicture.h"

namespace Ordovan::UI {

/// The map at the lower left: land, armies, fog, alerts and what the camera sees. A press looks there, a right click
/// sends the selection there. It works like a radar, with a communications center that has power.
class Minimap final : public BattlePanel {
public:
    explicit Minimap(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    struct Sheet {
        std::unique_ptr<Engine::Texture> Texture;
        Engine::Image* Image = nullptr;
    };
    struct Alert {
        Engine::Image* Ring = nullptr;
        Match::WorldPosition Place;
        double Since = -100;
    };
    enum class Radar { Works, NoCenter, NoPower, Jammed };

    Radar RadarOf(const Match::PlayerPicture& picture) const;
    void ShowRadar(Radar radar);
    Sheet AddSheet(Engine::Element& parent, const char* name, int width, int height) const;
    void AddMarks();
    /// What a radar shows that receives nothing: its scale, and below it what is missing.
    void AddScale();
    Engine::Image& AddRing(const Engine::Color& color);
    void HearPointer();
    /// What lies below a pixel of the screen; none beside the map.
    std::optional<Match::WorldPosition> PlaceAt(const Engine::Vector2& pixel) const;
    Engine::Vector2 OnMap(const Match::WorldPosition& place) const;
    void Warn(const Match::WorldPosition& place);

    void Place();
    /// In an ion storm, the radar sees nothing else.
    void ShowNoise();
    void ShowCamera();
    /// Says what the control point below the pointer is good for.
    void ExplainMark();
    void ShowAlerts();
    void Pulse(const Alert& alert, double seconds);

    const BattleDesk& desk_;
    const std::shared_ptr<const Match::MapBlueprint> map_;
    MinimapPicture picture_;
    OwnedCanvas canvas_;
    Engine::Image* frame_;
    Engine::Element* view_;
    Sheet noise_;
    Sheet land_;
    Sheet marks_;
    std::array<Engine::Image*, 4> sight_{};
    std::array<Alert, 3> alerts_{};
    /// Where a click on the map has sent somebody.
    Alert order_{};
    Engine::Element* scale_;
    /// What it takes for the radar to work.
    Engine::Image* missing_;
    Engine::Label* note_;
    Radar radar_ = Radar::Works;
    /// The button was pressed on the map and moves the view until it is let go.
    bool isLooking_ = false;
    bool isLandDrawn_ = false;
    double nextDrawing_ = 0;
    double nextNoise_ = 0;
    RandomStream random_{5744412};
    std::array<Engine::Vector2, 4> corners_{};
    Subscription listening_;
};

}  // namespace Ordovan::UI

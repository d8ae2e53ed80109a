#pragma once

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A window in the middle of the screen. While it is open it hears every key and click, and Escape closes it.
///
///     Window settings(look, "hub_settings");
///     look.AddSwitch(settings.Body(), "fullscreen", on, [] { ... });
///     settings.Open();
class Window {
public:
    explicit Window(const Look& look, std::string_view titleKey, float width = 440);
    Window(const Window&) = delete;

    /// Its pieces go here, below each other; they scroll when the screen is too low for them.
    Engine::Element& Body() { return list_.Content(); }
    /// What is added here stays in sight below them.
    Engine::Element& Foot() { return panel_; }

    /// The screen has less room than it would like.
    bool IsNarrow() const;

    void Open();
    /// Where it was scrolled to when it closed.
    void OpenAgain();
    void Close();
    bool IsOpen() const { return canvas_->IsSelfActive(); }
    void SetTitle(std::string_view key) { title_->SetKey(key); }
    /// Makes it as high as its pieces, as far as the screen allows. For windows whose texts change while they are open.
    void Fit();
    /// Makes the interface larger or smaller while one of the window's pieces stays where it is on the screen: who
    /// presses a button finds it again.
    void Resize(const Engine::Element& piece, const std::function<void()>& resize);
    std::function<void()> OnClose;
    /// Before its pieces are measured, also when a phone is turned.
    std::function<void()> OnFit;
    /// Besides Escape.
    std::optional<Engine::Key> ClosingKey;
    /// It stands at the right edge of a small screen, and fills a narrow one.
    bool Docks = false;

private:
    bool Hear(Engine::Key key);
    /// On the lowest phones, the pieces need the room more than the frame does.
    bool IsLow() const { return canvas_->SafeArea().Size().y < 400; }
    /// From the edges of the screen.
    Engine::Vector2 Distance() const { return {16.0f, IsLow() ? 6.0f : 16.0f}; }

    float width_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    const Engine::StackLayout roomy_;
    Engine::ScrollView& list_;
    Phrase* title_ = nullptr;
    /// Where its upper left corner was left, from that of the screen. In the middle without one.
    std::optional<Engine::Vector2> corner_;
};

}  // namespace Ordovan::UI

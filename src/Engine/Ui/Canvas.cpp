#include "Engine/Ui/Canvas.h"

#include "Engine/Ui/Painter.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

Rectangle Intersect(const Rectangle& a, const Rectangle& b) {
    const Vector2 lower = glm::round(glm::max(Vector2(a.X, a.Y), Vector2(b.X, b.Y)));
    const Vector2 upper =
        glm::round(glm::min(Vector2(a.X + a.Width, a.Y + a.Height), Vector2(b.X + b.Width, b.Y + b.Height)));
    const Vector2 size = glm::max(upper - lower, Vector2(0));
    return {lower.x, lower.y, size.x, size.y};
}

}  // namespace

Canvas::Canvas(UserInterface& ui, std::string name, int order) : ui_(ui), order_(order) {
    name_ = std::move(name);
    JoinCanvas(this);
}

void Canvas::SetScale(float scale) {
    hasOwnScale_ = true;
    if (scale_ != scale) {
        scale_ = scale;
        FitScreen(screen_);
        RemeasureAll();
    }
}

void Canvas::FollowScale(float scale) {
    if (!hasOwnScale_) {
        SetScale(scale);
        hasOwnScale_ = false;
    }
}

void Canvas::FitScreen(Vector2 pixels) {
    screen_ = pixels;
    SetBounds({0, 0, pixels.x / scale_, pixels.y / scale_});
    PlaceSafeArea();
}

Element& Canvas::SafeArea() {
    if (!safeArea_) {
        safeArea_ = Add("SafeArea");
        PlaceSafeArea();
    }
    return *safeArea_;
}

void Canvas::KeepPlaced(std::function<void()> place) {
    place_ = std::move(place);
    place_();
}

void Canvas::PlaceSafeArea() {
    if (safeArea_) {
        const Rectangle safe = ui_.SafeArea();
        const Vector2 lower = Vector2(safe.X, safe.Y) / scale_;
        const Vector2 upper = (Vector2(safe.X + safe.Width, safe.Y + safe.Height) - screen_) / scale_;
        safeArea_->SetPlacement(Placement::Between({0, 0}, {1, 1}, lower, upper));
    }
    if (const auto call = place_) {
        call();
    }
}

bool Canvas::Render(FontLibrary& fonts) {
    if (IsSelfActive()) {
        Arrange();
    }
    if (!redraw_) {
        return false;
    }
    redraw_ = false;
    drawn_.Vertices.clear();
    drawn_.Indices.clear();
    drawn_.Commands.clear();
    Painter painter(drawn_, fonts, {0, 0, screen_.x, screen_.y});
    Paint(*this, Transform2D::Scale(Vector2(scale_)), painter);
    painter.Finish();
    return true;
}

void Canvas::Paint(const Element& element, const Transform2D& above, Painter& painter) {
    if (!element.active_) {
        return;
    }
    const Transform2D toScreen = above * element.ToParent();
    painter.SetTransform(toScreen);
    element.Draw(painter);
    const Rectangle clip = painter.Clip();
    if (element.clipping_) {
        const Rectangle inside =
            Intersect(clip, toScreen.BoundsOf({0, 0, element.bounds_.Width, element.bounds_.Height}));
        if (inside.Width <= 0 || inside.Height <= 0) {
            return;
        }
        painter.SetClip(inside);
    }
    for (const auto& child : element.children_) {
        Paint(*child, toScreen, painter);
    }
    painter.SetClip(clip);
}

void Canvas::FindHits(Element& element, const Transform2D& above, Vector2 point, std::vector<Element*>& hits) {
    if (!element.active_) {
        return;
    }
    const Transform2D toScreen = above * element.ToParent();
    const Vector2 inside = toScreen.Inverse()(point);
    const bool isHit = Rectangle{0, 0, element.bounds_.Width, element.bounds_.Height}.Contains(inside);
    if (element.clipping_ && !isHit) {
        return;
    }
    if (element.pointerTarget_ && isHit) {
        hits.push_back(&element);
    }
    for (const auto& child : element.children_) {
        FindHits(*child, toScreen, point, hits);
    }
}

}  // namespace Ordovan::Engine

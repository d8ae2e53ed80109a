/*
 * Turns a short text of shape words and numbers into a picture of how far each pixel is covered.
 * The constructor splits the text into parts, and Read makes each a function that gives the
 * distance to its edge, negative inside. Cover then joins these distances in the order of the
 * parts and turns them into soft edges. Drawings count from 0 to 100, while everything after
 * parsing works from 0 to 1.
 */
#include "UI/Look/Pictures/GlyphShape.h"

#include <numbers>
#include <sstream>
#include <utility>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::UI {

using Engine::Vector2;

namespace {

// Half the width of a stroke.
constexpr float Stroke = 0.065f;

float ToSegment(Vector2 point, Vector2 a, Vector2 b) {
    const Vector2 way = b - a;
    // The lower bound avoids a division by zero when both ends coincide; the result is then the
    // distance to that point.
    const float share = glm::dot(point - a, way) / std::max(glm::dot(way, way), 1e-6f);
    return glm::distance(point, a + way * std::clamp(share, 0.0f, 1.0f));
}

Vector2 OnCircle(Vector2 center, float radius, float degrees) {
    const float angle = glm::radians(degrees);
    return center + radius * Vector2(std::cos(angle), std::sin(angle));
}

float ToArc(Vector2 point, Vector2 center, float radius, float from, float to) {
    const Vector2 way = point - center;
    const float angle = glm::degrees(std::atan2(way.y, way.x)) - from;
    // Wraps the angle into 0 to 360, counted from the start of the arc. For an arc from -55 to
    // 180, direction -90 becomes 325, beyond the span of 235, so the nearer end counts.
    if (angle - 360 * std::floor(angle / 360) <= to - from) {
        return std::abs(glm::length(way) - radius);
    }
    return std::min(glm::distance(point, OnCircle(center, radius, from)),
                    glm::distance(point, OnCircle(center, radius, to)));
}

/// To the edge of a closed polygon, and whether the point lies in it.
std::pair<float, bool> ToPolygon(Vector2 point, const std::vector<Vector2>& corners) {
    float distance = INFINITY;
    bool inside = false;
    Vector2 a = corners.back();
    for (const Vector2& b : corners) {
        distance = std::min(distance, ToSegment(point, a, b));
        // Counts the edges crossed to the right of the point; an odd number means inside. Level
        // edges fail the first test, which also keeps the division from having a zero divisor.
        if ((a.y > point.y) != (b.y > point.y) && point.x < b.x + (point.y - b.y) * (a.x - b.x) / (a.y - b.y)) {
            inside = !inside;
        }
        a = b;
    }
    return {distance, inside};
}

std::vector<Vector2> StarCorners(Vector2 center, float outer, float inner) {
    std::vector<Vector2> corners;
    for (int i = 0; i < 10; ++i) {
        corners.push_back(OnCircle(center, i % 2 == 0 ? outer : inner, static_cast<float>(i) * 36 + 90));
    }
    return corners;
}

}  // namespace

GlyphShape::GlyphShape(std::string_view drawing) {
    std::istringstream words{std::string(drawing)};
    std::string word;
    bool more = static_cast<bool>(words >> word);
    while (more) {
        const bool isCut = word == "cut";
        if (isCut) {
            words >> word;
        }
        std::vector<float> numbers;
        std::string next;
        // Reads numbers up to the first word that is none. That word already belongs to the next
        // part, so it is carried over below instead of being read again.
        while ((more = static_cast<bool>(words >> next))) {
            const auto number = ParseNumber<float>(next);
            if (!number) {
                break;
            }
            numbers.push_back(*number / 100);
        }
        parts_.push_back({Read(word, numbers), isCut});
        word = next;
    }
}

GlyphShape::Distance GlyphShape::Read(std::string_view word, const std::vector<float>& numbers) {
    std::vector<Vector2> points;
    // Pairs up the numbers and ignores a single one left over. For "dot 50 50 9" that gives one
    // point, and the radius is fetched by its index.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
        points.emplace_back(numbers[i], numbers[i + 1]);
    }
    const auto number = [&](std::size_t index) { return numbers.at(index); };
    if (word == "line") {
        return [points](Vector2 at) { return ToSegment(at, points[0], points[1]) - Stroke; };
    }
    if (word == "dot") {
        return [points, radius = number(2)](Vector2 at) { return glm::distance(at, points[0]) - radius; };
    }
    if (word == "ring") {
        return [points, radius = number(2)](Vector2 at) {
            return std::abs(glm::distance(at, points[0]) - radius) - Stroke;
        };
    }
    if (word == "arc") {
        // Angles are degrees, so this undoes the division by 100 from parsing.
        return [points, radius = number(2), from = number(3) * 100, to = number(4) * 100](Vector2 at) {
            return ToArc(at, points[0], radius, from, to) - Stroke;
        };
    }
    if (word == "loop") {
        return [points](Vector2 at) { return ToPolygon(at, points).first - Stroke; };
    }
    if (word == "area" || word == "star") {
        if (word == "star") {
            points = StarCorners(points[0], number(2), number(3));
        }
        return [points](Vector2 at) {
            const auto [distance, inside] = ToPolygon(at, points);
            return inside ? -distance : distance;
        };
    }
    throw FormatError("No shape of a sign: " + std::string(word));
}

std::vector<std::uint8_t> GlyphShape::Cover(int size) const {
    const auto pixels = static_cast<float>(size);
    std::vector<std::uint8_t> cover;
    for (int i = 0; i < size * size; ++i) {
        const Vector2 at = (Vector2(i % size, i / size) + 0.5f) / pixels;
        float distance = INFINITY;
        for (const Part& part : parts_) {
            // A cut removes only from the parts before it; what follows is added on top again.
            distance = part.IsCut ? std::max(distance, -part.To(at)) : std::min(distance, part.To(at));
        }
        // Scaled to pixels, the edge fades over one pixel: half a pixel inside gives 255, the edge
        // itself 128, half a pixel outside 0. With no parts the distance stays infinite and the
        // cover is 0.
        cover.push_back(static_cast<std::uint8_t>(std::lround(255 * std::clamp(0.5f - pixels * distance, 0.0f, 1.0f))));
    }
    return cover;
}

}  // namespace Ordovan::UI

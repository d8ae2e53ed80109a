/*
 * Moves thrown pieces under gravity and has each leave puffs behind it, until it reaches the
 * ground or its time is up.
 */
#include "Presentation/Effects/Kit/Cinders.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// Pieces beyond this aren't thrown at all.
constexpr std::size_t MostPieces = 40;
constexpr float MostSeconds = 2;
constexpr float SecondsBetweenPuffs = 0.028f;
constexpr float Fall = 19;

}  // namespace

void Cinders::Throw(const Vector3& at, int count, float size, const Vector3& drift) {
    for (int i = 0; i < count && pieces_.size() < MostPieces; ++i) {
        // Starts over after 1000, which keeps the float exact enough for the angles.
        const float number = static_cast<float>(++thrown_ % 1000);
        const float angle = 2.39996f * number;
        const float share = std::fmod(0.618034f * number, 1.0f);
        // Speed grows with the root of size, so the distance flown grows about with size itself.
        const float out = (6 + 9 * share) * std::sqrt(size);
        pieces_.push_back(
            {.Place = at,
             .Velocity = drift * (0.4f + share) +
                         Vector3(out * std::cos(angle), (17 - 7 * share) * std::sqrt(size), out * std::sin(angle)),
             .Size = size * (0.34f + 0.2f * share)});
    }
}

void Cinders::Fly(float seconds) {
    for (Piece& piece : pieces_) {
        piece.Age += seconds;
        piece.Velocity.y -= Fall * seconds;
        piece.Place += piece.Velocity * seconds;
        const float rest = 1 - piece.Age / MostSeconds;
        // A first frame of 0.05 seconds owes the puffs due at 0 and 0.028, set 0.05 and 0.022
        // seconds back along the way.
        for (; rest > 0 && piece.NextPuff <= piece.Age; piece.NextPuff += SecondsBetweenPuffs) {
            // Where it was when it was due: slow frames leave no gaps.
            const Vector3 place = piece.Place - piece.Velocity * (piece.Age - piece.NextPuff);
            smoke_.Burst(Puff::Trail, place, 1, piece.Size * (0.4f + 0.6f * rest));
        }
    }
    std::erase_if(pieces_, [](const Piece& piece) { return piece.Place.y <= 0 || piece.Age >= MostSeconds; });
}

}  // namespace Ordovan::Presentation

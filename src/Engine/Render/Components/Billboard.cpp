/*
 * Reorders the indices of billboards in place from far to near by a counting sort: depths are
 * measured first, then each drawer's boards are counted, then the saved corners are written back.
 * The vertices stay where they are.
 */
#include "Engine/Render/Components/Billboard.h"

#include <array>

namespace Ordovan::Engine {

void SortBillboards(RenderFrame& frame, const LoosePart& part) {
    // Into drawers by distance, since there may be thousands: what lies within one drawer is near enough to each other.
    constexpr std::size_t Drawers = 512;
    struct Board {
        std::array<std::uint32_t, 6> Corners;
        float Away;
    };
    static thread_local std::vector<Board> boards;
    boards.resize(part.IndexCount / 6);
    std::uint32_t* const indices = &frame.LooseIndices[part.FirstIndex];
    // The third row of the view matrix is the camera's forward in the world. The camera's position
    // would shift every depth alike, so it is left out.
    const Vector3 ahead(frame.View.View[0][2], frame.View.View[1][2], frame.View.View[2][2]);
    float nearest = std::numeric_limits<float>::max();
    float farthest = std::numeric_limits<float>::lowest();
    for (std::size_t i = 0; i < boards.size(); ++i) {
        Board& board = boards[i];
        std::copy_n(indices + 6 * i, 6, board.Corners.begin());
        const Vector3& corner = frame.LooseVertices[board.Corners[0]].Position;
        // These two corners lie opposite each other, so this is twice the centre's depth; the
        // factor cancels out in the scale.
        board.Away = glm::dot(ahead, corner + frame.LooseVertices[board.Corners[2]].Position);
        nearest = std::min(nearest, board.Away);
        farthest = std::max(farthest, board.Away);
    }
    // The farthest lands in drawer 0. The lower limit avoids dividing by zero when all are equally
    // far.
    const float scale = (Drawers - 1) / std::max(farthest - nearest, 1e-3f);
    const auto drawerOf = [&](const Board& board) { return static_cast<std::size_t>((farthest - board.Away) * scale); };
    std::array<std::uint32_t, Drawers + 1> starts{};
    for (const Board& board : boards) {
        ++starts[drawerOf(board) + 1];
    }
    // Counts sit one place late, so the sums give where each drawer begins: counts of 2, 0 and 3
    // become 0, 2, 2, 5.
    for (std::size_t drawer = 1; drawer <= Drawers; ++drawer) {
        starts[drawer] += starts[drawer - 1];
    }
    for (const Board& board : boards) {
        std::copy_n(board.Corners.begin(), 6, indices + 6 * starts[drawerOf(board)]++);
    }
}

}  // namespace Ordovan::Engine

#pragma once

// Makes the picture of a match on a server that this player's seat there has drawn, from the three things that arrive:
// which match it is, what only the player may know, and what their team sees.
//
//     PictureBuilder builder(bootstrap, formerPicture);   // one for each connection; the first has no former picture
//     builder.Stage(std::move(message));                  // a text of the type "private"
//     picture = builder.Build(*snapshot);                 // what SnapshotReceiver has made of the frames after it
//     for (const double credits : builder.News().Salvages) ...
//
// What did not change is the same object as in the picture before, also after a connection was made anew. Of crystal
// out of sight, the picture tells what the team saw last.

#include <cstdint>
#include <map>
#include <memory>

#include "Networking/Snapshots/SnapshotReceiver.h"
#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/PrivateText.h"

namespace Ordovan::Networking {

class PictureBuilder {
public:
    explicit PictureBuilder(const Bootstrap& bootstrap, std::shared_ptr<const Match::PlayerPicture> former = nullptr);

    /// Keeps a private text until its snapshot is there. Throws FormatError when too many wait.
    void Stage(Json message);
    /// Throws FormatError when the snapshot's text has not come or says what can't be.
    std::shared_ptr<const Match::PlayerPicture> Build(const TeamSnapshot& snapshot);
    /// What came with the last picture.
    const PlayerNews& News() const { return news_; }

private:
    RecipientBinding binding_;
    std::shared_ptr<const Match::MapBlueprint> map_;
    /// With all that holds for the whole match, also before the first snapshot.
    std::shared_ptr<const Match::PlayerPicture> last_;
    PlayerNews news_;
    /// By the revision of their snapshot.
    std::map<std::int64_t, Json> staged_;
};

}  // namespace Ordovan::Networking

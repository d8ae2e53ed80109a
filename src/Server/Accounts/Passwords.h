#pragma once

// What a server keeps of a password: enough to know it again, and of no use to a thief of the file. Reckoning it takes
// a tenth of a second and 32 MB on purpose.

#include <string>
#include <string_view>

namespace Ordovan::Server::Passwords {

std::string Hash(std::string_view password);
/// With an empty hash it answers false, and takes as long: nobody learns which names exist.
bool Matches(std::string_view password, std::string_view hash);

}  // namespace Ordovan::Server::Passwords

#pragma once

#include <string>
#include <string_view>

namespace server {

// Stands for something that opens a hospital, such as the id of an account, where it has to be found again:
// whoever reads what is stored can't log in with it.
std::string fingerprint(std::string_view secret);

}  // namespace server

// For a file of the database that a disk or a crash has damaged.
#pragma once

#include <string>

namespace server {

bool isDamaged(const std::string& file);

// Copies every table of a damaged file, as far as it can be read, into an empty one. What others refer to and
// is lost is there again, but empty: so a hospital keeps its rooms when only its name was lost. Where much is
// lost, and more than litter, all comes from `earlier`, a copy from when the file was whole: a hospital
// without its staff is none. False when the new one can't be stored.
bool salvage(const std::string& damaged, const std::string& earlier, const std::string& to);

}  // namespace server

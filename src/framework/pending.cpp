/*
 * Remembers in a static set which names it has logged, so repeats are silent.
 */
#include "framework/pending.h"

#include <set>
#include <string>

#include "framework/log.h"

void pending(std::string_view operation) {
    static std::set<std::string, std::less<>> told;
    if (told.emplace(operation).second) logInfo("not built yet: " + std::string(operation));
}

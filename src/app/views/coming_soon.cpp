/*
 * Passes the operation's name to pending and shows one fixed toast.
 */
#include "app/views/coming_soon.h"

#include "app/views/toast_tips.h"
#include "framework/pending.h"

namespace {
constexpr int not_built_yet = 670000;
}

void comingSoon(std::string_view operation) {
    pending(operation);
    toast(not_built_yet);
}

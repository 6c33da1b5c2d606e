/*
 * Finds the first of the given activities that goes on and names it in a toast. The order of the
 * list thus decides which text appears, and an empty list gives false without one.
 */
#include "ui/windows/busy.h"

#include <algorithm>

#include "app/views/toast_tips.h"

namespace {

int textFor(Busy what) {
    switch (what) {
        case Busy::emergency:
            return 502631;
        case Busy::editor:
            return 630507;
        case Busy::tournament:
            return 630105;
        case Busy::union_quest:
            return 690101;
        case Busy::inspector:
            return 609127;
        default:
            // Kinds without a case of their own, such as Busy::stage, share this text.
            return 605023;
    }
}

}  // namespace

bool isBusy(const std::vector<Busy>& with) {
    const auto first = std::ranges::find_if(with, goesOn);
    if (first == with.end()) return false;
    toast(textFor(*first));
    return true;
}

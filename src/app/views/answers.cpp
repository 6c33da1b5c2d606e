/*
 * Reads a server's answer as yes or no and, on no, picks the text that the player is shown.
 */
#include "app/views/answers.h"

#include <algorithm>

#include "app/views/refusals.h"
#include "app/views/toast_tips.h"

bool isDone(const Value& result) {
    return result.boolean() || result.text() == "1" || result.text() == "true";
}

bool doneOrTold(const Value& result, std::initializer_list<Refusal> refusals) {
    if (isDone(result)) return true;
    Refusals::getInstance().count();
    // If two refusals share a number, the first in the list wins.
    const auto* const refusal = std::ranges::find(refusals, result.whole(), &Refusal::number);
    toast(refusal == refusals.end() ? did_not_work : refusal->text);
    return false;
}

/*
 * Brings a new patient into the player's own hospital, after checking that it is on show and open.
 */
#include "app/life/let_in.h"

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/views/toast_tips.h"
#include "hospital/arrivals.h"

bool canLetIn() {
    constexpr int is_closed = 603271, is_away = 677504, open_to_nobody = -1;
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return false;
    const bool closed = hospital->conditions.flow == open_to_nobody;
    // Away from home, that message wins, even if the hospital on show is closed. Without a
    // hospital there is no message.
    if (closed || !app().isMyCity) toast(app().isMyCity ? is_closed : is_away);
    return !closed && app().isMyCity;
}

bool letIn(int model, const std::map<int, int>& traits) {
    hospital::Hospital* const own = canLetIn() ? OnShow::getInstance().own() : nullptr;
    // False both when nobody may come in and when addPatient() refuses.
    return own && addPatient(*own, {.model = model, .affixes = traits});
}

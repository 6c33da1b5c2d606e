/*
 * Keeps the sign on the unions' building and the greetings in step with applications and unread
 * letters. Changes of the union, of the letters and of the hospital all lead to show, which counts
 * anew and sets both, so no count is stored here.
 */
#include "ui/unions/union_building.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/map/objects_loader.h"
#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "ui/unions/union_pages.h"

namespace {

void openPage(UnionPage page) {
    openWindow(DialogId::unions, {}, page);
}

// Who can answer them.
std::size_t applicants() {
    // Counts as 0 for a member who may not lead, so neither sign nor greeting calls somebody who
    // couldn't answer.
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    return own.mayLead() ? own.apply_info.size() : 0;
}

}  // namespace

void UnionBuilding::begin() {
    auto& letters = UnionLetters::getInstance();
    // Without the building there is no sign, and show passes over it; the greetings still work.
    if (EntryBuilding* const building = ObjectsLoader::getInstance().building("union_building")) {
        constexpr float over_the_roof = 0.8f;
        // The page is picked at the tap, not when the sign is made: applications go before
        // letters.
        sign_ = building->addSign(
            "mailbox/mail_new.png", {building->size().width / 2, building->size().height * over_the_roof},
            [] { openPage(applicants() ? UnionPage::applications : UnionPage::letters); });
    }
    listening_.push_back(UnionMgr::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(letters.changed.listen([this] { show(); }));
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
    // Comes after the listeners, so what it brings is heard.
    letters.update();
    show();
}

void UnionBuilding::show() {
    const std::size_t unread = UnionLetters::getInstance().unread();
    // The sign depends on being in the own city, while the greetings below are counted wherever
    // the player is.
    if (sign_)
        Heralds::getInstance().show(Herald::union_letters, *sign_,
                                    app().isMyCity && (applicants() || unread));
    auto& greetings = Greetings::getInstance();
    greetings.count(Greeting::applicants, applicants(), [] { openPage(UnionPage::applications); });
    greetings.count(Greeting::union_letters, unread, [] { openPage(UnionPage::letters); });
}

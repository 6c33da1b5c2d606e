#include "ui/contests/stage_payment.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/contests/stage_mgr.h"
#include "app/controls/confirm_box.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/views/open_while.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"

void payForStage(std::function<void(bool with_ticket)> play) {
    using enum Busy;
    constexpr int patients_of_the_union = 690100;
    if (isBusy({emergency, summer, editor, tournament})) return;
    if (goesOn(union_quest)) return toast(patients_of_the_union);
    // Should the free ones be gone after all, nobody pays for what was free.
    if (StageMgr::getInstance().triesLeft() > 0) return agreeing({}, [&] { play(false); })();
    constexpr int none_left = 605031, another = 605029, ticket = 632161, start = 605002;
    constexpr Price price{.gems = stage_try_price};
    ConfirmBox::Question question{.text =
                                      std::string(getlang(none_left)) + "\n" + std::string(getlang(another))};
    if (const int tickets = HospitalInfo::getInstance().getStageTickets())
        question.choices.push_back({std::string(getlang(ticket)) + " x" + std::to_string(tickets),
                                    [play] { play(true); }, ConfirmBox::white});
    question.choices.push_back({std::string(getlang(start)),
                                [play = std::move(play)] {
                                    if (hasGems(stage_try_price)) play(false);
                                },
                                ConfirmBox::blue, price});
    engine::Node& box = ConfirmBox::show(*app().cur_scene, std::move(question));
    // At midnight there are free ones again.
    openWhile(box, [] { return StageMgr::getInstance().triesLeft() <= 0; });
    // Whoever wants to play the present one anew has no question left when it ends.
    box.own(StageMgr::getInstance().over.listen([&box] { box.remove(); }));
}

/*
 * Puts made-up staff, phone calls and reports into the running modules, so that the advisor's
 * windows can be looked at with something in them. Each scene starts from the hospital that
 * hud_sheet::atLevel8 sets up. The scenes for a single call go through ask(), which runs phone()
 * first and then opens the decision on top.
 */
#include "ui/advisor/advisor_sheet.h"

#include "app/advisor/advisor.h"
#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/advisor/advisor_view.h"
#include "ui/advisor/phone_call_view.h"
#include "ui/hud/hud_sheet.h"
#include "ui/windows/dialog_manager.h"

namespace {

// One call of each kind, as ask() takes the first that matches. The raise is for member "3", the
// key under which phone() files its doctor.
const PhoneCall samples[] = {
    {.kind = PhoneCall::no_room, .who = {{}, {}, {}}, .room_type = 101, .disease = 200001, .model = 300001},
    {.kind = PhoneCall::no_research, .who = {{}}, .room_type = 201, .disease = 201001, .model = 300100},
    {.kind = PhoneCall::raise, .member = "3"},
    {.kind = PhoneCall::emergency, .model = 300300},
    {.kind = PhoneCall::likes, .liked = 150, .money = 5000},
    {.kind = PhoneCall::praise, .disease = 200000, .model = 300000},
    {.kind = PhoneCall::special_patient,
     .disease = 207008,
     .model = 307800,
     .affixes = {{1000, 2}, {1003, 1}, {1005, 3}}},
};

void ask(engine::Node& screen, PhoneCall::Kind kind) {
    advisor_sheet::phone(screen);
    // The samples set no id, so the call is looked up among those PhoneCalls holds. Without a
    // match the list of calls simply stays open.
    for (const PhoneCall& event : PhoneCalls::getInstance().events()) {
        if (event.kind == kind) return showDecision(event.id);
    }
}

}  // namespace

void advisor_sheet::phone(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    constexpr int doctor = 11003;
    const auto learned = [](int room_type, int level) {
        // The room type doubles as creation time, which gives each skill a different one:
        // learned(200, 2) is created at 200.
        return Value{{"room_type", room_type}, {"level", level}, {"create_time", room_type}};
    };
    const Value member{{"id", doctor},
                       {"star", 3},
                       {"exp", 40},
                       {"a1", 60},
                       {"a2", 1200},
                       {"a3", 12},
                       {"skill_data", {{"100", learned(100, 5)}, {"200", learned(200, 2)}}}};
    // The member has to be on the roster before the calls are added, since one of them refers to
    // it.
    StaffRoster::getInstance().onMemberList({{"rt", serialize({{"3", member}})}});
    for (const PhoneCall& event : samples) PhoneCalls::getInstance().add(event);
    openWindow(DialogId::phone);
}
void advisor_sheet::missingRoom(engine::Node& screen) {
    ask(screen, PhoneCall::no_room);
}
void advisor_sheet::missingResearch(engine::Node& screen) {
    ask(screen, PhoneCall::no_research);
}
void advisor_sheet::raise(engine::Node& screen) {
    ask(screen, PhoneCall::raise);
}
void advisor_sheet::emergency(engine::Node& screen) {
    ask(screen, PhoneCall::emergency);
}
void advisor_sheet::likes(engine::Node& screen) {
    ask(screen, PhoneCall::likes);
}
void advisor_sheet::thanks(engine::Node& screen) {
    ask(screen, PhoneCall::praise);
}
void advisor_sheet::patientWithTraits(engine::Node& screen) {
    ask(screen, PhoneCall::special_patient);
}

void advisor_sheet::advisor(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    constexpr int no_room = 940, advanced_clinic = 101;
    // Calling show() directly passes by the silence setting and the rest between two pieces of
    // advice, which only apply on the way through Attention and say().
    AdvisorView::getInstance().show(wordsOf({no_room, advanced_clinic}), 2);
}
void advisor_sheet::happyAdvisor(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    constexpr int room_opened = 905, pharmacy = 200;
    AdvisorView::getInstance().show(wordsOf({room_opened, pharmacy}), 1);
}

void advisor_sheet::reports(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    // The window is opened first, so that it is there when the answer is dispatched below.
    DialogManager::getInstance().showWindow(DialogId::patient_log, true);
    std::vector<Value> left, said;
    for (int i = 0; i < 7; ++i) {
        // Seven departures over four models, 300000 to 300003. The first and the fifth have
        // out_type 2, the others 1. Their ages grow with the square of i: 0, 400, 1600 and so on
        // up to 14400.
        left.emplace_back(serialize({{"model", 300000 + i % 4},
                                     {"out_type", i % 4 ? 1 : 2},
                                     {"reasion", i + 1},
                                     {"fenxi", i + 1},
                                     {"add_time", app().server_time - 400 * i * i}}));
    }
    for (const int talk : {935, 907, 940, 919, 904}) {
        // The product is taken modulo 4000 before it is subtracted, so the ages come out of order:
        // 935 gives 84150 and thus 150, 907 gives 1630, 940 gives 600.
        said.emplace_back(serialize({{"id", talk},
                                     {"attr1", talk == 904 ? "7001" : "100"},
                                     {"add_time", app().server_time - 90 * talk % 4000}}));
    }
    // Serialized twice over, entries first and then the list of them, and sent through the same
    // dispatch that listeners are registered with.
    ServerMessages::getInstance().dispatch(
        "get_patient_log_resp",
        {{"out_rt", serialize(Value::list(left))}, {"msg_rt", serialize(Value::list(said))}});
}

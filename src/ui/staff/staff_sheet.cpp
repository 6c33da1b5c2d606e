/*
 * Puts a set of made-up people, gear and progress into the managers and then opens one staff
 * window on them. Each entry begins with employ, or with another entry that does, because the
 * windows look their members up in the roster that it fills. The data goes in through the same
 * handlers and messages as a server's answer, so the windows run their usual code. Member "1" is
 * the one prepared in most detail, and most entries show that one.
 */
#include "ui/staff/staff_sheet.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_info.h"
#include "app/staff/gear_bag.h"
#include "app/staff/staff_roster.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/server_messages.h"
#include "ui/staff/exclusive_view.h"
#include "ui/staff/exp_book_view.h"
#include "ui/staff/gear_picker.h"
#include "ui/staff/polish_view.h"
#include "ui/staff/rename_member_view.h"
#include "ui/staff/skill_view.h"

namespace {

// Ids are given by position in employ, counted from 1, and not by the kind's own id: "1" gets
// skills and gear there, "3" is simply the third.
constexpr const char *first = "1", *tired = "3";

// They stay where they are.
class Samples final : public StaffActions {
 public:
    // Every id gets an answer, even an unknown one, so a window never falls back to the empty
    // state here.
    std::optional<StaffState> member(const std::string& id) override {
        StaffState state;
        state.rests = rests_ == id;
        state.followed = followed_ == id;
        state.tired = id == tired;
        state.room_type = 100;
        return state;
    }
    void find(const std::string&) override {}
    void showMemberInfo(const std::string& id) override { openWindow(DialogId::member, id); }
    void pickUp(const std::string&) override {}
    void sendTo(const std::string&, const std::string&) override {}
    void keepInHand(const std::string&) override {}
    void leaveStudyRoom(const std::string&) override {}
    void rest(const std::string& id) override { rests_ = id; }
    void goToBed(const std::string&) override {}
    void stopResting(const std::string&) override { rests_.clear(); }
    // Only one id is kept: whoever is followed next replaces the last, and to stop following
    // anybody clears it.
    void follow(const std::string& id, bool follows) override { followed_ = follows ? id : ""; }

 private:
    std::string rests_, followed_;
    // Declared last, so it is destroyed first, before the strings that member() compares with.
    engine::Registration registration_ = Services::registerInterface<StaffActions>(*this);
};

// One skill under the keys that the server uses. The callers in employ pass 1, 2 and 3 as the last
// value, so no two skills share a time.
Value learned(int room_type, int level, int experience, int since) {
    return {{"room_type", room_type}, {"level", level}, {"cur_exp", experience}, {"create_time", since}};
}

}  // namespace

void staff_sheet::employ(engine::Node& screen) {
    struct Holder : engine::Node {
        Samples samples;
    };
    screen.add<Holder>();
    HospitalInfo::getInstance().begin();
    ServerMessages::getInstance().dispatch(
        "home_main_info", {{"rt", serialize({{"hl", 36}, {"hm", 1250000}, {"hg", 365}, {"home_jysz", 3}})}});
    auto& bag = GearBag::getInstance();
    bag.listen();
    // Each piece has the attribute asked for and a second fixed one, 63001 with 4. Piece 1 asks
    // for 63001 as well and so has it twice, with 11 and with 4.
    const auto piece = [](int model, bool in_bag, int attribute, int value) {
        return Value{
            {"model", model},
            {"show", in_bag},
            {"attr", Value::list({{{"t", attribute}, {"n", value}, {"a", 1}}, {{"t", 63001}, {"n", 4}}})}};
    };
    // Pieces 1 and 2 aren't shown in the bag because member "1" wears them, as set further down; 3
    // to 5 are there to be chosen.
    bag.setBagList({{"1", piece(63402, false, 63001, 11)},
                    {"2", piece(63203, false, 63004, 30)},
                    {"3", piece(63101, true, 63002, 400)},
                    {"4", piece(63103, true, 63002, 200)},
                    {"5", piece(63104, true, 63003, 2)}});

    Value staff = Value::table();
    int id = 0;
    for (const auto& kind : EmployeeRow::all()) {
        // Kinds from 40000 up are left out, and of the others only those whose id divides by 3 are
        // hired.
        if (kind.id >= 40000 || kind.id % 3) continue;
        // Runs from 1 to 12 and begins again. The first value gives 12 stars, 83 for a1 and 94 for
        // a3; the twelfth gives 1 star, 6 and 28, so the falling figures stay above zero.
        const int star = 1 + id % 12;
        Value member{{"id", kind.id},       {"star", 13 - star}, {"exp", 400 * star},
                     {"a1", 90 - 7 * star}, {"a2", 1200 * star}, {"a3", 100 - 6 * star}};
        // From here on id is the member's own number. The first one gets 14 stars, more than the
        // 12 that the formula reaches, and with them the gear and three skills that other entries
        // rely on.
        if (++id == 1) {
            member.set("star", 14);
            member.set("equipone", "1");
            member.set("equiptwo", "2");
            member.set("skill_data", {{"100", learned(100, 5, 1240, 1)},
                                      {"103", learned(103, 3, 520, 2)},
                                      {"200", learned(200, 1, 180, 3)}});
        }
        if (id == 2) member.set("name", "Dr Wonderful"), member.set("color", 2);
        // The key in this table is what the roster is later asked for, so it has to agree with the
        // constants at the top.
        staff.set(std::to_string(id), member);
    }
    StaffRoster::getInstance().onMemberList({{"rt", serialize(staff)}});
}

void staff_sheet::staff(engine::Node& screen) {
    employ(screen);
    openWindow(DialogId::staff);
}
void staff_sheet::member(engine::Node& screen) {
    employ(screen);
    // A std::any remembers the exact type put into it: a bare const char* wouldn't be found by a
    // cast to std::string.
    openWindow(DialogId::member, std::string(first));
}
void staff_sheet::recruits(engine::Node& screen) {
    employ(screen);
    // Only doctors are on offer, the other two lists are empty. 11003 is listed a second time
    // under "r_listed", so one card differs from the rest.
    Value doctors = Value::list({11000, 11003, 11006, 11009, 11012});
    StaffRoster::getInstance().onRecruits({{"d_rt", serialize(doctors)},
                                           {"n_rt", "{}"},
                                           {"c_rt", "{}"},
                                           {"r_listed", serialize(Value::list({11003}))},
                                           {"time", app().server_time - 600},
                                           {"cd", 3600},
                                           {"now", app().server_time}});
    openWindow(DialogId::recruit);
}
void staff_sheet::rename(engine::Node& screen) {
    employ(screen);
    // The member is dereferenced at once, so employ has to come first.
    showRenameMember(screen, *StaffRoster::getInstance().find(first));
}
void staff_sheet::gear(engine::Node& screen) {
    employ(screen);
    // Slot 3, because employ fills only the first two of this member.
    showGearPicker(screen, *StaffRoster::getInstance().find(first), 3);
}
void staff_sheet::polish(engine::Node& screen) {
    employ(screen);
    // The same "1" serves twice: first as the member's id, then as the id of the piece worn in
    // slot 1. The empty action stands where the staff window passes one that chooses another
    // piece.
    screen.add<PolishView>(first, 1, first, [] {});
    ServerMessages::getInstance().dispatch("equip_enchant_num_resp", {{"num", "1"}});
}
void staff_sheet::ten(engine::Node& screen) {
    // Brings the members and the open polishing window, which the ten lines are meant for.
    polish(screen);
    Value lines = Value::table();
    for (int i = 1; i <= 10; ++i)
        lines.set(i, {{"t", 63001 + i % 5}, {"n", i % 5 == 1 ? 200 * i : i + 4}, {"a", i % 3 + 1}});
    ServerMessages::getInstance().dispatch("equip_enchant10_resp",
                                           {{"result", true}, {"rs", serialize(lines)}});
}
void staff_sheet::ownGear(engine::Node& screen) {
    employ(screen);
    auto& member = *StaffRoster::getInstance().find(first);
    // Changes the roster's own member through the reference. Kind 40000 is among those that employ
    // leaves out, so it has to be put in here.
    member.kind = EmployeeRow::get(40000);
    member.gear_level = 3;
    screen.add<ExclusiveView>(*member.kind, member.id);
}
void staff_sheet::officers(engine::Node& screen) {
    employ(screen);
    openWindow(DialogId::officer);
}
void staff_sheet::exchange(engine::Node& screen) {
    employ(screen);
    openWindow(DialogId::trade_experience);
}
void staff_sheet::study(engine::Node& screen) {
    employ(screen);
    openWindow(DialogId::study, StudyPlace{first, "1"});
}
void staff_sheet::studied(engine::Node& screen) {
    employ(screen);
    // Level 3 with 520 is what employ gave this member for room type 103, so the window counts on
    // from the roster's figures. 43200 seconds are twelve hours.
    openWindow(
        DialogId::study_over,
        StudyResult{
            .place = {first, "1"}, .room_type = 103, .seconds = 43200, .speed = 12, .before = {3, 520}});
}
void staff_sheet::dormitory(engine::Node& screen) {
    employ(screen);
    DormMgr::getInstance().begin();
    // The dormitory unlocked here is the one the window is then opened on.
    ServerMessages::getInstance().dispatch("unlock_dorm_resp", {{"ret", "1"}, {"dorm_index", "1"}});
    openWindow(DialogId::dormitory, 1);
}
void staff_sheet::skill(engine::Node& screen) {
    employ(screen);
    // front() needs a list that isn't empty: employ gives this member three skills.
    showSkill(screen, first, StaffRoster::getInstance().getOrderSkillList(first).front(),
              SkillOf::staff_window);
}
void staff_sheet::book(engine::Node& screen) {
    employ(screen);
    screen.add<ExpBookView>(60013);
}

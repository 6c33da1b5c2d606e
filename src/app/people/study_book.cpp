/*
 * Turns taps about a course into server requests, and the server's answers into windows. tapped
 * and askToStop look the course up by member id and do nothing without one, or when the city isn't
 * the player's own. The time left picks the path: while some remains, the player is asked first,
 * and at zero the request to finish goes out at once. onStudy tells a begun course from an ended
 * one by the answer's state, and in either case has the staff copied anew.
 */
#include "app/people/study_book.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/prices/paying.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/open_while.h"
#include "app/views/send_once.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "framework/serialize.h"
#include "hospital/places.h"
#include "net/server_messages.h"

namespace {

// An unknown room type gives an empty name instead of reading through a null row.
std::string tradeOf(int room_type) {
    const auto* const room = RoomTypeRow::get(room_type);
    return room ? std::string(getlang(room->name)) : "";
}

// The member and the room are set last, so they replace fields of the same name from the caller.
void send(const char* request, const std::string& member_id, int room_type, Value fields = Value::table()) {
    fields.set("m_id", member_id);
    fields.set("study_room_type", std::to_string(room_type));
    sendOnce(request, fields);
}

// There is nothing to ask about a course that is over.
void askWhileStudying(const std::string& member_id, engine::Node& box) {
    // Captures the id and looks the course up at each check, so the box doesn't hold on to a
    // record that may have gone.
    openWhile(box, [member_id] {
        const MemberSkillRecord* const study = studyOf(member_id);
        return study && study->course->left() > 0;
    });
}

void askToHurry(const std::string& member_id, const MemberSkillRecord& study) {
    constexpr int left_text = 609149, yes = 603521, no = 603522;
    // Read once, so that the time in the text and the price belong together. The button keeps
    // copies of the price and the room type, as it is pressed later; hasGems is asked only then,
    // and nothing is sent if it says no.
    const int left = study.course->left();
    const int price = skipPrice(Wait::study, left);
    askWhileStudying(member_id,
                     ConfirmBox::show(*app().cur_scene,
                                      {.title = tradeOf(study.room_type),
                                       .text = fillText(left_text, formatTime(left)),
                                       .choices = {{std::string(getlang(no)), {}, ConfirmBox::white},
                                                   {std::string(getlang(yes)),
                                                    [member_id, price, room_type = study.room_type] {
                                                        if (hasGems(price))
                                                            send("study_cancle_cd", member_id, room_type);
                                                    },
                                                    ConfirmBox::blue,
                                                    {.gems = price}}}}));
}

}  // namespace

StudyBook::StudyBook(LiveHospital& people)
    : people_(people),
      listening_(ServerMessages::getInstance().listen(
          *this, {{"study_resp", &StudyBook::onStudy},
                  {"study_cancle_cd_resp", &StudyBook::onStudyCancelCountdown}})) {}

void StudyBook::choose(const std::string& member_id, const std::string& room_id) {
    openWindow(DialogId::study, StudyPlace{member_id, room_id});
}

void StudyBook::tapped(const std::string& member_id) {
    const MemberSkillRecord* const study = studyOf(member_id);
    if (!study || !app().isMyCity) return;
    // With time left this only opens the question. Otherwise state "2" asks for the end of the
    // course, and onStudy shows what came of it.
    if (study->course->left() > 0) return askToHurry(member_id, *study);
    send("study", member_id, study->room_type, {{"state", "2"}});
}

void StudyBook::askToStop(const std::string& member_id) {
    constexpr int question = 609142, stop = 609143;
    const MemberSkillRecord* const study = studyOf(member_id);
    if (!study || !app().isMyCity) return;
    // At zero there is nothing to break off: tapped sends the same state "2", but without
    // "cancle", so the course ends as finished and not as stopped.
    if (!study->course->left()) return tapped(member_id);
    // Runs only after the player's answer, so it owns copies and doesn't touch the study pointer.
    const auto end = [member_id, room_type = study->room_type] {
        send("study", member_id, room_type, {{"state", "2"}, {"cancle", true}});
    };
    askWhileStudying(
        member_id, StopBox::show(*app().cur_scene, fillText(question, tradeOf(study->room_type)), stop, end));
}

void StudyBook::onStudy(const Value& answer) {
    // Taken out and emptied before the answer is judged, so a refused request leaves no ids behind
    // for the next answer.
    const auto [room_id, member_id] = std::exchange(app().record<StudyRequest>(), {});
    if (!doneOrTold(answer["ret"])) return people_.copyStaff();
    // State "1" is a course that has begun. The ids come from the remembered request, and the
    // member is put in the room before the staff is copied; without a hospital of one's own on
    // show, that step is left out.
    if (answer["state"].text() == "1") {
        closeWindow(DialogId::study);
        const OnShow& on_show = OnShow::getInstance();
        if (on_show.own()) placeInRoom(*on_show.own(), on_show.idOf(member_id), on_show.rooms.idOf(room_id));
        return people_.copyStaff();
    }
    people_.copyStaff();
    // The result lies in the answer as serialized text and has to be unpacked before its fields
    // can be read.
    const Value rs = unserialize(answer["rs"]);
    openWindow(DialogId::study_over, StudyResult{.place = {rs["role_id"].text(), rs["room_id"].text()},
                                                 .room_type = rs["room_type"].whole(),
                                                 .seconds = rs["time_pass"].whole(),
                                                 .speed = rs["speed"].whole(),
                                                 .before = {rs["old_level"].whole(), rs["old_exp"].whole()},
                                                 .stopped = rs["cancle"].boolean()});
}

// Everything else comes with the result.
void StudyBook::onStudyCancelCountdown(const Value& answer) {
    doneOrTold(answer["ret"]);
}

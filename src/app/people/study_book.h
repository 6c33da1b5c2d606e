#pragma once

#include <string>

#include "app/records.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/slots.h"

class RoleManger;
struct MemberSkillRecord;

// What the server was asked for and hasn't answered yet: this member is to study in this room.
struct StudyRequest {
    static constexpr Reset reset = Reset::session;
    std::string reqStudy, reqStudyMember;
};

// Who learns what in the study rooms: what the player does about it, and what the server says to that.
class StudyBook {
 public:
    explicit StudyBook(RoleManger& people);

    // A member was put on a study room: the player chooses what it learns there.
    static void choose(const std::string& member_id, const std::string& room_id);
    // The sign over its head: when all is learned, it comes to an end, and before that gems can help.
    static void tapped(const std::string& member_id);
    // Whoever learns isn't taken away without a question.
    static void askToStop(const std::string& member_id);

 private:
    void study_resp(const Value& answer);
    void study_cancle_cd_resp(const Value& answer);

    RoleManger& people_;
    engine::Registration listening_;
};

// Somebody learns in this room, so that it can't be moved, stored or upgraded: the player is told so.
bool isLessonOn(const std::string& room_id);
// What somebody learns just now, or null.
const MemberSkillRecord* studyOf(const std::string& member_id);

#pragma once

#include <string>

#include "app/records.h"

struct MemberSkillRecord;

// What the server was asked for and hasn't answered yet: this member is to study in this room.
struct StudyRequest {
    static constexpr Reset reset = Reset::session;
    std::string reqStudy, reqStudyMember;
};

// Somebody learns in this room, so that it can't be moved, stored or upgraded.
bool isStudiedIn(const std::string& room_id);
// The same for who wants to do that: they are told so, or shown who has learned everything.
bool isLessonOn(const std::string& room_id);
// Opens what somebody's course there has come to; false while nobody's has ended.
bool showGraduate(const std::string& room_id);
// What somebody learns just now, or null.
const MemberSkillRecord* studyOf(const std::string& member_id);

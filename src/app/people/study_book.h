#pragma once

#include <string>

#include "engine/registration.h"
#include "framework/value.h"

class LiveHospital;

// Who learns what in the study rooms: what the player does about it, and what the server says to that.
class StudyBook {
 public:
    explicit StudyBook(LiveHospital& people);

    // A member was put on a study room: the player chooses what it learns there.
    static void choose(const std::string& member_id, const std::string& room_id);
    // The sign over its head: when all is learned, it comes to an end, and before that gems can help.
    static void tapped(const std::string& member_id);
    // Whoever learns isn't taken away without a question.
    static void askToStop(const std::string& member_id);

 private:
    void onStudy(const Value& answer);
    void onStudyCancelCountdown(const Value& answer);

    LiveHospital& people_;
    engine::Registration listening_;
};

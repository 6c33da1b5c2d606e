#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/life/names.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "hospital/hospital.h"

// The hospital on show, for whoever asks who lives in it, hears what happened, or changes something there. It
// knows no feature: each comes here by itself.
//
//     if (auto* const hospital = OnShow::getInstance().own()) openArrivals(*hospital, Hospital::stage);
//
//     listening_ = OnShow::getInstance().happened.listen([this](const auto& happenings) { count(happenings);
//     });
class OnShow : public SessionModule<OnShow> {
 public:
    // --- Who asks and who gives orders. The rules to call are in src/hospital, in the file of their theme.

    // Nothing before its people are there, in the layout editor, and on the way to another hospital.
    const hospital::Hospital* hospital() const { return hospital_.get(); }
    // The same for orders. Nothing during a visit either: nobody changes another player's hospital.
    hospital::Hospital* own() const;

    // By which text the server knows somebody, or a room, and the other way round.
    const std::string& textOf(hospital::Id person) const { return people.textOf(person); }
    hospital::Id idOf(const std::string& person) const { return people.idOf(person); }
    Names people, rooms;

    // --- Who listens.

    // Its people are there: after the start, on a visit, and when the player comes back from one or from the
    // layout editor.
    engine::Signal<> opened;
    // Before each frame it asks what it must know of the rest of the game. A feature that changes how people
    // live writes its own line, as long as it does so: the conditions begin anew each time.
    engine::Signal<hospital::Conditions&> asks;
    // What has happened since the last frame, in its order. Nothing may be changed meanwhile.
    engine::Signal<const std::vector<hospital::Happening>&> happened;
    // It has lived on by one step, a sixtieth of a second: for those who live in it without belonging to it.
    engine::Signal<hospital::Hospital&> lived;

    // --- For LiveHospital, which moves it on, and for tests that do without one.

    hospital::Hospital& open(std::unique_ptr<hospital::Hospital> hospital);
    void close();

 private:
    std::unique_ptr<hospital::Hospital> hospital_;
};

#include "app/people/hospital_news.h"

#include <algorithm>
#include <functional>

#include "app/life/on_show.h"
#include "app/people/person_camera.h"
#include "app/views/attention.h"
#include "app/views/death_banner.h"
#include "app/views/rescue_show.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/engine.h"

using hospital::Notice;

namespace {

// The picture beside what has happened to somebody.
ToastTips::Banner bannerOf(Notice::Text text) {
    using enum ToastTips::Banner;
    switch (text) {
        case Notice::not_itself:
            return blood;
        case Notice::possessed:
            return possessed;
        case Notice::in_coffin:
            return curse;
        case Notice::asleep:
            return napping;
        case Notice::fire:
            return fire;
        case Notice::cloud:
            return fart;
        default:
            return dung;
    }
}

// Of several it is the one that has come last; when it is over, the camera stays.
void showHazard(hospital::Hazard::Kind kind) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const hospital::Hazard* newest = nullptr;
    if (!hospital) return;
    for (const hospital::Hazard& hazard : hospital->hazards) {
        if (hazard.kind == kind && (!newest || hazard.until > newest->until)) newest = &hazard;
    }
    if (newest) showOnMap(newest->tile);
}

void showHeld(hospital::Hold why) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* newest = nullptr;
    if (!hospital) return;
    for (const hospital::Person& person : hospital->people) {
        if (person.held.why == why && (!newest || person.held.until > newest->held.until)) newest = &person;
    }
    if (newest) showOnMap(*hospital, newest->id);
}

// Where a tap on the banner leads: the player has only a minute to put out a fire, somewhere on six lands.
std::function<void()> wayTo(Notice::Text text) {
    switch (text) {
        case Notice::fire:
            return [] { showHazard(hospital::Hazard::Kind::fire); };
        case Notice::cloud:
            return [] { showHazard(hospital::Hazard::Kind::cloud); };
        case Notice::asleep:
            return [] { showHeld(hospital::Hold::asleep); };
        case Notice::in_coffin:
            return [] { showHeld(hospital::Hold::coffin); };
        default:
            return {};
    }
}

}  // namespace

void HospitalNews::hear(const hospital::Happening& happening) {
    if (const auto* arrived = std::get_if<hospital::Arrived>(&happening)) {
        if (arrived->new_disease) Attention::getInstance().tell(News::disease, arrived->m);
    } else if (const auto* left = std::get_if<hospital::Left>(&happening)) {
        // Nobody is called away to watch.
        const auto& attention = Attention::getInstance();
        if (left->saved && attention.mayBeCovered()) showRescue();
        if (!left->saved && left->ending == hospital::dead && attention.mayHear()) mourn();
    } else if (const auto* notice = std::get_if<Notice>(&happening)) {
        // An answer to the player, not news.
        if (notice->text == Notice::no_bed) return toast(notice->text);
        ToastTips::getInstance().addBanner(getlang(notice->text), bannerOf(notice->text),
                                           wayTo(notice->text));
    }
}

// Where many die, the band would hide those who can still be saved.
void HospitalNews::mourn() {
    constexpr double at_least_apart = 60;
    const double now = engine::clock().now();
    if (mourned_ && now - *mourned_ < at_least_apart) return;
    mourned_ = now;
    showDeath();
}

#include "app/people/hospital_news.h"

#include "app/rooms/constructs_mgr.h"
#include "app/views/death_banner.h"
#include "app/views/patient_views.h"
#include "app/views/rescue_show.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "hospital/departures.h"
#include "net/interfaces.h"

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

}  // namespace

void HospitalNews::hear(const hospital::Happening& happening) {
    if (const auto* arrived = std::get_if<hospital::Arrived>(&happening)) {
        if (arrived->new_disease) new_diseases_.push_back({arrived->m, arrived->model});
    } else if (const auto* left = std::get_if<hospital::Left>(&happening)) {
        if (left->saved) {
            showRescue();
        } else if (left->reason == hospital::dead) {
            showDeath();
        }
    } else if (const auto* notice = std::get_if<Notice>(&happening)) {
        ToastTips::getInstance().AddItemSpecil(getlang(notice->text), bannerOf(notice->text));
    }
}

void HospitalNews::showNewDisease() {
    auto* const cards = EventDelegate::get<PatientCards>();
    if (!cards || card_shown_ || new_diseases_.empty()) return;
    if (ConstructsMgr::getInstance().isPlacing()) return;
    const auto [disease, kind] = new_diseases_.front();
    card_shown_ = cards->showNewDisease(disease, kind, [this] { card_shown_ = false; });
    if (card_shown_) new_diseases_.erase(new_diseases_.begin());
}

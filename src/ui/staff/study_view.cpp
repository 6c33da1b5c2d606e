/*
 * Lets the player pick a trade and a course for one member of staff, shows what the course would
 * bring, and sends the request. asked() stores the place and builds the trade cards. From then on
 * trade_ and offer_ hold the choice, and both choose() and a tap on a course end in selectOffer(),
 * which redraws all that depends on the two. Until a trade is chosen trade_ is 0, and neither the
 * preview nor start() does anything. The member is looked up in the roster again at each step, not
 * kept by pointer.
 */
#include "ui/staff/study_view.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/people/study_book.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/views/offer_unless.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/interfaces.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/study_1_ui.layout";
constexpr int opens_at = 606302, too_many = 609145, is_at_top = 609153, level_text = 609155;

// A room that isn't found counts as level 0, so there is a speed to show even then.
int speedOf(const std::string& room_id) {
    const Room* const room = RoomMgr::getInstance().find(room_id);
    return studySpeed(room ? room->getRoomLevel() : 0);
}

// Gives the text that says why this trade can't be studied, or 0 when nothing stands in the way.
// The limit on the number of skills holds only for a trade the member doesn't have yet: with
// most_skills reached, a known trade can still go on until top_skill_level.
int whyNot(const RosterMember& member, int trade) {
    const auto level = member.getMemberSkill(trade);
    const auto skills = StaffRoster::getInstance().getOrderSkillList(member.id);
    return !level && skills.size() >= most_skills ? too_many
           : level.value_or(0) >= top_skill_level ? is_at_top
                                                  : 0;
}

}  // namespace

StudyView::StudyView(Panel& window) : window_(window) {
    // The layout counts its courses from 1 and the table from 0, so "course1" is study_offers[0].
    // It must have a button for each offer.
    for (std::size_t i = 0; i < study_offers.size(); ++i) {
        auto& course = widget<Button>(window, "course" + std::to_string(i + 1));
        course.onClick([this, i] { selectOffer(i); });
        widget<Label>(course, "time").setText(formatTime(study_offers[i].seconds));
    }
    widget<Button>(window, "start").onClick([this] { start(); });
    addDots(window, widget<engine::PageView>(window, "trades"));
    // The player hasn't forgotten whom it holds.
    window.every(2, [this] {
        // Reads place_ anew each time, so it goes by the member that asked() stored last. Without
        // the service, the turn is skipped.
        if (auto* const people = Services::get<StaffActions>()) people->keepInHand(place_.member_id);
    });
}

// Closes the window when the first argument isn't a StudyPlace or its member is no longer in the
// roster. The cards must be there before goOnWith() looks for one, and place_ must be set before
// anything that looks the member up.
void StudyView::asked(const std::any& extra1, const std::any& trade) {
    const auto* const place = std::any_cast<StudyPlace>(&extra1);
    const auto* const member = place ? StaffRoster::getInstance().find(place->member_id) : nullptr;
    if (!member) return closeWindow(DialogId::study);
    place_ = *place;
    showMember(*member);
    showTrades(*member);
    selectOffer(0);
    if (const auto* const again = std::any_cast<int>(&trade)) goOnWith(*again);
}

void StudyView::showMember(const RosterMember& member) {
    widget<Sprite>(window_, "portrait").setImage(portraitOf(member));
    showName(widget<Label>(window_, "name"), member);
    widget<Label>(window_, "star").setText(std::to_string(member.star));
    showSkillCells(window_, member);
}

// Builds the cards anew from the room types this member can study, by rising unlock level. A
// stable sort keeps types with the same level in the order of the table.
void StudyView::showTrades(const RosterMember& member) {
    std::vector<const RoomTypeRow*> trades;
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        if (canStudy(member.kind->tp, room)) trades.push_back(&room);
    }
    std::ranges::stable_sort(trades, {}, &RoomTypeRow::unlock_lv);
    constexpr std::size_t on_a_page = 8;
    auto& pages = widget<engine::PageView>(window_, "trades");
    pages.content().removeChildren();
    Panel* page = nullptr;
    for (const RoomTypeRow* const room : trades) {
        const bool closed = room->unlock_lv > HospitalInfo::getInstance().getLevel();
        // A page is full at eight children, and the next trade then begins another.
        if (!page || page->childCount() == on_a_page)
            page = &static_cast<Panel&>(pages.addPage(engine::makeFromLayout(layout, "trades")));
        auto& card = static_cast<Button&>(
            page->adopt(engine::makeFromLayout(layout, closed ? "closed_trade" : "trade")));
        // goOnWith() and choose() find a card by this name, so all three must build it alike.
        card.setName("trade" + std::to_string(room->id));
        widget<Sprite>(card, "picture").setImage("study/skill_" + std::to_string(room->id) + ".png");
        if (closed) {
            // Made now and copied into the handler, which runs long after this loop is over.
            const std::string words = fillText(opens_at, room->unlock_lv);
            widget<Label>(card, "opens").setText(fillText(level_text, room->unlock_lv));
            card.onClick([words] { ToastTips::getInstance().addItem(words); });
            continue;
        }
        widget<Label>(card, "name").setText(getlang(room->name));
        // A trade not learned yet counts as level 0 and shows no number.
        const int level = member.getMemberSkill(room->id).value_or(0);
        widget<Label>(card, "level").setText(level ? std::to_string(level) : "");
        card.onClick([this, room] { choose(*room); });
    }
    pages.arrange();
}

// Opens the page on which a given trade lies and chooses it, as if its card had been tapped.
// Nothing happens when the skill is at its top or no page has such a card. The member isn't tested
// for null, because asked() has found it just before calling this.
void StudyView::goOnWith(int trade) {
    const auto* const member = StaffRoster::getInstance().find(place_.member_id);
    if (member->getMemberSkill(trade).value_or(0) >= top_skill_level) return;
    auto& pages = widget<engine::PageView>(window_, "trades");
    const auto leaves = pages.content().children();
    const auto leaf = std::ranges::find_if(
        leaves, [trade](auto* one) { return one->find("trade" + std::to_string(trade)); });
    if (leaf == leaves.end()) return;
    // The distance from the first page is the page's number: a card on the second leaf gives 1.
    pages.showPage(static_cast<int>(leaf - leaves.begin()), 0);
    choose(*RoomTypeRow::get(trade));
}

// Disables the card of the chosen trade and enables the others, so a second tap on it does
// nothing. trade_ has to be set before selectOffer(), which draws nothing while it is 0.
void StudyView::choose(const RoomTypeRow& trade) {
    trade_ = trade.id;
    for (const engine::Node* const page : widget<engine::PageView>(window_, "trades").content().children()) {
        for (engine::Node* const card : page->children()) {
            if (auto* const button = dynamic_cast<Button*>(card))
                button->setEnabled(button->name() != "trade" + std::to_string(trade_));
        }
    }
    window_.find("nothing")->setVisible(false);
    window_.find("chosen")->setVisible(true);
    widget<Sprite>(window_, "sign").setImage(skillPicture(trade_));
    widget<Label>(window_, "trade").setText(skillName(trade_));
    selectOffer(offer_);
}

// Remembers the course even when no trade is chosen, so the trade that comes later starts with it.
// Otherwise it redraws the gain on every course, then the effect, worth, price and start button
// for the chosen one.
void StudyView::selectOffer(std::size_t offer) {
    offer_ = offer;
    const auto* const member = StaffRoster::getInstance().find(place_.member_id);
    if (!member || !trade_) return;
    // Stays at its defaults for a skill the member doesn't have, so the sums below work for
    // beginners too.
    SkillProgress known;
    if (const auto skill = member->skill_data.find(trade_); skill != member->skill_data.end())
        known = {skill->second.level.value_or(0), skill->second.cur_exp};
    const int speed = speedOf(place_.room_id);
    for (std::size_t i = 0; i < study_offers.size(); ++i) {
        auto& course = widget<Button>(window_, "course" + std::to_string(i + 1));
        const int gain = usefulStudy(trade_, known, studyExperience(speed, study_offers[i].seconds));
        widget<Label>(course, "gain").setText("+" + formatNumber(gain));
        // The course that is chosen is the one that can't be tapped.
        course.setEnabled(i != offer);
    }
    // What the skill will do once the course is over.
    const SkillProgress then = withStudy(trade_, known, studyExperience(speed, study_offers[offer].seconds));
    widget<Label>(window_, "effect").setText(skillEffect(trade_, then.level));
    // A course too short to reach level 1 is still valued as level 1, while the effect above is
    // given for the level really reached.
    showWorth(std::max(1, then.level));
    auto& start = widget<Button>(window_, "start");
    showPrice(start, {.money = study_offers[offer].price});
    offerUnless(start, whyNot(*member, trade_));
    window_.arrange();
}

// In experience, as all that the player can spend coins on.
void StudyView::showWorth(int level) {
    constexpr int cure_rate = 697883;
    // There may be no worth to tell; experience then counts as 0 and the cure rate is left blank.
    // The cure rate is also left blank when the experience has something to say, so it only stands
    // in where that is empty.
    const auto worth = worthOfSkill(place_.member_id, trade_, level);
    const LearnedMore more{.experience = worth ? worth->experience : 0};
    widget<Label>(window_, "worth").setText(learnedText(more));
    widget<Label>(window_, "cure_rate")
        .setText(worth && !more ? fillText(cure_rate, asPercent(worth->cure_rate)) : "");
}

// Does nothing without a member or a trade, or when isMeant() turns the price down. Otherwise the
// request is sent from the callback of afford().
void StudyView::start() {
    const auto* const member = StaffRoster::getInstance().find(place_.member_id);
    if (!member || !trade_ || !isMeant(study_offers[offer_].price)) return;
    // The callback holds copies of the choice and not the window, so it doesn't matter whether the
    // window is still there, or what is chosen in it, when the callback runs.
    afford({study_offers[offer_].price, 0}, [place = place_, trade = trade_, offer = offer_](bool) {
        Value request{{"state", "1"},
                      {"room_id", place.room_id},
                      {"m_id", place.member_id},
                      {"time", study_offers[offer].seconds},
                      {"study_room_type", std::to_string(trade)},
                      {"speed", speedOf(place.room_id)}};
        // The record of who studies where is written only when the request has gone out; a refused
        // repeat leaves the earlier record alone.
        if (trySendOnce("study", request)) app().record<StudyRequest>() = {place.room_id, place.member_id};
    });
}

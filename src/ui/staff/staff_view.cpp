/*
 * Runs the staff window: a list in three types, five rows to a page, with everything about one
 * chosen member beside it. The list holds only ids, which are looked up again whenever something
 * is drawn, so somebody may leave the roster at any time. Tabs, pager and callers set the type and
 * page, then showPage brings the page into range, settles who is chosen and lets choose redraw
 * rows and details. News from the roster, the gear bag and the server comes back through refresh
 * or, when the list itself has to change, listAnew. One popup at a time stands over the window.
 */
#include "ui/staff/staff_view.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/controls/tips_control.h"
#include "app/hospital_info.h"
#include "app/progress/better_rooms.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/offer_unless.h"
#include "app/views/staff_views.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/studies.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "net/interfaces/tutorial.h"
#include "net/server_messages.h"
#include "ui/staff/exclusive_view.h"
#include "ui/staff/exp_book_view.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/gear_picker.h"
#include "ui/staff/polish_view.h"
#include "ui/staff/rename_member_view.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/skill_view.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Types count from 1 to 3, and cleaners are the last. The rows are also the window's widgets
// "member1" to "member5", so both have to change together.
constexpr int kinds = 3, cleaners = 3, rows = 5;
constexpr double looks_again = 0.5;
constexpr int type_yes = 603102, dismissal = 600153, lovely_name = 501503, no_books = 690503;
constexpr int learned_in_study_room = 697702;

// Null while nobody offers the service, so callers check it before use.
StaffActions* actions() {
    return Services::get<StaffActions>();
}

// Without the service, or for a member it doesn't know, a default state comes back, and callers
// needn't tell the cases apart.
StaffState stateOf(const std::string& id) {
    return actions() ? actions()->member(id).value_or(StaffState{}) : StaffState{};
}

RosterMember* find(const std::string& id) {
    return StaffRoster::getInstance().find(id);
}

// Until there is a study room, nobody could learn anything.
bool canStudy() {
    return HospitalInfo::getInstance().getLevel() >= RoomTypeRow::get(study_room)->unlock_lv;
}

// Then one line says so for all four places of skills.
void showSkills(Panel& details, const RosterMember& member, const SkillTapped& tapped) {
    constexpr int opens_at = 502200;
    const bool is_cleaner = member.kind->tp == cleaners;
    // Skills already learned are shown even below the level that opens the study room. Cleaners
    // get neither the places nor the line.
    const bool has_places = canStudy() || !StaffRoster::getInstance().getOrderSkillList(member.id).empty();
    details.find("all_skills")->setVisible(!is_cleaner && has_places);
    details.find("no_skills")->setVisible(!is_cleaner && !has_places);
    widget<Label>(details, "opens").setText(fillText(opens_at, RoomTypeRow::get(study_room)->unlock_lv));
    showSkillCells(details, member, tapped);
}

// Why somebody can't be dismissed now, or 0.
int refusalFor(const RosterMember& member) {
    // The first reason that holds is the one told: somebody who is locked and in bed is refused
    // for the bed.
    const StaffState state = stateOf(member.id);
    if (state.in_bed) return 631950;
    if (state.studies) return 609147;
    if (state.in_coffin) return 607016;
    return member.lock ? 603110 : 0;
}

}  // namespace

// The listeners and buttons are set up before the first showing. Their actions hold this window's
// address, and listening_ keeps the registrations as long as the window itself.
StaffView::StaffView(Panel& window)
    : window_(window), tabs_(window, "tab", kinds, [this](int type) { showMemberByType(type); }) {
    auto& staff = StaffRoster::getInstance();
    listening_.push_back(staff.changed.listen([this](const std::string& id) {
        heardOf(id);
        showMarks();
    }));
    listening_.push_back(GearBag::getInstance().changed.listen([this] {
        refresh();
        showMarks();
    }));
    listening_.push_back(staff.gained.listen([this](const auto&) { refresh(); }));
    // A raise costs more with each level.
    keepUp(window, [this] {
        // More in the roster than in the list means newcomers, who need a new list. Otherwise
        // showPage will do, which drops whoever has left and keeps the order.
        const bool has_more =
            StaffRoster::getInstance().getMemberListByType(last_.type).size() > list_.size();
        has_more ? listAnew() : showPage();
    });
    // Putting gear on and taking it off are answered alike, by one handler.
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"change_member_name_resp", &StaffView::onChangeMemberName},
                {"equip_dress_resp", &StaffView::onGearDress},
                {"equip_undress_resp", &StaffView::onGearDress}}));
    bindButtons();
    // Energy and morale are read again twice a second, and only these two bars are touched, not
    // the whole page.
    window.every(looks_again, [this] { showCondition(); });
    showAll();
}

void StaffView::bindButtons() {
    const auto on = [this](const char* name, std::function<void()> action) {
        widget<Button>(window_, name).onClick(std::move(action));
    };
    // May step out of range for a moment: showPage puts the page back between 1 and the last.
    const auto turn = [this](int by) {
        page() += by;
        showPage();
    };
    on("previous", [turn] { turn(-1); });
    on("next", [turn] { turn(1); });
    on("raise", [this] { raise(chosen_); });
    on("dismiss", [this] { dismiss(); });
    // The window closes even when there is no service to pick anybody up.
    on("pick_up", [this] {
        if (actions()) actions()->pickUp(chosen_);
        closeWindow(DialogId::staff);
    });
    on("find", [this] {
        if (!actions()) return;
        // This find belongs to the service and is not the lookup by id above.
        actions()->find(chosen_);
        actions()->showMemberInfo(chosen_);
    });
    on("rename", [this] {
        if (const auto* const member = find(chosen_)) openPopup(showRenameMember(*window_.parent(), *member));
    });
    on("read", [this] {
        // 0 means that there is no book at hand, and then a toast says so instead of opening
        // anything.
        const int book = ExpBookView::bookAtHand();
        book ? openPopup(window_.parent()->add<ExpBookView>(book, chosen_)) : toast(no_books);
    });
    for (const auto& [name, about] : {std::pair{"help", TipsControl::Help::staff_skills},
                                      std::pair{"help_mood", TipsControl::Help::staff_mood}}) {
        auto& help = widget<Button>(window_, name);
        // The button is captured by reference, as it belongs to the window, but the topic by
        // value, because it changes with each turn of the loop.
        help.onClick([&help, about] { TipsControl::getInstance().explain(about, help); });
    }
    for (std::size_t place = 1; place <= most_skills; ++place) {
        auto& cell = widget<Panel>(*window_.find("details"), "skill" + std::to_string(place));
        widget<Button>(cell, "unknown").onClick([] { toast(learned_in_study_room); });
    }
}

// --- The list

void StaffView::showAll() {
    // The list has to be taken here, as showMemberByType takes it only when the type changes, and
    // this passes the type it already has.
    takeList();
    showMemberByType(last_.type);
}

// For a profession, as the recruiting window counts them, or for one member.
void StaffView::asked(const std::any& extra1, const std::any& extra2) {
    // The first extra is either a type or an id. The pointer form of any_cast gives null for the
    // wrong one, so both can be tried in turn. A type out of range moves to the nearest: 0 becomes
    // 1, and 7 becomes 3.
    if (const auto* const type = std::any_cast<int>(&extra1)) showMemberByType(std::clamp(*type, 1, kinds));
    const auto* const id = std::any_cast<std::string>(&extra1);
    const auto* const member = id ? find(*id) : nullptr;
    if (!member) return;
    // Set before takeList, which goes by it. showMemberByType then sees no change of type, so list
    // and page stay as turnTo left them.
    last_.type = std::clamp(member->kind->tp, 1, kinds);
    takeList();
    turnTo(*id);
    showMemberByType(last_.type);
    // Comes after the page is shown, because showPage would otherwise leave the first of the page
    // chosen.
    choose(*id);
    if (const auto* const slot = std::any_cast<int>(&extra2)) openSlot(*slot);
    if (std::any_cast<PointAt>(&extra2)) pointAtBooks();
}

// Until the player has found them. Where the bag has none, that button says what brings some.
void StaffView::pointAtBooks() {
    constexpr float beside = 36, scale = 0.9f;
    auto& books = widget<Button>(window_, "read");
    // A tap only hides the hand, so hand_ stays set and a second request in the same window adds
    // no other.
    if (hand_) return;
    auto& hand = addLoop(books, "newbieguide/hand_up", 1.0 / 12);
    hand.setName("guide_hand");
    hand.setRotation(90);
    hand.setScale(scale);
    books.setSpot(hand, {.free = true});
    hand.setPosition({-beside, books.size().height / 2});
    // The hand owns this listener, so the reference inside it doesn't outlast the hand.
    hand.own(books.clicking.listen([&hand] { hand.setVisible(false); }));
    hand_ = hand;
}

// Ids are kept and not pointers, so that nothing here points to a member who has left.
void StaffView::takeList() {
    list_.clear();
    for (const auto* const member : StaffRoster::getInstance().getMemberListByType(last_.type))
        list_.push_back(member->id);
}

// The chosen one stays chosen, whatever happens to others meanwhile.
void StaffView::heardOf(const std::string& id) {
    const auto* const member = find(id);
    const bool is_listed = std::ranges::find(list_, id) != list_.end();
    // Somebody listed who has left only loses the row for now; the id goes out of the list with
    // the next showPage.
    if (is_listed || !member || member->kind->tp != last_.type) return refresh();
    // Somebody whom the server didn't let go is back.
    listAnew();
}

void StaffView::listAnew() {
    takeList();
    // Turns to the page of the chosen one first, or showPage might find somebody else's page and
    // choose its first row.
    if (!chosen_.empty()) turnTo(chosen_);
    showPage();
}

void StaffView::turnTo(const std::string& id) {
    // Place 7 is on page 7 / 5 + 1 = 2. An id that isn't in the list counts as the place after the
    // last, which may give one page too many; showPage corrects that.
    const auto place = std::ranges::find(list_, id) - list_.begin();
    page() = static_cast<int>(place) / rows + 1;
}

int StaffView::pages() const {
    // Rounds up: 11 members need (11 + 4) / 5 = 3 pages. An empty list still has one page, so the
    // clamp in showPage has a valid range.
    return std::max(1, (static_cast<int>(list_.size()) + rows - 1) / rows);
}

std::vector<std::string> StaffView::membersOfPage() const {
    // The array is read directly because page() isn't const.
    const int page = last_.pages[static_cast<std::size_t>(last_.type) - 1];
    const auto first = static_cast<std::size_t>((page - 1) * rows);
    // With 7 members page 2 goes from 5 to 7 and has two rows. A page beyond the end gives an
    // empty vector.
    const auto end = std::min(first + rows, list_.size());
    return first < end ? std::vector(list_.begin() + static_cast<std::ptrdiff_t>(first),
                                     list_.begin() + static_cast<std::ptrdiff_t>(end))
                       : std::vector<std::string>();
}

void StaffView::showMemberByType(int type) {
    // Takes a new list only for another type, so a tap on the same tab doesn't change the order.
    if (std::exchange(last_.type, type) != type) takeList();
    tabs_.show(type);
    showPage();
}

void StaffView::showPage() {
    // Has to come before the pages are counted, or those who left would still take up places.
    std::erase_if(list_, [](const std::string& id) { return !find(id); });
    page() = std::clamp(page(), 1, pages());
    widget<Label>(window_, "page").setText(std::to_string(page()) + "/" + std::to_string(pages()));
    widget<Button>(window_, "previous").setEnabled(page() > 1);
    widget<Button>(window_, "next").setEnabled(page() < pages());
    window_.find("pager")->setVisible(pages() > 1);
    const auto members = membersOfPage();
    constexpr std::size_t rows_above_picture = 4;
    auto& coats = widget<Sprite>(window_, "room_left");
    // The picture fills the space of the free rows, so it needs a single page with 1 to 4 members;
    // their number picks the image, cloakroom_3 for three.
    coats.setVisible(pages() == 1 && !members.empty() && members.size() <= rows_above_picture);
    if (coats.visible()) coats.setImage("scenery/cloakroom_" + std::to_string(members.size()) + ".png");
    window_.find("details")->setVisible(!members.empty());
    window_.find("nobody")->setVisible(members.empty());
    // Whoever is chosen stays so while on this page; otherwise the first row is chosen, and on an
    // empty page nobody, as an empty id.
    const bool stays = std::ranges::find(members, chosen_) != members.end();
    choose(stays ? chosen_ : members.empty() ? "" : members.front());
    showMarks();
}

void StaffView::choose(const std::string& id) {
    // A first tap on dismissing counts only for the member it was meant for, so choosing another
    // takes it back. Choosing the same one again keeps it, but still redraws.
    if (std::exchange(chosen_, id) != id) dismissal_.forget();
    refresh();
}

void StaffView::refresh() {
    const auto members = membersOfPage();
    for (std::size_t i = 0; i < rows; ++i) {
        auto& row = widget<Button>(window_, "member" + std::to_string(i + 1));
        // Null for a row past the end and for somebody who has left: both hide the row.
        const auto* const member = i < members.size() ? find(members[i]) : nullptr;
        row.setVisible(member != nullptr);
        if (member) showRow(row, *member);
    }
    if (const auto* const member = find(chosen_)) showMember(*member);
    window_.arrange();
}

void StaffView::showMarks() {
    const auto mark = [this](const std::string& button, bool any) {
        window_.find(button)->find("new")->setVisible(app().isMyCity && any);
    };
    // The tabs look at the whole roster, as the list holds only the type that is open.
    for (int type = 1; type <= kinds; ++type) {
        mark("tab" + std::to_string(type),
             std::ranges::any_of(StaffRoster::getInstance().getMembers(), [type](const auto& one) {
                 return one.second.kind->tp == type && GearBag::getInstance().isMemberCanEquip(one.second);
             }));
    }
    const auto canWear = [](const std::string& id) {
        const auto* const member = find(id);
        return member && GearBag::getInstance().isMemberCanEquip(*member);
    };
    // On page 2 of 12 members this is 5: the mark for going back looks at the first five, the one
    // for going on skips ten and looks at the last two. The minimum keeps it within the list.
    const std::size_t first = std::min(static_cast<std::size_t>(page() - 1) * rows, list_.size());
    mark("previous", std::ranges::any_of(list_ | std::views::take(first), canWear));
    mark("next", std::ranges::any_of(list_ | std::views::drop(first + rows), canWear));
}

void StaffView::showRow(Button& row, const RosterMember& member) {
    // Whoever is chosen can't be chosen again by a tap.
    row.setEnabled(member.id != chosen_);
    // The id is copied, since the reference to the member is good only during this call.
    row.onClick([this, id = member.id] { choose(id); });
    widget<Sprite>(row, "portrait").setImage(portraitOf(member));
    showName(widget<Label>(row, "name"), member);
    showStar(row, member);
    row.find("cage")->setVisible(member.lock);
    row.find("can_wear")->setVisible(app().isMyCity && GearBag::getInstance().isMemberCanEquip(member));
    const StaffState state = stateOf(member.id);
    // The list begins with the best.
    const bool is_best = list_.size() > 1 && member.id == list_.front();
    for (const char* sign : {"best", "leads"}) row.find(sign)->setVisible(is_best);
    for (const char* sign : {"feels", "needs"}) row.find(sign)->setVisible(state.tired || state.wants_raise);
    // Being tired goes before wanting a raise when both are true, as there is room for one
    // picture.
    widget<Sprite>(row, "feels").setImage(state.tired ? "img/employee_tired.png" : "img/employee_raise.png");
    showSkillSigns(row, member);
    // Whoever could learn, and never has.
    row.find("learns")->setVisible(member.kind->tp != cleaners && canStudy() &&
                                   StaffRoster::getInstance().getOrderSkillList(member.id).empty());
}

// --- The chosen one

void StaffView::showMember(const RosterMember& member) {
    auto& details = widget<Panel>(window_, "details");
    widget<Sprite>(details, "portrait").setImage(fullPortraitOf(member));
    showName(widget<Label>(details, "name"), member);
    widget<Label>(details, "salary").setText(formatNumber(member.salary));
    showStar(details, member);
    showFigures(details, member);
    // Reads the member by chosen_ again and not from the argument; refresh passes that same one.
    showCondition();
    showGear(details, member, [this](int slot) { openSlot(slot); });
    showSkills(details, member, [this](const MemberSkillRecord& skill) {
        // In somebody else's city a tap on a skill opens nothing.
        if (app().isMyCity) openPopup(showSkill(*window_.parent(), chosen_, skill, SkillOf::staff_window));
    });

    const bool own = app().isMyCity, officer = member.kind->isOfficer();
    showRaise(widget<Button>(details, "raise"), member);
    for (const char* name : {"raise", "pick_up", "rename", "dismiss"})
        widget<Button>(details, name).setEnabled(own);
    widget<Button>(details, "read").setVisible(own);
    details.find("read")->find("new")->setVisible(own && hasBooksForAStar());
    constexpr int elite_stays = 698041, after_the_tutorial = 679843;
    // The first reason against it counts: an officer is told so even during the tutorial, and 0
    // stands for no reason.
    if (own)
        offerUnless(widget<Button>(details, "dismiss"), officer                      ? elite_stays
                                                        : interfaces::tutorialRuns() ? after_the_tutorial
                                                                                     : 0);
}

void StaffView::showCondition() {
    const auto* const member = find(chosen_);
    // The timer calls this too, also while nobody is chosen.
    if (!member) return;
    showState(widget<Panel>(window_, "energy"), member->hp, member->getMaxHp());
    showState(widget<Panel>(window_, "morale"), member->morale, member->getMaxMorale());
}

void StaffView::openSlot(int slot) {
    const auto* const wearer = find(chosen_);
    if (!wearer || !app().isMyCity) return;
    if (slot == own_gear) return openPopup(window_.parent()->add<ExclusiveView>(*wearer->kind, wearer->id));
    // Kept by the polishing window and run later, so it remembers the id and looks the member up
    // again.
    const auto choosePiece = [this, id = wearer->id, slot] {
        if (const auto* const member = find(id)) openPopup(showGearPicker(*window_.parent(), *member, slot));
    };
    // Slots count from 1 and the array from 0. Where the bag doesn't know the piece, the slot
    // counts as empty and the choice opens at once.
    const std::string worn = wearer->equip[static_cast<std::size_t>(slot) - 1];
    if (!GearBag::getInstance().find(worn)) return choosePiece();
    // openPopup closes the old popup as well, but only after its argument is made, so without this
    // line both would be on the screen for a moment.
    closePopup();
    openPopup(window_.parent()->add<PolishView>(wearer->id, slot, worn, choosePiece));
}

// --- Good-bye

void StaffView::dismiss() {
    const auto* const member = find(chosen_);
    if (!member) return;
    // Asked at the tap and not when the member is shown, because the state may have changed since.
    if (const int refusal = refusalFor(*member)) return toast(refusal);
    constexpr int special_staff = 50000;
    // From 50000 on the player has to type a word to confirm; for the others it takes a second tap
    // on the same member.
    if (member->kind->id >= special_staff) {
        const std::string& name = widget<Label>(*window_.find("details"), "name").text();
        ConfirmBox::show(window_, {.text = name + "\n" + std::string(getlang(type_yes)),
                                   .choices = {{std::string(getlang(dismissal)),
                                                [this, id = chosen_] { fire(id); }, ConfirmBox::red}},
                                   .typed_yes = true});
    } else if (dismissal_.on()) {
        fire(member->id);
    }
}

// The row goes at once; the one above it is chosen. Whoever was meant goes, whoever is chosen by then.
void StaffView::fire(const std::string& id) {
    // Taken before the row goes, to know which place it had.
    const auto members = membersOfPage();
    const auto place = std::ranges::find(members, id) - members.begin();
    ServerLink::getInstance().send("memberfire", {{"id", id}});
    // Both callers pass an id from outside the list. A reference to one of its own elements would
    // change while the others move up.
    std::erase(list_, id);
    showPage();
    const auto left = membersOfPage();
    // If the third row goes, place is 2 and the second row is chosen. If the top row goes, what
    // showPage chose stands.
    if (place > 0 && place <= static_cast<std::ptrdiff_t>(left.size()))
        choose(left[static_cast<std::size_t>(place) - 1]);
}

// --- What stands over the window

void StaffView::openPopup(engine::Node& popup) {
    // Whatever stood there goes first, so popup_ always means the one on the screen.
    closePopup();
    popup_ = popup;
}

void StaffView::closePopup() {
    if (popup_) popup_->remove();
}

void StaffView::onChangeMemberName(const Value& answer) {
    // A refusal leaves the popup open, so another name can be tried.
    if (!doneOrTold(answer["ret"])) return;
    if (answer["name"].exists()) {
        closePopup();
        toast(lovely_name);
    }
    refresh();
}

void StaffView::onGearDress(const Value& answer) {
    if (!doneOrTold(answer["result"])) return;
    closePopup();
    refresh();
}

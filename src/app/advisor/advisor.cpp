#include "app/advisor/advisor.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <tuple>
#include <vector>

#include "app/advisor/talk.h"
#include "app/app.h"
#include "app/daily/daily_login.h"
#include "app/devices/device_mgr.h"
#include "app/devices/worn.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/offline_rewards.h"
#include "app/progress/research.h"
#include "app/progress/told_move.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/attention.h"
#include "app/views/goods.h"
#include "data/characters.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces.h"

namespace {

constexpr int again_after = 300, longest_pause = 3600;
// What stops a cure is said again until it doesn't, and what grows worse sooner.
constexpr int longest_pause_for_cures = 900, worse_after = 180;

// What has been done is seen by itself, and soon no news any more.
int staleAfter(int type) {
    constexpr int done[] = {talk::room_opened, talk::research_done, talk::cured};
    return std::ranges::count(done, type) ? 15 : 60;
}

// Much mends itself: a patient finds another way, a room is about to open, a line gets shorter, and whoever
// works there may only be resting. But everybody has to pass the desk: there even a break is too long.
int mustLast(int type, int room_type = 0) {
    if (type == talk::no_nurse && room_type == desk_room) return 20;
    return type == talk::no_doctor || type == talk::no_nurse ? 60 : type == talk::long_line ? 30 : 5;
}

std::string nameOf(const TalkEvent& message) {
    const int subject = message.subject.value_or(0);
    const auto name = [](const auto* row, auto field) {
        return row ? std::string(getlang(row->*field)) : std::string();
    };
    switch (message.type) {
        case talk::research_done:
            return name(ResearchRow::get(subject), &ResearchRow::tech_name);
        case talk::died:
        case talk::no_research:
            return name(DiseaseRow::get(subject), &DiseaseRow::name);
        default:
            return name(RoomTypeRow::get(subject), &RoomTypeRow::name);
    }
}

// What matters most comes first.
enum class Weight { tonight, stops_a_cure, usual, can_wait };
Weight weightOf(const TalkEvent& message) {
    switch (message.type) {
        // Whoever has just come back wants to know what there is to do; after that it's seldom said.
        case talk::better_place:
        case talk::unread_books:
        case talk::better_room:
        case talk::worth_saving:
        case talk::better_doctor:
        case talk::better_nurse:
        case talk::paid_off:
        case talk::new_room_helps:
        case talk::new_room_is_idle:
        case talk::new_room_lacks_staff:
        case talk::tomorrow:
            return Weight::tonight;
        case talk::no_room:
        case talk::no_research:
        case talk::no_doctor:
        case talk::no_nurse:
        case talk::stored_room:
        case talk::long_line:
        case talk::closed:
            return Weight::stops_a_cure;
        case talk::research_done:
        case talk::room_opened:
        case talk::cured:
        case talk::green:
        case talk::bare:
        case talk::plants_are_dry:
            return message.many ? Weight::usual : Weight::can_wait;
        default:
            return Weight::usual;
    }
}

// One tap begins it, and all who wait for it are helped.
bool canBeResearched(const TalkEvent& message) {
    const auto* const disease =
        message.type == talk::no_research ? DiseaseRow::get(message.subject.value_or(0)) : nullptr;
    const auto line = disease ? Research::getInstance().line(disease->heal) : std::nullopt;
    return line && line->state == Research::Line::State::open;
}

std::string asMore(const LearnedMore& more) {
    return "+" + shortNumber(std::llround(more.experience));
}
// Where the longest line stands, another room is only named if nothing else is a better buy.
bool isBestRoom(int type) {
    const auto best = bestBuy();
    return best && best->is_within_reach && best->what == BestBuy::What::room && best->subject == type;
}

// What makes every cure worth more and costs nothing: somebody who works in the wrong place, or books that
// nobody has read.
std::vector<TalkEvent> freeLessons() {
    std::vector<TalkEvent> lessons;
    const auto move = bestMove();
    if (move && !wasToldToday(OnShow::getInstance().textOf(move->member)))
        lessons.push_back({talk::better_place});
    if (bestReader()) lessons.push_back({talk::unread_books});
    return lessons;
}

// What the coins are best spent on.
std::optional<TalkEvent> bestWish() {
    const auto best = bestBuy();
    if (best && isTooDear(*best)) return TalkEvent{talk::worth_saving};
    if (!best || !best->is_within_reach) return std::nullopt;
    if (best->what != BestBuy::What::hire) return TalkEvent{talk::better_room};
    return TalkEvent{best->subject == 1 ? talk::better_doctor : talk::better_nurse};
}

bool isAboutBuy(const TalkEvent& message) {
    constexpr std::array types = {talk::better_room, talk::worth_saving, talk::better_doctor,
                                  talk::better_nurse};
    return std::ranges::count(types, message.type) > 0;
}

bool isFreeLesson(const TalkEvent& message) {
    return message.type == talk::better_place || message.type == talk::unread_books;
}

bool isWish(const TalkEvent& message) {
    return isAboutBuy(message) || isFreeLesson(message);
}

bool isStillWished(const TalkEvent& message) {
    if (message.type == talk::better_place) return bestMove().has_value();
    if (message.type == talk::unread_books) return bestReader().has_value();
    const auto wish = bestWish();
    return wish && wish->type == message.type;
}

// Of all patients so far, in percent; a new hospital has none.
std::optional<int> cureRate() {
    const auto& so_far = HospitalInfo::getInstance();
    const int cured = so_far.getCuredPatients();
    const int all = cured + so_far.getDeadPatients() + so_far.getLeavePatient() + so_far.getExpelPatient();
    return all > 0 ? std::optional(cured * 100 / all) : std::nullopt;
}

// Nobody buys more of what only wants water.
TalkEvent withWhatIsThere(const TalkEvent& message) {
    const bool are_dry = message.type == talk::bare && isAnyWorn(DeviceKind::plant);
    return are_dry ? TalkEvent{.type = talk::plants_are_dry, .many = message.many} : message;
}

bool isAboutNewRoom(int type) {
    return type >= talk::new_room_helps && type <= talk::new_room_lacks_staff;
}

// Its words name a room, an illness or a number.
bool hasSubject(int type) {
    constexpr int with_subject[] = {
        talk::research_done, talk::room_opened, talk::cured,       talk::died,      talk::cure_rate,
        talk::long_line,     talk::no_room,     talk::no_research, talk::no_doctor, talk::no_nurse,
        talk::stored_room,   talk::paid_off,    talk::tomorrow};
    return std::ranges::count(with_subject, type) > 0 || isAboutNewRoom(type);
}

// Whoever it is about by now.
std::string wordsAboutFreeLesson(const TalkEvent& message, int text) {
    const auto& on_show = OnShow::getInstance();
    auto& staff = StaffRoster::getInstance();
    if (message.type == talk::unread_books) {
        const auto reader = bestReader();
        return reader ? fillText(text, staff.find(reader->member_id)->name(), asMore(reader->more)) : "";
    }
    const auto move = bestMove();
    const auto* const member = move ? staff.find(on_show.textOf(move->member)) : nullptr;
    if (!member) return "";
    const auto* const room = RoomTypeRow::get(on_show.hospital()->rooms.find(move->room)->type);
    return fillText(text, member->name(), getlang(room->name), asMore(move->more));
}

// As the windows say it in which that can be bought.
std::string wordsAboutBuy(int text) {
    const auto best = bestBuy();
    return best ? fillText(text, nameOf(*best), reasonFor(*best)) : "";
}
std::string wordsAboutLine(int room_type, int text) {
    constexpr int brings_more = 697879;
    const std::string_view name = getlang(RoomTypeRow::get(room_type)->name);
    return isBestRoom(room_type) ? fillText(brings_more, name, reasonFor(*bestBuy())) : fillText(text, name);
}

// Nothing is left to say, or to do.
bool opensBeforeOnesEyes(const TalkEvent& message) {
    return message.type == talk::room_opened && Attention::getInstance().seesHospital() &&
           Research::getInstance().isRoomOfUse(*message.subject);
}

// The board of reports keeps what was said, with its subject where the words need one.
void report(const TalkEvent& message) {
    Value said{{"id", message.type}};
    if (hasSubject(message.type)) said.set("attr1", std::to_string(message.subject.value_or(0)));
    ServerLink::getInstance().send("add_msg_log", said);
}

// Whoever asks for a room says what has to come first: a place for it, or its research.
std::string wordsAboutRoom(const TalkEvent& message) {
    constexpr int fits_nowhere = 690653, research_first = 692370;
    const auto* const disease =
        message.type == talk::no_research ? DiseaseRow::get(message.subject.value_or(0)) : nullptr;
    if (disease && !RoomMgr::getInstance().getRoomCountByType(disease->heal))
        return fillText(research_first, getlang(RoomTypeRow::get(disease->heal)->name));
    const int room = message.type == talk::no_room     ? message.subject.value_or(0)
                     : message.type == talk::no_lounge ? rest_room
                     : message.type == talk::no_toilet ? toilet_room
                                                       : 0;
    const auto* const row = RoomTypeRow::get(room);
    return !row || isPlaceLeftFor(room) ? "" : fillText(fits_nowhere, getlang(row->name));
}

// Another room is only asked for where it is the best buy, and fits.
bool isNoHelp(const TalkEvent& obstacle) {
    if (obstacle.type == talk::long_line) return !isBestRoom(*obstacle.subject);
    return obstacle.type == talk::stored_room && !isPlaceLeftFor(*obstacle.subject);
}

}  // namespace

std::optional<BestBuy> buyNamedBy(const TalkEvent& message) {
    const bool names_one =
        isAboutBuy(message) || (message.type == talk::long_line && isBestRoom(*message.subject));
    return names_one ? bestBuy() : std::nullopt;
}

std::string wordsOf(const TalkEvent& message) {
    const auto* const row = AdviceRow::get(message.type);
    if (!row) return "";
    if (std::string about_room = wordsAboutRoom(message); !about_room.empty()) return about_room;
    if (isFreeLesson(message)) return wordsAboutFreeLesson(message, row->message_id);
    if (isAboutBuy(message)) return wordsAboutBuy(row->message_id);
    if (message.type == talk::long_line) return wordsAboutLine(*message.subject, row->message_id);
    if (!hasSubject(message.type)) return std::string(getlang(row->message_id));
    if (message.type == talk::cured || message.type == talk::cure_rate)
        return fillText(row->message_id, message.subject.value_or(0));
    if (message.type == talk::paid_off)
        return fillText(row->message_id, shortNumber(std::llround(learnedInAnHour())));
    if (message.type == talk::tomorrow) {
        const auto& present = DailyLogin::getInstance().present(message.subject.value_or(1));
        return fillText(row->message_id, getlang(present.reward_name), present.reward_count);
    }
    const std::string name = nameOf(message);
    if (isAboutNewRoom(message.type)) {
        const std::string brought = Advisor::getInstance().newRooms().brought(message);
        return brought.empty() ? "" : fillText(row->message_id, name, brought);
    }
    constexpr int lacks_research = 698476;
    if (message.type == talk::room_opened && !Research::getInstance().isRoomOfUse(*message.subject))
        return fillText(lacks_research, name);
    return name.empty() ? "" : fillText(row->message_id, name);
}

bool isSettled(const TalkEvent& message) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return false;
    if (isWish(message)) return !isStillWished(message);
    switch (message.type) {
        case talk::long_line:
            return !isBestRoom(*message.subject);
        case talk::tomorrow:
            return DailyLogin::getInstance().day() >= message.subject;
        default:
            return !isStillAskedFor(message, *hospital, whatIsOnTheWay());
    }
}

Advisor::Advisor() {
    listening_.push_back(Services::registerInterface<interfaces::Advisor>(*this));
    listening_.push_back(
        RoomMgr::getInstance().roomOpened.listen([this](int type) { new_rooms_.opened(type); }));
    listening_.push_back(DeviceMgr::getInstance().firstOfItsKind.listen([this](int talk) { add({talk}); }));
    listening_.push_back(OnShow::getInstance().happened.listen([this](const auto& happenings) {
        const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
        if (!hospital || !app().isMyCity) return;
        const OnTheWay on_the_way = whatIsOnTheWay();
        for (const hospital::Happening& one : happenings) {
            const auto* const improved = std::get_if<hospital::RoomImproved>(&one);
            if (improved && broughtByUpgrade(*improved)) {
                // What an earlier upgrade had brought is out of date.
                std::erase_if(news_, [](const Waiting& old) { return old.message.type == talk::paid_off; });
                add({talk::paid_off});
            }
            const auto message = wordsAbout(one, *hospital, on_the_way);
            if (!message) continue;
            const auto remedy = message->type == talk::lost_patience
                                    ? remedyFor(*hospital, std::get<hospital::Left>(one).why)
                                    : std::nullopt;
            remedy ? mind(*remedy) : count(*message);
        }
    }));
    listening_.push_back(engine::scheduler().every(1, [this] { look(); }));
}

void Advisor::add2Message(int talk, int subject) {
    add({talk, subject});
}

void Advisor::add(const TalkEvent& wish) {
    const TalkEvent message = withWhatIsThere(wish);
    if (opensBeforeOnesEyes(message)) return;
    if (const auto found = said_.find(topicOf(message)); found != said_.end()) {
        const Said& said = found->second;
        const int pause = isWorse(message.many, said.many) ? std::min(worse_after, said.pause) : said.pause;
        if (second_ < said.when + pause) return;
    }
    const bool waits =
        std::erase_if(news_, [&](const Waiting& one) { return topicOf(one.message) == topicOf(message); });
    const auto rank = [](const Waiting& one) {
        return std::tuple(!canBeResearched(one.message), weightOf(one.message), -one.message.many);
    };
    const Waiting waiting{message, second_};
    news_.insert(std::ranges::upper_bound(news_, rank(waiting), {}, rank), waiting);
    if (waits) return;
    Attention::getInstance().tell(weightOf(message) <= Weight::stops_a_cure ? News::obstacle : News::advice);
}

// One patient who leaves is no news, half a dozen are.
void Advisor::count(const TalkEvent& message) {
    const auto* const row = AdviceRow::get(message.type);
    if (!row || row->min_data <= 0 || ++counts_[message.type] < row->min_data) return;
    counts_[message.type] = 0;
    add(message);
}

// Nobody need storm off for what can be had at once.
void Advisor::mind(TalkEvent remedy) {
    constexpr int some = 4;
    int& many = minded_[remedy.type];
    if (++many < some) return;
    remedy.many = std::exchange(many, 0);
    add(remedy);
}

void Advisor::look() {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || !app().isMyCity || app().isModify) return;
    ++second_;
    std::map<AdviceTopic, int> lasting;
    const OnTheWay on_the_way = whatIsOnTheWay();
    // That was not said in vain: what only the next level cures is news.
    for (const int room_type : on_the_way.research) said_.erase({talk::no_research, room_type});
    for (const TalkEvent& one : obstaclesIn(*hospital, on_the_way)) {
        if (lasting.contains(topicOf(one)) || isNoHelp(one)) continue;
        const int seconds = lasting[topicOf(one)] = lasting_[topicOf(one)] + 1;
        if (seconds >= mustLast(one.type, one.subject.value_or(0))) add(one);
    }
    lasting_ = std::move(lasting);
    std::erase_if(news_, [this](const Waiting& one) { return isMended(one.message); });
    for (const TalkEvent& one : conditionsIn(*hospital, second_)) add(one);
    for (const TalkEvent& verdict : new_rooms_.look()) add(verdict);
    adviseToBuy();
    tellOfTomorrow();

    const auto* const row = AdviceRow::get(talk::cure_rate);
    if (!row || row->time <= 0 || second_ % row->time) return;
    if (const auto rate = cureRate(); rate && *rate <= row->min_data) add({talk::cure_rate, *rate});
}

bool Advisor::isMended(const TalkEvent& message) const {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return false;
    // Whoever is in a contest buys nothing now, and moves nobody.
    if (isWish(message) && Attention::getInstance().doing() == Attention::Doing::competes) return true;
    const bool is_obstacle = (message.type >= talk::no_room && message.type <= talk::stored_room) ||
                             message.type == talk::long_line;
    if (is_obstacle && !lasting_.contains(topicOf(message))) return true;
    return isWish(message) ? !isStillWished(message) : !isStillAskedFor(message, *hospital, whatIsOnTheWay());
}

// As soon as the player has come back and does nothing but look at the hospital; then now and then.
void Advisor::adviseToBuy() {
    const auto* const row = AdviceRow::get(talk::better_room);
    if (!row || HospitalInfo::getInstance().getLevel() < row->min_data) return;
    if (second_ < next_wish_ || !Attention::getInstance().mayBeCovered()) return;
    // Before an hour of this very hospital is known, all figures are those of others. That takes some
    // seconds.
    constexpr int a_moment = 12;
    if (!Foresight::getInstance().hours().usual() && second_ < next_wish_ + a_moment) return;
    // What costs nothing is told at once.
    const std::vector<TalkEvent> lessons = freeLessons();
    for (const TalkEvent& lesson : lessons) add(lesson);
    // It is being found out what another room would bring. In a hospital that changes all the time, that
    // never ends.
    constexpr int longest_wait = 30;
    if (Foresight::getInstance().isBusy() && second_ < next_wish_ + longest_wait) return;
    const auto wish = bestWish();
    if (!wish && lessons.empty()) return;
    // Whoever is new has more to find out.
    next_wish_ = second_ + row->time / (HospitalInfo::getInstance().getLevel() < row->max_data ? 3 : 1);
    if (wish) add(*wish);
}

// Once an evening, when it has been a long one: whoever leaves off then knows what they come back for. It
// also says that the hospital goes on meanwhile.
void Advisor::tellOfTomorrow() {
    const auto* const row = AdviceRow::get(talk::tomorrow);
    const auto& calendar = DailyLogin::getInstance();
    if (!row || has_told_of_tomorrow_ || second_ < row->time || !calendar.tomorrows() ||
        !OfflineRewards::getInstance().goesOn() || !Attention::getInstance().mayBeCovered())
        return;
    has_told_of_tomorrow_ = true;
    add({talk::tomorrow, calendar.day() + 1});
}

// Praise is no comfort to whoever waits for a cure.
bool Advisor::isCureStopped() const {
    return std::ranges::any_of(lasting_, [](const auto& one) {
        return weightOf({one.first.first}) == Weight::stops_a_cure && one.second >= mustLast(one.first.first);
    });
}

std::optional<TalkEvent> Advisor::getNextMsg() {
    std::erase_if(news_,
                  [this](const Waiting& one) { return second_ - one.since > staleAfter(one.message.type); });
    if (news_.empty()) return std::nullopt;
    if (weightOf(news_.front().message) == Weight::can_wait && isCureStopped()) return std::nullopt;
    const TalkEvent next = news_.front().message;
    news_.erase(news_.begin());
    Said& said = said_[topicOf(next)];
    // Another death is news again; what stays as it was has been said in vain.
    constexpr int unhappy = 2;
    const auto* const row = AdviceRow::get(next.type);
    const bool stays = row && row->mood == unhappy && next.type != talk::died;
    const bool in_vain = stays && said.pause && second_ - said.when < 3 * said.pause;
    const int longest = weightOf(next) == Weight::stops_a_cure ? longest_pause_for_cures : longest_pause;
    said = {second_, in_vain ? std::min(2 * said.pause, longest) : again_after, next.many};
    if (next.type == talk::better_place) {
        if (const auto move = bestMove()) tellToMove(OnShow::getInstance().textOf(move->member));
    }
    if (isAboutNewRoom(next.type)) new_rooms_.isTold(next);
    report(next);
    return next;
}

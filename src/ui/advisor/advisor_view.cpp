/*
 * Shows the advisor's messages in a balloon, lets a tap on them lead to what helps, and leaves a
 * small robot behind that repeats them. Attention calls say(), which fetches the next message and
 * passes it to show(); letGo() then places and times the balloon, and stayBehind() swaps it for
 * the robot. Every new balloon starts with hide(), which clears the one before. balloon_ tells the
 * callbacks which balloon is current: one that is fading out is no longer in it.
 */
#include "ui/advisor/advisor_view.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "app/advisor/advisor.h"
#include "app/advisor/phone_calls.h"
#include "app/advisor/report_mark.h"
#include "app/advisor/talk.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/life/on_show.h"
#include "app/progress/better_rooms.h"
#include "app/progress/research.h"
#include "app/records/house_rules.h"
#include "app/views/attention.h"
#include "app/views/books_page.h"
#include "app/views/goods.h"
#include "app/views/heralds.h"
#include "app/views/staff_views.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/characters.h"
#include "data/lang.h"
#include "data/leave_reason.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/tap.h"
#include "net/interfaces.h"
#include "ui/advisor/phone_call_view.h"
#include "ui/patients/remedies.h"
#include "ui/rooms/choices.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/quiet_place.h"

using engine::Panel;
using engine::widget;

namespace {

// Somebody who goes on with something else has read it by then. The robot waits for longer, for whoever has
// only just come back.
constexpr double stays = 6, waits = 60, time_to_read = 3;
// So long one hears no more advice, unless something keeps patients from being cured.
constexpr double rests = 20;
constexpr engine::Size robot_size{62, 67};

// On this device, for this player.
std::string silenceKey() {
    return "show_board_msg" + app().player_id;
}
// Only this number means silence; silence(false) writes 0.
constexpr int silent = -1;

// Between the buttons, where one sees the street.
engine::Rect lowerEdge(engine::Size size) {
    constexpr float margin = 10, buttons = 110;
    // On a stage 1000 wide this leaves 780, starting at 110.
    return {buttons, margin, engine::stage().size().width - 2 * buttons, size.height};
}

// At the lower edge, or else at the upper one, below the banners that come in there. The hospital lies
// between.
engine::Point placeFor(const engine::Node& balloon) {
    constexpr float banners = 66;
    const engine::Size size = balloon.size();
    const engine::Rect low = lowerEdge(size);
    engine::Rect high = low;
    // y grows upwards and means the lower edge: with the ceiling at 600, a balloon 100 high gets
    // 434.
    high.y = ToastTips::getInstance().ceiling() - banners - size.height;
    return quietPlace(balloon, size, {low.x, low.y}, {low, high});
}

// Where the robot stays that was tapped.
engine::Point placeAround(float robot, const engine::Node& balloon) {
    const engine::Rect low = lowerEdge(balloon.size());
    // The balloon's right edge meets the robot's. A robot at 500 and a balloon 300 wide give 500 +
    // 62 - 300 = 262; for a robot at 150 it would be -88, so the left limit of 110 holds instead.
    const float beside = robot + robot_size.width - balloon.size().width;
    return {std::max(low.x, beside), low.y};
}

// At once: it costs nothing, and one sees who goes where.
void moveAsAdvised(const BestMove& move) {
    constexpr int brings_now = 697876;
    auto* const staff = Services::get<StaffActions>();
    if (!staff) return;
    const auto& on_show = OnShow::getInstance();
    staff->sendTo(on_show.textOf(move.member), on_show.rooms.textOf(move.room));
    toast(fillText(brings_now, shortNumber(std::llround(learnedInAnHour()))));
}

std::string framesOfRobot(int mood) {
    // Any mood other than 1 counts as unhappy. The frames are loaded here, before the caller uses
    // the prefix to name one.
    const std::string name = mood == 1 ? "happy" : "unhappy";
    engine::spriteFrames().load("effect/robot_" + name + ".plist");
    return "robot_" + name + "_";
}

engine::Action moves(int mood) {
    return repeatForever(animate(engine::framesOf(framesOfRobot(mood) + "%04d", 1.0 / 12, 11, 20)));
}

}  // namespace

std::function<void()> wayFromAdvice(const TalkEvent& message) {
    // An empty result means that a tap leads nowhere, and show() then hides the "go" part. Some
    // ways settle their target now, so that the tap does what the words said; others look it up
    // when tapped.
    const int subject = message.subject.value_or(0);
    const auto toRoom = [](int type) { return [type] { leadToRoom(type); }; };
    const auto toRecruits = [](int profession) {
        return [profession] { openWindow(DialogId::recruit, profession); };
    };
    switch (message.type) {
        case talk::no_research:
            return [] { openWindow(DialogId::research); };
        case talk::room_opened:
            // Only a room that is not of use yet leads on to research.
            if (Research::getInstance().isRoomOfUse(subject)) return {};
            return [] { openWindow(DialogId::research); };
        case talk::no_room:
        case talk::stored_room:
        case talk::long_line:
            return toRoom(subject);
        case talk::no_lounge:
            return toRoom(rest_room);
        case talk::no_toilet:
            return toRoom(toilet_room);
        case talk::no_doctor:
            return toRecruits(1);
        case talk::new_room_lacks_staff:
            // The subject must be a room type that has a row here.
            return toRecruits(RoomTypeRow::get(subject)->employs);
        case talk::better_place:
            // Worked out now and kept, so a better move found later doesn't replace the one the
            // player read about.
            return [move = bestMove()] {
                if (move) moveAsAdvised(*move);
            };
        case talk::unread_books:
            return [] {
                // Looked up at the tap, unlike the move above; if nobody is left to read, nothing
                // opens.
                if (const auto reader = bestReader())
                    openWindow(DialogId::staff, reader->member_id, PointAt::books);
            };
        case talk::no_nurse:
            return toRecruits(2);
        case talk::no_cleaner:
        case talk::dirty:
            return remedyFor(LeaveReason::litter, 0, 0);
        case talk::cold:
            return remedyFor(LeaveReason::cold, 0, 0);
        case talk::bare:
        case talk::plants_are_dry:
            return remedyFor(LeaveReason::plants, 0, 0);
        case talk::thirsty:
            return remedyFor(LeaveReason::thirst, 0, 0);
        case talk::better_room:
        case talk::better_doctor:
        case talk::better_nurse:
        case talk::worth_saving:
            // Fixed when the words appear, like the best move.
            return [best = bestBuy()] {
                if (best) leadTo(*best);
            };
        case talk::paid_off:
        case talk::new_room_helps:
            return [] { openWindow(DialogId::patient_limit); };
        case talk::tomorrow:
            return [] { DailyLogin::getInstance().visit(); };
        case talk::not_cured:
        case talk::unhappy_staff:
        case talk::tired_staff:
            return [] { openWindow(DialogId::staff); };
        case talk::died:
        case talk::cure_rate:
        case talk::lost_patience:
            // Who has left, why, and what would help.
            return [] { openWindow(DialogId::patient_log); };
        case talk::closed:
            // Where nobody came because the player was away, this very tap has let them in.
            if (app().record<HouseRules>().speed_buffer >= 0) return {};
            // With a negative speed_buffer the player still has something to set, so this goes to
            // the control page as well.
            [[fallthrough]];
        case talk::quiet:
            return [] { openWindow(DialogId::hospital_books, BooksPage::control); };
        default:
            return {};
    }
}

AdvisorView::AdvisorView() {
    Advisor::getInstance();
    for (const News what : {News::obstacle, News::advice}) {
        const auto may = [this, what](int) {
            // Nobody reads two bubbles at once.
            return !Heralds::getInstance().isAsking(Herald::new_function) &&
                   (what == News::obstacle || engine::clock().now() >= rests_until_);
        };
        // say() returns the balloon, or null when nothing was shown.
        listening_.push_back(Attention::getInstance().show(
            what, [this](int) { return say(); }, may));
    }
    listening_.push_back(PhoneCalls::getInstance().answering.listen(showDecision));
}

bool AdvisorView::isSilent() {
    return engine::store().integer(silenceKey()) == silent;
}

void AdvisorView::silence(bool wanted) {
    engine::store().setInteger(silenceKey(), wanted ? silent : 0);
    engine::store().flush();
}

engine::Node* AdvisorView::say() {
    const auto message = Advisor::getInstance().getNextMsg();
    const auto* const row = message ? AdviceRow::get(message->type) : nullptr;
    const std::string words = row ? wordsOf(*message) : "";
    // This comes before the question of silence, so a message without words doesn't reach the
    // reports either.
    if (words.empty()) return nullptr;
    if (isSilent()) {
        ReportMark::getInstance().add(*message);
        return nullptr;
    }
    show(words, row->mood, *message);
    return balloon_.get();
}

void AdvisorView::show(const std::string& words, int mood, const TalkEvent& about) {
    // This also forgets where the robot was tapped, which is why a tap on the robot sets
    // tapped_at_ only after calling show().
    hide();
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // balloon_ is empty then, and callers have to reckon with that.
    if (!layer) return;
    constexpr int above_windows = 100;
    Panel& balloon = loadLayout(*layer, "ui/advisor.layout", above_windows);
    widget<engine::Label>(balloon, "words").setText(words);
    // To what the words have named, whatever is found out while they are read.
    const auto way = wayFromAdvice(about);
    balloon.find("go")->setVisible(way != nullptr);
    balloon.arrange();
    widget<engine::Sprite>(balloon, "robot").run(moves(mood));
    // Without this the parts would not fade along with the balloon.
    balloon.setOpacityPassedOn(true);
    balloon.setOpacity(0);
    balloon.setScale(0.7f);
    balloon.run(together(engine::fadeIn(0.2), engine::scaleTo(0.25, 1)));
    // Below the words one sees the map, and what calls for a tap there.
    for (engine::Node* const part : balloon.children()) {
        // The message and the way are copied into the callback, which outlives this call. The
        // balloon is hidden before the way is taken, so that a window opened by it comes after the
        // balloon has been moved down.
        engine::onTap(*part, balloon, [this, about, way] {
            ReportMark::getInstance().hear(about);
            hide();
            if (way) way();
        });
    }
    // Has to be set before the first frame, as the callback in letGo() does nothing for a balloon
    // that isn't the current one.
    balloon_ = balloon;
    letGo(
        balloon, [this, mood, about] { stayBehind(mood, about); }, about);
}

// It looks for a place whenever it comes into sight, and goes once the player has read it and does something
// else.
void AdvisorView::letGo(engine::Node& balloon, std::function<void()> was_said, const TalkEvent& about) {
    struct Seen {
        double seconds = 0;
        bool has_place = false, is_left = false;
    };
    // Shared by the three callbacks below, which run after this function has returned.
    const auto seen = std::make_shared<Seen>();
    // The next frame then looks for a place again. The balloon owns this listener and the next, so
    // they don't outlast it.
    balloon.own(engine::engine().resized.listen([seen] { seen->has_place = false; }));
    balloon.own(engine::stage().touchBegan.listen([&balloon, seen](const engine::Touch& touch) {
        // A finger on the words means them.
        seen->is_left = std::ranges::none_of(balloon.children(), [&](const engine::Node* part) {
            // Hidden parts don't count, such as "go" when there is no way. Each touch decides
            // anew, so a later one on the words takes back an earlier one beside them.
            return part->visible() && part->hit(part->toLocal(touch.position));
        });
    }));
    // The player may just have begun that, or spent the coins for it.
    balloon.every(0.2, [this, about, named = buyNamedBy(about)] {
        // hide() rather than was_said(), so no robot stays behind to repeat what no longer holds.
        // The purchase named is worked out once, when the balloon appears.
        if (Advisor::getInstance().isMended(about) || (named && !isStillOffered(*named))) hide();
    });
    balloon.everyFrame([this, &balloon, was_said = std::move(was_said), about, seen](double seconds) {
        // While it fades out, the balloon still gets frames but must not be placed or counted any
        // more.
        if (balloon_.get() != &balloon) return;
        if (!balloon.visible()) {
            // Time out of sight doesn't count as reading time, and on its return the balloon looks
            // for a new place.
            seen->has_place = false;
            return;
        }
        // The exchange sets the mark and returns the old one, so the search runs once and not in
        // every frame.
        if (!std::exchange(seen->has_place, true)) {
            const engine::Size size = balloon.size();
            const engine::Point corner = tapped_at_ ? placeAround(*tapped_at_, balloon) : placeFor(balloon);
            // The place is a corner but the position is the middle: 300 by 100 at (110, 10) is set
            // to (260, 60).
            balloon.setPosition(corner + engine::Point{size.width / 2, size.height / 2});
        }
        // Taken before the time is added, so the message is marked as heard in just the one frame
        // that passes three seconds.
        const bool was_read = seen->seconds >= time_to_read;
        seen->seconds += seconds;
        if (seen->seconds < time_to_read) return;
        if (!was_read) ReportMark::getInstance().hear(about);
        // A touch elsewhere during the first three seconds is remembered and takes effect when
        // they are over; without one the words stay for six.
        if (seen->is_left || seen->seconds >= stays) was_said();
    });
}

// The words are gone, and whoever wants to read them again taps the robot.
void AdvisorView::stayBehind(int mood, const TalkEvent& about) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!balloon_ || !layer) return;
    // Read before hide(), which lets go of the balloon. The robot then looks for its place
    // starting from where it spoke.
    const float spoke_at = balloon_->find("robot")->toScreen({}).x;
    hide();
    // For mood 1 this names the frame "#robot_happy_0011".
    auto& robot = layer->add<engine::Sprite>("#" + framesOfRobot(mood) + "0011");
    robot_ = robot;
    robot.setName("advisor");
    robot.setRoom(robot_size);
    const engine::Rect street = lowerEdge(robot_size);
    const engine::Point corner = quietPlace(robot, robot_size, {spoke_at, street.y}, {street});
    robot.setPosition(corner + engine::Point{robot_size.width / 2, robot_size.height / 2});
    engine::onTap(robot, [this, mood, about, corner] {
        show(wordsOf(about), mood, about);
        // Set before the new balloon's first frame, which then opens it around the robot's old
        // place instead of searching for one.
        tapped_at_ = corner.x;
        if (!balloon_) return;
        Attention::getInstance().interrupt(*balloon_);
        // This balloon didn't come by way of say(), so it checks for itself whether it may still
        // be heard.
        balloon_->every(0.2, [this] {
            if (!Attention::getInstance().mayHear()) hide();
        });
    });
    robot.every(0.2, [this, &robot, about, waited = 0.0]() mutable {
        const Attention& attention = Attention::getInstance();
        // Out of sight the robot goes on counting, so its minute runs on behind a window too.
        robot.setVisible(attention.mayHear() && !attention.isTelling());
        if ((waited += 0.2) > waits || Advisor::getInstance().isMended(about)) hide();
    });
}

void AdvisorView::hide() {
    if (robot_) robot_->remove();
    tapped_at_.reset();
    // When only the robot was there, the rest is not started again.
    if (!balloon_) return;
    engine::Node& balloon = *balloon_;
    // Emptied before the fade, so a second hide() during it finds nothing to do. The node itself
    // lives until the fade has ended.
    balloon_ = {};
    rests_until_ = engine::clock().now() + rests;
    // Otherwise a second tap during the fade would take the same way again.
    for (engine::Node* const part : balloon.children()) part->setTouchEnabled(false);
    // It may have led to a window, which opens over it.
    balloon.setZ(below_windows::news);
    balloon.run(sequence(engine::fadeOut(0.15), engine::removeNode()));
}

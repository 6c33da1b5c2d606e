#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// What comes unasked, the weightiest first.
enum class News {
    // It covers the hospital: only what nobody may miss does.
    result,      // of a contest
    leadership,  // of the union
    greeting,    // see Greetings
    debt,
    limit,    // nobody comes any more today
    verdict,  // the inspector's
    // It is said beside the hospital.
    level,     // of the hospital: at once, together with its coins
    lesson,    // the last words of the tutorial
    purpose,   // of the next quest
    button,    // one that the player hasn't had before
    function,  // what can be done now
    obstacle,  // to a cure
    disease,   // that nobody has had here before
    quest,
    goal,
    achievement,
    pass,  // a quest of the season pass
    advice,
};

// The one place that knows what the player is doing, and the one queue for all that comes unasked. Nobody
// else asks for hands, windows, contests or visits before speaking up, and nobody has a timer for it:
//
//     showing_ = attention.show(News::level, [](int level) { return &showCard(level); });
//     attention.tell(News::level, 7);
//
// Whoever hears of something tells it at once, and whoever shows it is called when its turn has come: the
// weightiest first, a moment after the last one, and never to somebody who has no eye for it. What is shown
// may not be true any more by then: look first. Nothing is lost before it was seen, and nothing comes twice;
// only what is said in passing comes soon or not at all.
class Attention : public SessionModule<Attention> {
 public:
    Attention();
    // The player is known: what the device has kept for them waits again.
    void begin();

    // --- What the player is doing

    // From what leaves them no eye for the hospital to what leaves them all their time.
    enum class Doing {
        waits,     // for the hospital, which loads
        reads,     // a window, a card or the side menu
        arranges,  // the hospital anew, in the layout editor
        visits,    // another hospital, or is on the way there
        learns,    // the first steps, from the tutorial
        places,    // a room, a device or somebody, who has no place yet
        chooses,   // one of the buttons around something
        competes,  // in an emergency, a challenge or the tournament, where every second counts
        taps,      // or has just done so, and the answer is on its way
        watches,
    };
    Doing doing() const { return doing_ ? doing_() : Doing::watches; }
    // A hospital is seen, and nothing lies over it.
    bool seesHospital() const { return doing() >= Doing::visits; }
    // A word may be said beside the own one.
    bool mayHear() const { return doing() >= Doing::competes; }
    // Something may cover it, or move the map.
    bool mayBeCovered() const { return doing() == Doing::watches; }
    // Somebody further up knows (ui/windows/doing.cpp).
    [[nodiscard]] engine::Registration watch(std::function<Doing()> doing);

    // --- What comes unasked

    // Shows it, and gives back the card or the words: the next one comes after they have gone. Words go when
    // the player turns to something else; whoever had no time to read them sees them once more, after that.
    // Null for what opens a window, or isn't true any more.
    using Show = std::function<engine::Node*(int about)>;
    // `may` says whether it can be shown yet.
    [[nodiscard]] engine::Registration show(News what, Show show, std::function<bool(int about)> may = {});
    // `about` is the level, the disease, ... What the server tells only once says when it was seen:
    // ServerMessages::whenSeen(). The device keeps what the game itself finds out, such as a new level.
    void tell(News what, int about = 0, std::function<void()> seen = {});
    // The same, for what no number can say.
    void tell(News what, std::function<engine::Node*()> show, std::function<void()> seen = {});
    // Words about something that the player may have done meanwhile: once `holds` says no, they are gone,
    // whether they still wait, are on the screen or would come back to it.
    void tellWhile(std::function<bool()> holds, News what, std::function<engine::Node*()> show);
    // It is over, or the player has found it in another way.
    void drop(News what, int about);
    bool isWaiting(News what) const;
    // Such a card, or such words, have been shown and are gone.
    engine::Signal<News> told;

    // These words can't wait, such as those about a fire: meanwhile nobody else speaks.
    void interrupt(engine::Node& words) { interruption_ = words; }
    // A window has opened: what was said beside the hospital doesn't lie over it for another moment.
    void giveWay();
    // Somebody is well, and one hears it: whatever comes next lets that ring out, and a new level, too.
    void letRing();
    bool isTelling() const { return interruption_ || on_show_; }
    // What is said now, or null.
    const engine::Node* words() const {
        return interruption_ ? interruption_.get() : on_show_ ? on_show_->node.get() : nullptr;
    }

 private:
    struct Item {
        News what;
        int about = 0;
        Show show;
        std::function<void()> seen;
        std::function<bool()> holds;
        double age = 0;  // in seconds in which it might have been told
    };
    struct Shown {
        Show show;
        std::function<bool(int about)> may;
    };
    struct OnShow : Item {
        engine::Handle<> node;
        double seconds = 0;
        bool is_seen = false, has_come_back = false;
    };

    void add(Item item);
    void postpone();
    bool mayHear(News what) const;
    bool mayCome(const Item& item) const;
    void look();
    void dropStale();
    void showNext();
    void wasSeen();
    void keep(News changed) const;

    std::function<Doing()> doing_;
    std::map<News, Shown> shows_;
    std::vector<Item> waiting_;  // in the order of their weight
    std::optional<OnShow> on_show_;
    engine::Handle<> interruption_;
    // For how long something might have been said, or have covered the hospital.
    double quiet_ = 0, free_ = 0;
    double rings_ = 0;  // for so long
    engine::Registration looking_;
};

// Takes these words away when they have been seen for so long.
void goAfter(engine::Node& words, double seconds, std::function<void()> leave = {});

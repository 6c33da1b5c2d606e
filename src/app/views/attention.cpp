#include "app/views/attention.h"

#include <algorithm>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>

#include "app/app.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/serialize.h"

namespace {

constexpr double look_every = 0.1, a_moment = 1, a_rest = 3, rings_out = 1;

// What the device keeps until it was seen, and under which name.
constexpr std::pair<std::string_view, News> kept[] = {{"level", News::level},
                                                      {"function", News::function},
                                                      {"disease", News::disease},
                                                      {"quest", News::quest},
                                                      {"goal", News::goal}};

std::string key() {
    return app().player_id + "_news";
}

constexpr bool covers(News what) {
    return what < News::level;
}

// A party, or what leads elsewhere: in a contest nobody has an eye for it.
constexpr bool waitsForContest(News what) {
    using enum News;
    return what == level || what == function || what == disease || what == quest || what == goal ||
           what == achievement || what == pass;
}

// What can wait comes to nobody who may be about to reach for something. A party is one with what it is for.
constexpr double restBefore(News what) {
    return what == News::level ? look_every : what >= News::debt && covers(what) ? a_rest : a_moment;
}

// A name is read at a glance; what a level brings, or a sentence, is not.
constexpr double timeToRead(News what) {
    constexpr double time_to_read = 3;
    const bool has_more = what == News::level || what == News::lesson || what == News::purpose ||
                          what == News::obstacle || what == News::advice;
    return has_more ? time_to_read : a_moment;
}

}  // namespace

Attention::Attention() {
    looking_ = engine::scheduler().everyFrame([this, since_last = 0.0](double seconds) mutable {
        for (since_last += seconds; since_last >= look_every; since_last -= look_every) look();
    });
}

// A hospital that has begun anew has its own news.
void Attention::begin() {
    engine::Store& store = engine::store();
    // An older game kept the cards of levels and the new functions by themselves.
    const std::string levels = "new_levels" + app().player_id, functions = app().player_id + "_new_functions";
    if (app().starts_over) {
        for (const std::string& name : {key(), levels, functions}) store.remove(name);
    }
    for (const auto& [place, one] : unserialize(store.text(key()))) {
        for (const auto& [name, what] : kept) {
            if (one["what"].text() == name) add({.what = what, .about = one["about"].whole()});
        }
    }
    if (!store.has(levels) && !store.has(functions)) return;
    for (const auto& [place, level] : unserialize(store.text(levels)))
        add({.what = News::level, .about = level.whole()});
    std::istringstream numbers(store.text(functions));
    for (int function; numbers >> function;) add({.what = News::function, .about = function});
    store.remove(levels);
    store.remove(functions);
    keep(News::level);
}

engine::Registration Attention::watch(std::function<Doing()> doing) {
    doing_ = std::move(doing);
    return engine::Registration([this] { doing_ = {}; });
}

engine::Registration Attention::show(News what, Show show, std::function<bool(int about)> may) {
    shows_[what] = {std::move(show), std::move(may)};
    return engine::Registration([this, what] { shows_.erase(what); });
}

void Attention::tell(News what, int about, std::function<void()> seen) {
    const auto isSame = [=](const Item& one) { return about && one.what == what && one.about == about; };
    const auto waiting = std::ranges::find_if(waiting_, isSame);
    Item* const same = waiting != waiting_.end()       ? &*waiting
                       : on_show_ && isSame(*on_show_) ? &*on_show_
                                                       : nullptr;
    if (!same) {
        add({.what = what, .about = about, .seen = std::move(seen)});
    } else if (seen) {
        // Whoever said it again hears of it, too.
        if (on_show_ && same == &*on_show_ && on_show_->is_seen) return seen();
        same->seen = [first = std::move(same->seen), second = std::move(seen)] {
            if (first) first();
            second();
        };
    }
    keep(what);
}

void Attention::tell(News what, std::function<engine::Node*()> show, std::function<void()> seen) {
    add({.what = what, .show = [show = std::move(show)](int) { return show(); }, .seen = std::move(seen)});
}

void Attention::tellWhile(std::function<bool()> holds, News what, std::function<engine::Node*()> show) {
    add({.what = what, .show = [show = std::move(show)](int) { return show(); }, .holds = std::move(holds)});
}

void Attention::add(Item item) {
    waiting_.insert(std::ranges::upper_bound(waiting_, item.what, {}, &Item::what), std::move(item));
}

void Attention::drop(News what, int about) {
    if (std::erase_if(waiting_,
                      [=](const Item& one) { return !one.show && one.what == what && one.about == about; }))
        keep(what);
}

bool Attention::isWaiting(News what) const {
    return std::ranges::count(waiting_, what, &Item::what);
}

void Attention::letRing() {
    rings_ = rings_out;
}

void Attention::dropStale() {
    // An achievement stands in its book. Minutes later, something else is what matters.
    constexpr double fresh = 20;
    if (doing() == Doing::waits) return;
    if (doing() != Doing::competes) {
        for (Item& item : waiting_) item.age += look_every;
    }
    const auto isStale = [](const Item& item) {
        return (item.what == News::achievement && item.age > fresh) || (item.holds && !item.holds());
    };
    for (const Item& item : waiting_) {
        if (isStale(item) && item.seen) item.seen();
    }
    std::erase_if(waiting_, isStale);
    if (on_show_ && on_show_->node && isStale(*on_show_)) on_show_->node->remove();
}

void Attention::look() {
    dropStale();
    rings_ = std::max(0., rings_ - look_every);
    const bool hears = !interruption_ && mayHear(), is_free = !interruption_ && mayBeCovered();
    engine::Node* const node = on_show_ ? on_show_->node.get() : nullptr;
    const bool is_silent = !on_show_ || (node && !node->visible());
    quiet_ = hears && is_silent ? quiet_ + look_every : 0;
    free_ = is_free && is_silent ? free_ + look_every : 0;
    if (!on_show_) return showNext();
    const News what = on_show_->what;
    if (!node) {
        wasSeen();
        on_show_.reset();
        return told(what);
    }
    if (!covers(what)) {
        if (hears && !mayHear(what)) return postpone();
        if (is_silent) {
            if (quiet_ < a_moment) return;
            on_show_->has_come_back = true;
            node->setVisible(true);
        }
        // Neither the end of a contest nor a party waits for the advisor's last word.
        const News next = waiting_.empty() ? what : waiting_.front().what;
        const bool gives_way =
            next < what && (next == News::level ? hears && mayHear(next) : next == News::result && is_free);
        const bool was_read = on_show_->seconds >= timeToRead(what);
        if (gives_way && was_read) return node->remove();
        if (!hears) return giveWay();
    }
    if (node->visible() && (on_show_->seconds += look_every) >= a_moment) wasSeen();
}

// Whoever turned to something else at once reads it later: once.
void Attention::giveWay() {
    engine::Node* const words = on_show_ ? on_show_->node.get() : nullptr;
    if (!words || !words->visible() || covers(on_show_->what)) return;
    const bool was_read = on_show_->seconds >= timeToRead(on_show_->what);
    was_read || on_show_->has_come_back ? words->remove() : words->setVisible(false);
}

// A contest has begun. Whoever had no time to read it does so afterwards; until then, others may speak.
void Attention::postpone() {
    on_show_->node->remove();
    if (on_show_->has_come_back || on_show_->seconds >= timeToRead(on_show_->what)) return;
    Item item = std::move(*on_show_);
    on_show_.reset();
    add(std::move(item));
}

bool Attention::mayHear(News what) const {
    return doing() >= (waitsForContest(what) ? Doing::taps : Doing::competes);
}

bool Attention::mayCome(const Item& item) const {
    if (!covers(item.what) && !mayHear(item.what)) return false;
    if ((covers(item.what) ? free_ : quiet_) < restBefore(item.what)) return false;
    if (item.show) return true;
    const auto found = shows_.find(item.what);
    return found != shows_.end() && (!found->second.may || found->second.may(item.about));
}

void Attention::showNext() {
    if (rings_ > 0) return;
    const auto next = std::ranges::find_if(waiting_, [this](const Item& one) { return mayCome(one); });
    if (next == waiting_.end()) return;
    on_show_ = {std::move(*next)};
    waiting_.erase(next);
    const Show show = on_show_->show ? on_show_->show : shows_.at(on_show_->what).show;
    if (engine::Node* const node = show(on_show_->about)) {
        on_show_->node = *node;
        return;
    }
    // A window is only about to open, and what stays for longer has yet to take its place: whoever speaks
    // next would lie over it.
    quiet_ = free_ = 0;
    wasSeen();
    on_show_.reset();
}

// If the game ends sooner, it comes again.
void Attention::wasSeen() {
    if (std::exchange(on_show_->is_seen, true)) return;
    // Where a contest interrupts, it comes once more.
    if (const auto seen = std::exchange(on_show_->seen, {})) seen();
    keep(on_show_->what);
}

void Attention::keep(News changed) const {
    if (!std::ranges::count(kept, changed, &std::pair<std::string_view, News>::second)) return;
    std::vector<Value> all;
    const auto add = [&all](const Item& item) {
        for (const auto& [name, what] : kept) {
            if (what == item.what && !item.show)
                all.push_back(Value{{"what", std::string(name)}, {"about", item.about}});
        }
    };
    if (on_show_ && !on_show_->is_seen) add(*on_show_);
    std::ranges::for_each(waiting_, add);
    engine::store().setText(key(), serialize(Value::list(std::move(all))));
    engine::store().flush();
}

void goAfter(engine::Node& words, double seconds, std::function<void()> leave) {
    words.everyFrame([&words, seconds, leave = std::move(leave), seen = 0.0](double passed) mutable {
        if (!words.visible() || seen >= seconds || (seen += passed) < seconds) return;
        if (leave) return leave();
        words.run(sequence(engine::fadeOut(0.15), engine::removeNode()));
    });
}

#pragma once

#include <array>
#include <map>
#include <set>

#include "data/films.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "shell/ad_bridge.h"

// Films that pay. It has one ready, shows it, and asks the server for its reward, which waits until the
// player takes it. It also trades what the films pay in.
class FilmRewards final : public SessionModule<FilmRewards> {
 public:
    // Whoever shows them outlives it.
    void showOn(AdBridge& bridge);

    // --- Films

    enum class Status { none, ready, playing, loading, run_out };
    Status getAdStatus();
    // One can be watched now: neither is its reward still waiting, nor have there been too many today.
    bool offers(Film film);
    bool hasHadEnough(Film film) const { return counted(film) >= filmsADay(film); }
    // Takes nothing, and leaves the music alone, when it can't be shown.
    void toShowAd(Film film);

    bool rewardWaits(Film film) const { return waiting_.contains(film); }
    void toGainReward(Film film) const;

    // --- The shop

    enum class Trade { agreed, too_many, works_here, no_room };
    static Trade canExchange(const FilmShopRow& good);
    int leftToday(const FilmShopRow& good) const;
    void toExchange(const FilmShopRow& good) const;
    engine::Signal<const FilmShopRow&> exchanged;

    // Of all that, and of the number of tickets.
    engine::Signal<> changed;

 private:
    void onRewardReady(const Value& answer);
    void onReward(const Value& answer);
    void onFilmInfo(const Value& answer);
    void onTrade(const Value& answer);

    int counted(Film film) const;
    void hear(AdBridge::Event event);
    void toLoadAd();
    void intervalToLoadAd();
    void over();

    AdBridge* bridge_ = nullptr;
    Status status_ = Status::none;
    Film playing_{};
    int seconds_since_last_ = 0;
    std::map<Film, int> today_;
    std::set<Film> waiting_;
    std::map<int, int> taken_today_;
    engine::Registration listening_, events_, ticking_, tickets_, new_day_;
};

/*
 * Keeps the numbers around the map in step with the player's record, with a hospital that is
 * visited and with gifts still flying to their counters. The constructor shows everything once,
 * then subscribes to the changes. takeIn enters what flies in Uncounted, showOwnLevel leaves that
 * out of level and experience, and lookAgain repeats the look until nothing is left out. The ring
 * is steered by fills_to_: showRing clears it and jumps, lookAgain sets it as a goal, and the
 * ring's frame callback climbs towards it.
 */
#include "ui/hud/hud_counters.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/rooms/builders.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/fly_coins.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "data/progress.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/store.h"
#include "ui/menu/menu_view.h"

using engine::Label;
using engine::Point;
using engine::widget;

namespace {

constexpr int purse = 231;
constexpr float piece_size = 40;
constexpr long long most_coins = 8, most_things = 5;

// What a sum is to a player says how much of the purse it takes.
SoundId paymentOf(std::int64_t paid, std::int64_t owned) {
    // Multiplying instead of dividing keeps the limits exact: below 1 % is small, from there up to
    // 4 % large, above it dear. Of 10000 owned, 99 gives payment, 100 and 400 give large_payment,
    // 401 gives dear_payment.
    const std::int64_t hundredfold = 100 * paid;
    if (hundredfold < owned) return SoundId::payment;
    return hundredfold <= 4 * owned ? SoundId::large_payment : SoundId::dear_payment;
}

// Where one sees how much there is of it, by the tags of the layout.
constexpr struct {
    int item, counter;
} places[] = {
    {money_item, purse}, {gem_item, 232}, {crystal_item, 300}, {experience_item, 230}, {hospital_level, 230}};

// What patients leave is seen to arrive. Many fees in a row are no flicker: the sign rests in between.
void swell(engine::Node* sign) {
    constexpr int swelling = 1;
    constexpr double rests = 1.2;
    // One run takes 0.12 + 0.18 + 1.2 = 1.5 seconds, and calls during it are dropped. This also
    // keeps the scale right: read in the middle of a swelling, full would be too large and the
    // sign would stay that size.
    if (!sign || sign->running(swelling)) return;
    const float full = sign->scaleX();
    sign->run(sequence(engine::scaleTo(0.12, 1.25f * full), engine::scaleTo(0.18, full), engine::wait(rests)),
              swelling);
}

HospitalInfo& record() {
    return HospitalInfo::getInstance();
}

}  // namespace

HudCounters::HudCounters(engine::Panel& hud)
    : money_(widget<Label>(hud, "money"), money_item),
      gems_(widget<Label>(hud, "gems"), gem_item),
      crystals_(widget<Label>(hud, "crystals"), crystal_item),
      prestige_(widget<Label>(hud, "prestige")),
      hud_(hud),
      hospital_(widget<engine::Panel>(hud, "hospital")) {
    money_.grows = [this] {
        if (hud_) swell(hud_->find(purse)->find("sign"));
    };
    showPurse();
    showOwnHospital();
    // Each language writes numbers in its own way.
    listening_.push_back(app().language_changed.listen([this] {
        showPurse();
        // During a visit the own level and prestige must not replace those of the hospital on
        // show.
        if (app().isMyCity) showOwnHospital();
    }));
    listening_.push_back(Achievements::getInstance().head_changed.listen([this] {
        if (app().isMyCity) showFace(Achievements::getInstance().getHead());
    }));
    listening_.push_back(Builders::getInstance().updateNum.listen(
        [label = engine::Handle(widget<Label>(hud, "builder_count"))] {
            const Builders& builders = Builders::getInstance();
            if (label)
                label->setText(std::to_string(builders.getIdleNum()) + "/" +
                               std::to_string(builders.getWorkerNum()));
        }));
    listening_.push_back(RewardAnimate::getInstance().put_away.listen(
        [this](int item, long long amount, Point from) { takeIn(item, amount, from); }));
    listening_.push_back(VisitMgr::getInstance().numbers_told.listen(
        [this](const auto& visited) { setHospitalTopLb(visited); }));
    listening_.push_back(record().onGemsChanged([this](HospitalKey changed) { updateMoneyGold(changed); }));
    listening_.push_back(
        record().listen(HospitalKey::experience, [this](std::int64_t, int) { lookAgain(); }));
    auto& ring = widget<engine::Meter>(hud, "ring");
    ring.everyFrame([this, &ring](double seconds) {
        constexpr float a_second = 40;
        // The ring only climbs here, and a fills_to_ of 0 leaves it alone. From 40 to 55 it takes
        // 15 / 40 = 0.375 seconds; a long frame can't carry it past the goal.
        if (ring.percent() >= fills_to_) return;
        ring.setPercent(std::min(fills_to_, ring.percent() + a_second * static_cast<float>(seconds)));
    });
}

void HudCounters::updateMoneyGold(HospitalKey changed) {
    switch (changed) {
        case HospitalKey::level:
            if (app().isMyCity) showOwnLevel();
            break;
        case HospitalKey::money:
            money_.roll(record().getPreviousCoins(), record().getCoins());
            // The sum is weighed against what was owned before paying: 500 out of 10000 is dear,
            // though 9500 remain.
            if (const auto paid = record().getPreviousCoins() - record().getCoins(); paid > 0)
                SoundManager::getInstance().playSound(paymentOf(paid, record().getPreviousCoins()));
            break;
        case HospitalKey::gems:
            gems_.roll(record().getPreviousGems(), record().getGems());
            if (record().getGems() < record().getPreviousGems())
                SoundManager::getInstance().playSound(SoundId::payment);
            break;
        case HospitalKey::crystals:
            crystals_.roll(record().getPreviousCrystals(), record().getCrystals(), true);
            showCrystals();
            break;
        case HospitalKey::prestige:
            // During a visit this counter holds the other hospital's prestige, so a change of the
            // own one is neither rolled nor reported as a fall.
            if (!app().isMyCity) break;
            prestige_.roll(record().getPreviousPrestige(), record().getPrestige());
            if (record().getPrestige() < record().getPreviousPrestige())
                showFall(record().getPreviousPrestige() - record().getPrestige());
            break;
        default:
            break;
    }
}

void HudCounters::showPurse() {
    money_.set(record().getCoins());
    gems_.set(record().getGems());
    crystals_.set(record().getCrystals());
    showCrystals();
}

void HudCounters::showCrystals() {
    // Stored for each player separately. Once crystals were owned their counter stays, also after
    // the last one is spent.
    const std::string known = app().player_id + "_knows_crystals";
    if (record().getCrystals() > 0 && !engine::store().boolean(known)) {
        engine::store().setBoolean(known, true);
        engine::store().flush();
    }
    if (!hud_) return;
    hud_->find("owns_crystals")->setVisible(engine::store().boolean(known));
    hud_->arrange();
}

void HudCounters::takeIn(int item, long long amount, Point from) {
    const auto* const place = std::ranges::find(places, item, [](const auto& row) { return row.item; });
    // What has no counter lies in the bag, or is found in the menu in another way.
    engine::Node* const counter = !hud_                       ? nullptr
                                  : place == std::end(places) ? MenuView::getInstance().tabAtEdge()
                                                              : hud_->find(place->counter);
    if (!counter) return;
    const bool is_level = item == hospital_level;
    const engine::Node* const sign = counter->find("level_sign");
    // At most 8 coins or 5 other things fly, and fewer if there are fewer: 3 gems are 3 pieces,
    // 2000 coins are 8. A level is a single star.
    const auto pieces =
        is_level ? 1 : std::min<long long>(amount, item == money_item ? most_coins : most_things);
    const auto arrivals = flyTo(sign ? *sign : *counter, is_level ? "joy/star.png" : "img/" + iconOf(item),
                                from, static_cast<int>(pieces), piece_size, tips_layer);
    // If nothing flies, nothing may be entered as uncounted, and front() and back() below would
    // have no element to read.
    if (arrivals.empty()) return;
    // Each brings its share, and is heard.
    for (long long i = 0; i < pieces; ++i) {
        const double arrives = arrivals[static_cast<std::size_t>(i)];
        // Differences of running totals lose nothing to rounding: 7 gems in 5 pieces come as 1, 1,
        // 2, 1 and 2.
        Uncounted::getInstance().add(item, amount * (i + 1) / pieces - amount * i / pieces, arrives);
        counter->run(sequence(engine::wait(arrives),
                              engine::call([] { SoundManager::getInstance().playSound(SoundId::reward); })));
    }
    if (item == crystal_item) crystals_.show();
    // Each piece has one beat up and one down, so the beating ends 0.1 seconds after the last
    // arrival. With 8 pieces arriving between 0.5 and 1.2 it lasts 0.8 seconds, at 0.05 a beat.
    const double lasts = arrivals.back() - arrivals.front() + 0.1,
                 beat = lasts / static_cast<double>(2 * pieces);
    // One sees it grow, whatever window lies over it.
    if (engine::Node* const sky = UILayers::getInstance().getLayer(tips_layer);
        sky && Attention::getInstance().doing() == Attention::Doing::reads) {
        constexpr double counts = 0.6, fades = 0.15;
        auto& light = engine::Afterimage::light(*sky, *counter);
        // It starts dark, is fully lit when the first piece arrives, stays 0.6 seconds beyond the
        // beating and then removes itself.
        light.setOpacity(0);
        light.run(sequence(engine::wait(arrivals.front() - fades), engine::fadeIn(fades),
                           engine::wait(lasts + counts), engine::fadeOut(fades), engine::removeNode()));
    }
    // Whoever has arranged the others meanwhile has made room for a larger one.
    counter->run(sequence(
        engine::wait(arrivals.front()),
        repeat(static_cast<int>(pieces), sequence(engine::scaleTo(beat, 1.2f), engine::scaleTo(beat, 1.1f))),
        engine::scaleTo(0.1, 0.95f), engine::scaleTo(0.1, 1), engine::call([hud = hud_] {
            if (hud) hud->arrange();
        })));
}

// --- The hospital on show

void HudCounters::setHospitalTopLb(const std::optional<VisitMgr::Numbers>& visited) {
    // At home the argument doesn't matter; the record alone is shown.
    if (app().isMyCity) {
        showFace(Achievements::getInstance().getHead());
        return showOwnHospital();
    }
    showFace(visited ? visited->head : std::nullopt);
    // Until the numbers are known only the face is hidden. Level, ring and prestige keep what they
    // showed before.
    if (!visited) return;
    showLevel(visited->level);
    showExperience(visited->level, visited->experience);
    showPrestige(visited->prestige, visited->likes);
}

void HudCounters::showOwnHospital() {
    showOwnLevel();
    const int likes = VisitMgr::getInstance().getLikeData().like;
    // Without a single like the plate is hidden instead of showing 0.
    showPrestige(record().getPrestige(), likes ? std::optional(likes) : std::nullopt);
}

// Until the player is told of a new one, the ring of the old one is full. Whoever is busy for long isn't told
// in time: then it counts all the same.
void HudCounters::showOwnLevel() {
    auto& uncounted = Uncounted::getInstance();
    // With level 8 on record and one level still uncounted, told is 7 and the ring is full. When
    // both agree, the experience under way is taken off: 120 on record with 30 flying counts as
    // 90. Should more be flying than is on record, it counts as 0.
    const int level = record().getLevel(), told = level - static_cast<int>(uncounted.of(hospital_level));
    const long long on_its_way = uncounted.of(experience_item);
    showLevel(told);
    if (told == level) {
        showExperience(level, std::max<std::int64_t>(record().getExperienceVal() - on_its_way, 0));
    } else if (hospital_) {
        showRing(100);
    }
    if (told != level || on_its_way) lookAgain();
}

// What has come is on its way by then, if it is seen to come. The ring fills before one's eyes.
void HudCounters::lookAgain() {
    constexpr double a_moment = 0.1;
    // One look is enough for all the news that comes within the same tenth of a second.
    if (lands_) return;
    lands_ = engine::scheduler().once(a_moment, [this] {
        // Cleared first, because showOwnLevel may call lookAgain, which does nothing while lands_
        // is set.
        lands_ = {};
        if (!app().isMyCity || !hospital_) return;
        const auto& ring = widget<engine::Meter>(*hospital_, "ring");
        // Both are read before showOwnLevel, which can move the ring and reset fills_to_ through
        // showRing. aimed_at is the old goal, or the ring itself if it had none.
        const float before = ring.percent(), aimed_at = std::max(before, fills_to_);
        showOwnLevel();
        const float now = ring.percent();
        // What sets out before the news of it comes was never counted.
        const bool waits = now < before && Uncounted::getInstance().of(experience_item);
        // showOwnLevel has already jumped to the new share, so the ring is put back to climb
        // there, for instance from 40 to 55. A smaller share, as after a new level, stays as it
        // is, unless experience is still uncounted; then the old one is kept.
        if (now > before || waits) showRing(before);
        // This has to follow showRing, which sets the goal to 0.
        fills_to_ = now;
        // A further look that finds the same 55 while the ring is still climbing doesn't swell the
        // sign again.
        if (now > aimed_at) swell(hospital_->find("level_sign"));
    });
}

void HudCounters::showRing(float percent) {
    // Ends a climb under way, or the ring would go on from the new value to the old goal. Callers
    // make sure that hospital_ is there.
    fills_to_ = 0;
    widget<engine::Meter>(*hospital_, "ring").setPercent(percent);
}

void HudCounters::showFace(std::optional<int> head) {
    if (!hospital_) return;
    auto& face = widget<engine::Sprite>(*hospital_, "face");
    face.setVisible(head.has_value());
    if (head) face.setImage(headPicture(*head));
}

void HudCounters::showLevel(int level) {
    if (hospital_) widget<Label>(*hospital_, "level").setText(std::to_string(level));
}

void HudCounters::showExperience(int level, std::int64_t experience) {
    const auto share = levelShare(level, experience);
    // If there is no share for this level the ring stays as it was.
    if (hospital_ && share) showRing(*share);
}

void HudCounters::showPrestige(int prestige, std::optional<int> likes) {
    prestige_.set(prestige);
    if (!hud_) return;
    auto& liked = widget<engine::Panel>(*hud_, "likes");
    liked.setVisible(likes.has_value());
    if (likes) widget<Label>(liked, "number").setText(formatNumber(*likes));
    hud_->arrange();
}

void HudCounters::showFall(int points) {
    if (!hud_) return;
    constexpr int showing = 1;
    constexpr double seen_for = 3;
    auto& fall = widget<engine::Panel>(*hud_, "prestige_falls");
    widget<Label>(fall, "points").setText("-" + std::to_string(points));
    fall.setVisible(true);
    hud_->arrange();
    // A second fall gets its own 3 seconds; without the stop, the first run would hide it too
    // early. Its points replace the earlier ones and aren't added to them.
    fall.stop(showing);
    fall.run(sequence(engine::wait(seen_for), engine::call([&fall] { fall.setVisible(false); })), showing);
}

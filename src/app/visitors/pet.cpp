/*
 * Runs the pet as a small state machine over does_, advanced by live with each step of the
 * hospital. From play it goes after litter that lookForLitter has reserved, eat starts the bite on
 * arrival, and swallow removes the piece and counts it. At fifty pieces sleep takes over until
 * countSheep reaches 0. Its place, count and remaining sleep are in PetRecord, from which comeIn
 * picks up after leave has removed the Visitor.
 */
#include "app/visitors/pet.h"

#include <optional>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/sound/sound_manager.h"
#include "app/views/toast_tips.h"
#include "hospital/litter.h"
#include "hospital/visitors.h"

using hospital::Hospital;
using hospital::Litter;
using hospital::seconds;

namespace {

constexpr int model = 700, is_asleep = 607020;
constexpr int pieces_until_nap = 50, nap_seconds = 50;
constexpr std::size_t farthest_litter = 100;

// What it remembers when it was away.
struct PetRecord {
    static constexpr Reset reset = Reset::game;

    std::optional<Tile> cur_pos;
    int num = 0;      // pieces since its last nap
    int cur_num = 0;  // seconds until it wakes, 0 while it is awake
};

PetRecord& memory() {
    return app().record<PetRecord>();
}

}  // namespace

void Pet::leave() {
    pet_.reset();
    litter_ = {};
    does_ = Does::plays;
}

void Pet::live(Hospital& hospital) {
    if (!lives_here_) return;
    if (!pet_) comeIn(hospital);
    // Arriving without litter_ is just the end of a stroll.
    if (pet_->walk(hospital) && litter_) eat(hospital);
    memory().cur_pos = pet_->tile();
    if (pet_->takeTap()) beStroked(hospital);
    // Must come before the check for isBusy: a sleeping pet is busy too, and its countdown has to
    // go on.
    if (does_ == Does::sleeps) return countSheep(hospital);
    if (pet_->isBusy(hospital)) return;
    if (does_ == Does::eats) return swallow(hospital);
    if (litter_ || hospital.now % seconds(1) != 0) return;
    // It looks for litter every five seconds, even in the middle of a stroll; in the other seconds
    // it only strolls on when it stands.
    if (hospital.now % seconds(5) == 0) lookForLitter(hospital);
    if (!litter_ && !pet_->isWalking()) pet_->stroll(hospital);
}

void Pet::comeIn(Hospital& hospital) {
    const auto& last = memory();
    const bool was_here = last.cur_pos.has_value();
    pet_ = std::make_unique<Visitor>(model,
                                     was_here ? backAgain(hospital, last.cur_pos) : besideTheLines(hospital),
                                     hospital::milliseconds(300));
    // It is small, and mostly somewhere behind the furniture.
    pet_->comeFirst();
    if (std::exchange(is_new_, false)) {
        pet_->focus();
        beStroked(hospital);
    }
    if (last.cur_num) {
        // The nap goes on with the seconds that were left, not with the full fifty.
        sleep(hospital, last.cur_num);
    } else if (was_here) {
        pet_->showNumber(last.num);
    }
}

void Pet::beStroked(const Hospital& hospital) {
    if (does_ == Does::sleeps) return toast(is_asleep);
    SoundManager::getInstance().playSound(SoundId::same_again);
    // Only at play: while it eats, a new act would replace the end of its bite. On the way to
    // litter it just pauses for two seconds, then walks on.
    if (does_ == Does::plays) pet_->act(Move::cure, hospital.now + seconds(2));
}

void Pet::lookForLitter(Hospital& hospital) {
    // ids and wanted run in parallel, so nearest->which is an index into both; they must be filled
    // together.
    std::vector<hospital::Id> ids;
    std::vector<Tile> wanted;
    for (const Litter& litter : hospital.litter) {
        if (isClaimed(hospital, litter)) continue;
        ids.push_back(litter.id);
        wanted.push_back(litter.tile);
    }
    auto nearest = nearestOf(hospital, pet_->tile(), wanted, farthest_litter);
    if (!nearest) return;
    litter_ = ids[nearest->which];
    reserve(hospital, litter_);
    pet_->follow(hospital, std::move(nearest->path));
}

void Pet::eat(const Hospital& hospital) {
    does_ = Does::eats;
    pet_->act(Move::work, hospital.now + seconds(2));
}

// Somebody may have taken it from under its nose: it has had its fun all the same.
void Pet::swallow(Hospital& hospital) {
    // Has to be set before sleep, which replaces it when the nap is due.
    does_ = Does::plays;
    take(hospital, std::exchange(litter_, {}));
    pet_->showNumber(++memory().num);
    if (memory().num >= pieces_until_nap) sleep(hospital, nap_seconds);
}

void Pet::sleep(const Hospital& hospital, int for_seconds) {
    does_ = Does::sleeps;
    memory().num = 0;
    memory().cur_num = for_seconds;
    pet_->act(Move::die, hospital.now + seconds(for_seconds));
    pet_->showNumber(for_seconds);
}

void Pet::countSheep(const Hospital& hospital) {
    // Rounded up to whole seconds: with 1.5 seconds left it shows 2, and 0 only when the time is
    // over.
    const int left = static_cast<int>((pet_->busyUntil() - hospital.now + seconds(1) - 1) / seconds(1));
    if (left == memory().cur_num) return;
    // The 0 at the end is stored too, or comeIn would put it to sleep again.
    memory().cur_num = left;
    pet_->showNumber(left ? std::optional(left) : std::nullopt);
    if (!left) does_ = Does::plays;
}

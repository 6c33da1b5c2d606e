/*
 * Turns something that happened to a person into short-lived nodes below that person's Role:
 * sprites animated from a sheet, pictures that rise, and numbers that float up. addSpecialAc looks
 * an event up in tables, and one event may match several rows or none, so nothing is shown for an
 * event that has no row. A node gets its timing as actions when it is made, and nobody here has to
 * call it again. addAction is the one that depends on earlier calls: it finds the pictures it made
 * before among the children of the role and queues behind them.
 */
#include "app/people/role_action.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "app/people/role.h"
#include "app/sound/sound_manager.h"
#include "app/views/rising.h"
#include "data/staff.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/sprite.h"

using namespace engine;
using hospital::Shown;

namespace {

// Numbers from floatUp use effect_z + 1, so that they lie over the sheets and pictures of the same
// role.
constexpr int effect_z = 3, floor_z = 0;

enum class At { top, centre, feet };
// With once, the length comes from the sheet and seconds is ignored. With held, the sheet runs
// through and its sprite stays until seconds are over. With loops, it starts again and again until
// then, and after has no effect.
enum class End { once, held, loops };

// Frames of a sheet. One that is held or that loops goes after so many seconds.
struct Played {
    Shown shown;
    std::string_view sheet;
    double frame_seconds;
    End end;
    double seconds;
    At at;
    Point aside;
    // Of its picture, what stands there.
    Point anchor;
    // Instead of the sheet, when the gear is full.
    std::string_view strong = {};
    // How long after the others of its kind.
    double after = 0;
};
// With on_it the middle of the picture's lower edge stands on the chosen place, with around_it its
// centre does.
constexpr Point on_it{0.5f, 0}, around_it{0.5f, 0.5f};
constexpr double film = 1.0 / 12, fast = 1.0 / 24;
// Two rows may share one event: both sheets of screams are played, the second 8 frames later,
// which is 8/12 or about 0.67 seconds. In a held row, seconds has to cover at least one run of the
// sheet, because play waits for the difference. The size of the array has to grow with the rows:
// too small does not compile, too large leaves empty rows at the end.
constexpr std::array<Played, 43> played = {{
    {Shown::reads, "item_buff/Reading", fast, End::held, 2.5, At::top, {0, 2}, on_it},
    {Shown::charmed, "status_icon/charmed", fast, End::once, 0, At::top, {}, on_it},
    {Shown::is_first, "status_icon/fp_arrows", film, End::loops, 10, At::top, {0, 2}, on_it},
    {Shown::steals, "expansion_store/touqian", film, End::once, 0, At::top, {0, 2}, on_it},
    {Shown::robbed, "expansion_store/stolen", film, End::loops, 2, At::top, {0, 2}, on_it},
    {Shown::lost_to_traits, "affix/bx_failure", film, End::once, 0, At::centre, {0, 50}, around_it},
    {Shown::called_in,
     "effect/summon",
     film,
     End::once,
     0,
     At::centre,
     {0, 50},
     around_it,
     "effect/summon_s"},
    {Shown::sacrifices,
     "officer/saved",
     film,
     End::once,
     0,
     At::centre,
     {0, 50},
     around_it,
     "officer/saved_s"},
    {Shown::miracle, "officer/beans", film, End::held, 3.3, At::centre, {0, 25}, around_it},
    {Shown::drinks_coffee, "statue/coffee_buff", film, End::once, 0, At::top, {0, 2}, on_it},
    {Shown::passes_cure_on,
     "status_icon/shared_cure",
     film,
     End::loops,
     4,
     At::centre,
     {0, -40},
     on_it,
     "status_icon/shared_cure_s"},
    {Shown::gains_energy, "effect/lightning", film, End::loops, 3, At::centre, {}, around_it},
    {Shown::drinks_tea, "officer/pour_tea", film, End::held, 3.8, At::centre, {0, -40}, on_it},
    {Shown::protected_from_death, "officer/rescued", film, End::held, 3.3, At::centre, {}, on_it},
    {Shown::in_wool, "img/wool", film, End::loops, 20, At::centre, {0, -20}, around_it},
    {Shown::treated_in_line,
     "model/doctor_alien_skill",
     film,
     End::loops,
     3,
     At::feet,
     {0, 20},
     on_it,
     "model/doctor_alien_skill_super"},
    {Shown::chatters, "effect/wordy", film, End::loops, 4, At::feet, {-5, 50}, on_it},
    {Shown::weakened, "effect/bingmo", film, End::once, 0, At::feet, {0, 20}, on_it, "effect/super_bingmo"},
    {Shown::gets_candy, "model/candy_gain", fast, End::held, 2, At::feet, {0, 60}, on_it},
    {Shown::gives_candy, "model/candy_out", fast, End::once, 0, At::feet, {0, 60}, on_it},
    {Shown::takes_candy, "model/candy_receive", fast, End::once, 0, At::feet, {0, 10}, on_it},
    {Shown::forgets, "effect/memory_loss", film, End::loops, 10, At::feet, {0, 60}, on_it},
    {Shown::learns_from_other, "model/white", fast, End::once, 0, At::centre, {0, -10}, around_it},
    {Shown::fully_cured, "model/aura_spent", film, End::loops, 2, At::feet, {}, on_it},
    {Shown::gains_experience, "item_buff/add_exp", film, End::once, 0, At::top, {}, around_it},
    {Shown::transforms, "model/transformation", film, End::once, 0, At::top, {0, -10}, around_it},
    {Shown::vanishes, "model/portal_leave", film, End::once, 0, At::feet, {0, -20}, on_it},
    {Shown::appears, "model/portal_appear", film, End::once, 0, At::feet, {0, -20}, on_it},
    {Shown::shines, "model/5004_light", film, End::once, 0, At::feet, {0, 1}, on_it, "model/50040_light"},
    {Shown::gambles, "effect/stock_drop", fast, End::loops, 2, At::feet, {0, 60}, on_it, "effect/stock_rise"},
    {Shown::vanishes_pink, "model/portal_xue_leave", film, End::once, 0, At::feet, {0, -20}, on_it},
    {Shown::appears_pink, "model/portal_xue_appear", film, End::once, 0, At::feet, {0, -20}, on_it},
    {Shown::leaps,
     "model/doctor_3011_shunyi",
     film,
     End::once,
     0,
     At::feet,
     {0, -10},
     on_it,
     "model/doctor_30110_shunyi"},
    {Shown::leaps_pink,
     "model/nurse_4022_shunyi",
     film,
     End::once,
     0,
     At::feet,
     {0, -10},
     on_it,
     "model/nurse_40220_shunyi"},
    {Shown::sweeps,
     "model/cleaner_special",
     0.25,
     End::once,
     0,
     At::feet,
     {-14, -16},
     on_it,
     "model/cleaner_special1"},
    {Shown::sweeps_all, "model/super_clean", 0.25, End::once, 0, At::feet, {0, -30}, on_it},
    {Shown::pleased, "expansion_store/inspector_good", 1.0 / 6, End::once, 0, At::top, {0, 2}, on_it},
    {Shown::displeased, "expansion_store/inspector_bad", 1.0 / 6, End::once, 0, At::top, {0, 2}, on_it},
    {Shown::is_found, "effect/employee_status", 1.0 / 8, End::loops, 4, At::top, {0, 2}, on_it},
    {Shown::screams, "specialpatient/houjiao", film, End::once, 0, At::centre, {0, 12}, around_it},
    {Shown::screams, "specialpatient/xiaoshi", film, End::once, 0, At::centre, {}, around_it, {}, 8 * film},
    {Shown::possessed, "specialpatient/futi", film, End::once, 0, At::top, {0, 10}, around_it},
    {Shown::wakes_up, "specialpatient/wake_up", film, End::loops, 27 * film, At::top, {0, -12}, on_it},
}};

// Those whose sheet the parameter names: a skill that a doctor has learned, and a trait of a patient.
constexpr Played skill = {Shown::uses_skill, "study/", fast, End::loops, 2, At::centre, {}, around_it};
constexpr Played trait = {Shown::feels_trait, "affix/trigger_", 0.2,      End::loops, 3,
                          At::centre,         {0, 40},          around_it};

// The sheet in the row is only the beginning of the name. A trait with parameter 7 gives
// "affix/trigger_7"; a skill takes its ending from its row in the data, and its plain number when
// there is no such row. Traits are not looked up among the skill levels, where their number would
// mean something else.
std::string sheetOf(const Played& effect, int parameter) {
    const auto* const study = effect.shown == skill.shown ? SkillLevelRow::get(parameter) : nullptr;
    return std::string(effect.sheet) + (study ? std::string(study->skill_look) : std::to_string(parameter));
}

// A picture that rises from somebody, with what was gained or lost.
struct Gain {
    Shown shown;
    std::string_view picture;
    // With its_own_sign, a loss of 5 reads "-5" and a gain of 5 just "5". With plus, the sign is
    // put in front whatever the number is, so such a row must not get a negative amount.
    enum Amount { none, its_own_sign, plus } shows = none;
    double after = 0;
    // The amount, if not the parameter.
    int amount = 0;
};
// An amount in the row wins over the parameter, and 0 stands for none. For gains_energy two
// pictures rise, each with "+10", the second half a second after the first.
constexpr std::array<Gain, 14> gains = {{
    {Shown::gains_cure, "study/ability_gain.png", Gain::plus},
    {Shown::mood_changes, "img/patient_mood_icon_img.png", Gain::its_own_sign},
    {Shown::gains_snowball, "christmas_2017/christmas_snowball_gain.png"},
    {Shown::gains_packet, "affix/redpacket_head.png"},
    {Shown::gains_points, "jjc/jjc_jf_icon.png", Gain::plus},
    {Shown::cared_for, "officer/hugoflove.png"},
    {Shown::sacks_doctor, "effect/fired.png"},
    {Shown::gains_moon_cake, "midautumn/mooncake_gain.png"},
    {Shown::gains_party_points, "event/party_ticket.png", Gain::plus},
    {Shown::gains_energy, "img/employee_energy_img.png", Gain::plus, 0, 10},
    {Shown::gains_energy, "img/patient_mood_icon_img.png", Gain::plus, 0.5, 10},
    {Shown::takes_candy, "img/patient_mood_icon_img.png", Gain::plus, 0.5, 100},
    {Shown::gains_from_glow, "model/ability_piao.png", Gain::plus},
    {Shown::learns_from_other, "model/white_effect.png", Gain::plus},
}};
constexpr float gain_height = 30;

// In the role's own coordinates, which start at its lower left corner: the feet are the middle of
// the lower edge.
Point placeOf(const Role& role, At at) {
    const Size size = role.size();
    return at == At::top      ? role.top()
           : at == At::centre ? Point{size.width / 2, size.height / 2}
                              : Point{size.width / 2, 0};
}

void play(Role& role, const Played& effect, std::string_view sheet) {
    // The frames are named after the last part of the path: "item_buff/Reading" gives "Reading".
    // Without a slash, rfind gives npos, npos + 1 wraps to 0, and the whole name is taken.
    const Frames frames{std::string(sheet), std::string(sheet.substr(sheet.rfind('/') + 1))};
    // Leaving before the sprite is added means that missing frames neither leave an empty node
    // behind nor cover the head.
    if (!frames) return;
    auto& sprite = role.add<Sprite>();
    sprite.setAnchor(effect.anchor);
    sprite.setPosition(placeOf(role, effect.at) + effect.aside);
    // A ring on the floor lies under the feet.
    const bool lies = effect.at == At::feet && effect.aside.y <= 0;
    sprite.setZ(lies ? floor_z : effect_z);
    // One run of the sheet: 24 frames of 1/12 second take 2 seconds.
    const double round = frames.count() * effect.frame_seconds;
    const double seconds = effect.end == End::once ? round : effect.seconds;
    if (effect.end == End::loops) {
        // Two actions side by side: an endless one in a sequence would never let removeNode have
        // its turn.
        sprite.run(repeatForever(animate(frames, effect.frame_seconds)));
        sprite.run(sequence(wait(seconds), removeNode()));
    } else {
        // For once, the last wait is 0 and the sprite goes right after its last frame. For held, a
        // sheet of 12 frames at 1/12 second with 3.3 seconds stays for another 2.3.
        sprite.run(sequence(wait(effect.after), animate(frames, effect.frame_seconds), wait(seconds - round),
                            removeNode()));
    }
    constexpr float over_the_head = 25;
    // What is lifted far enough covers the head as well, even if it starts from the feet or the
    // centre: candy_gain at 60 does, candy_receive at 10 does not.
    if (effect.at == At::top || effect.aside.y >= over_the_head) role.coverHead(seconds);
}

// Brings any picture to the same height, puts the amount to its right, and leaves the movement to
// riseFromMap. An empty amount means no label.
Sprite& rise(Role& role, const std::string& name, const std::string& amount, double after) {
    auto& picture = role.add<Sprite>(name);
    const Size size = picture.size();
    // A picture 60 high gets the scale 0.5. The lower limit of 1 keeps one without height from
    // dividing by zero.
    const float scale = gain_height / std::max(size.height, 1.f);
    picture.setPosition(role.top());
    picture.setZ(effect_z);
    picture.setScale(scale);
    // In points of the role, around the middle of the picture. The label widens it further down,
    // so riseFromMap has to come last to get the box of both.
    Rect box{-scale * size.width / 2, -gain_height / 2, scale * size.width, gain_height};
    if (!amount.empty()) {
        // The label is a child of the scaled picture, so its size is divided by the scale: at 0.5
        // it is set in 36 and appears as 18.
        auto& label = picture.add<Label>(amount, TextStyle{.size = 18 / scale, .outline = 2 / scale});
        label.setAnchor({0, 0.5f});
        label.setPosition({size.width, size.height / 2});
        box.width += scale * label.size().width;
    }
    riseFromMap(picture, box, after);
    return picture;
}

void rise(Role& role, const Gain& gain, int parameter) {
    const std::string amount = std::to_string(gain.amount ? gain.amount : parameter);
    rise(role, std::string(gain.picture),
         gain.shows == Gain::none   ? ""
         : gain.shows == Gain::plus ? "+" + amount
                                    : amount,
         gain.after);
}

void floatUp(Role& role, const std::string& number, Point place, double seconds) {
    auto& label = role.add<Label>(number, TextStyle{.size = 18, .outline = 2});
    label.setAnchor({0, 0.5f});
    label.setPosition(place);
    label.setZ(effect_z + 1);
    label.run(sequence(moveBy(seconds, {0, 20}), removeNode()));
}

}  // namespace

// The meaning of the parameter depends on the event: an amount, a skill, a trait, or a gear level
// that is compared with top_gear_level.
void addSpecialAc(Role& role, Shown shown, int parameter) {
    constexpr int slips = 1;
    if (shown == Shown::startled && parameter == slips)
        SoundManager::getInstance().playSound(SoundId::water, role.toScreen({}));
    if (shown == Shown::charge_grows)
        floatUp(role, std::to_string(parameter) + "/" + std::to_string(steps_for_coat),
                placeOf(role, At::centre) + Point{-20, 5}, 0.5);
    // The number stays for 2 seconds, as long as the sheet that loops for the same event.
    if (shown == Shown::gambles)
        floatUp(role, std::to_string(parameter), placeOf(role, At::feet) + Point{16, 84}, 2);
    // Goes on after a match, since a later row may belong to the same event.
    for (const Played& effect : played) {
        if (effect.shown != shown) continue;
        // The stronger sheet needs both: a parameter that reaches top_gear_level, and a row that
        // names one. Other rows keep their usual sheet at any parameter.
        play(role, effect,
             parameter >= top_gear_level && !effect.strong.empty() ? effect.strong : effect.sheet);
    }
    for (const Played& effect : {skill, trait}) {
        if (effect.shown == shown) play(role, effect, sheetOf(effect, parameter));
    }
    for (const Gain& gain : gains) {
        if (gain.shown == shown) rise(role, gain, parameter);
    }
}

void addAction(Role& role, int item) {
    constexpr const char* name = "pickup";
    constexpr double each = 2;
    const std::string icon = iconOf(item);
    if (icon.empty()) return;
    // Counted before the new one is added: with two still there, the third starts after 4 seconds.
    // An item without an icon has left already and takes no turn.
    const auto waiting = std::ranges::count(role.children(), name, &Node::name);
    // The name is what the next call counts by; without it, all pictures would rise at the same
    // time.
    rise(role, "img/" + icon, "+1", each * static_cast<double>(waiting)).setName(name);
}

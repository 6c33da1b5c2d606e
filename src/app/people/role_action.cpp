#include "app/people/role_action.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "app/logic/sound_manager.h"
#include "app/people/role.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int effect_z = 3, floor_z = 0;
// Luck on the exchange, or none.
constexpr int gambles = 50;
// From this level on the gear of special staff makes an effect stronger.
constexpr int full_gear = 10;

enum class At { top, centre, feet };
enum class End { once, held, loops };

// Frames of a sheet. One that is held or that loops goes after so many seconds.
struct Played {
    int number;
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
    // How long after the others of its number.
    double after = 0;
};
constexpr Point on_it{0.5f, 0}, around_it{0.5f, 0.5f};
constexpr double film = 1.0 / 12, fast = 1.0 / 24;
constexpr std::array<Played, 44> played = {{
    {1, "item_buff/Reading", fast, End::held, 2.5, At::top, {0, 2}, on_it},
    {2, "status_icon/charmed", fast, End::once, 0, At::top, {}, on_it},
    {4, "status_icon/fp_arrows", film, End::loops, 10, At::top, {0, 2}, on_it},
    {7, "expansion_store/touqian", film, End::once, 0, At::top, {0, 2}, on_it},
    {8, "expansion_store/stolen", film, End::loops, 2, At::top, {0, 2}, on_it},
    {20, "affix/bx_failure", film, End::once, 0, At::centre, {0, 50}, around_it},
    {22, "effect/summon", film, End::once, 0, At::centre, {0, 50}, around_it, "effect/summon_s"},
    {24, "officer/saved", film, End::once, 0, At::centre, {0, 50}, around_it, "officer/saved_s"},
    {26, "officer/beans", film, End::held, 3.3, At::centre, {0, 25}, around_it},
    {30, "statue/coffee_buff", film, End::once, 0, At::top, {0, 2}, on_it},
    {36,
     "status_icon/shared_cure",
     film,
     End::loops,
     4,
     At::centre,
     {0, -40},
     on_it,
     "status_icon/shared_cure_s"},
    {37, "effect/lightning", film, End::loops, 3, At::centre, {}, around_it},
    {38, "officer/pour_tea", film, End::held, 3.8, At::centre, {0, -40}, on_it},
    {39, "officer/rescued", film, End::held, 3.3, At::centre, {}, on_it},
    {40, "img/wool", film, End::loops, 20, At::centre, {0, -20}, around_it},
    {41,
     "model/doctor_alien_skill",
     film,
     End::loops,
     3,
     At::feet,
     {0, 20},
     on_it,
     "model/doctor_alien_skill_super"},
    {42, "effect/wordy", film, End::loops, 4, At::feet, {-5, 50}, on_it},
    {43, "effect/bingmo", film, End::once, 0, At::feet, {0, 20}, on_it, "effect/super_bingmo"},
    {46, "model/candy_gain", fast, End::held, 2, At::feet, {0, 60}, on_it},
    {47, "model/candy_out", fast, End::once, 0, At::feet, {0, 60}, on_it},
    {48, "model/candy_receive", fast, End::once, 0, At::feet, {0, 10}, on_it},
    {49, "effect/memory_loss", film, End::loops, 10, At::feet, {0, 60}, on_it},
    {53, "model/white", fast, End::once, 0, At::centre, {0, -10}, around_it},
    {55, "model/aura_spent", film, End::loops, 2, At::feet, {}, on_it},
    {cure_succeeds, "status_icon/treatment_success", 1.0 / 16, End::once, 0, At::centre, {0, -10}, around_it},
    {gains_experience, "item_buff/add_exp", film, End::once, 0, At::top, {}, around_it},
    {turns_into_another, "model/transformation", film, End::once, 0, At::top, {0, -10}, around_it},
    {vanishes, "model/portal_leave", film, End::once, 0, At::feet, {0, -20}, on_it},
    {appears, "model/portal_appear", film, End::once, 0, At::feet, {0, -20}, on_it},
    {56, "model/5004_light", film, End::once, 0, At::feet, {0, 1}, on_it, "model/50040_light"},
    {gambles, "effect/stock_drop", fast, End::loops, 2, At::feet, {0, 60}, on_it, "effect/stock_rise"},
    {110, "model/portal_xue_leave", film, End::once, 0, At::feet, {0, -20}, on_it},
    {111, "model/portal_xue_appear", film, End::once, 0, At::feet, {0, -20}, on_it},
    {112,
     "model/doctor_3011_shunyi",
     film,
     End::once,
     0,
     At::feet,
     {0, -10},
     on_it,
     "model/doctor_30110_shunyi"},
    {113,
     "model/nurse_4022_shunyi",
     film,
     End::once,
     0,
     At::feet,
     {0, -10},
     on_it,
     "model/nurse_40220_shunyi"},
    {sweeps,
     "model/cleaner_special",
     0.25,
     End::once,
     0,
     At::feet,
     {-14, -16},
     on_it,
     "model/cleaner_special1"},
    {sweeps_all, "model/super_clean", 0.25, End::once, 0, At::feet, {0, -30}, on_it},
    {is_pleased, "expansion_store/inspector_good", 1.0 / 6, End::once, 0, At::top, {0, 2}, on_it},
    {is_displeased, "expansion_store/inspector_bad", 1.0 / 6, End::once, 0, At::top, {0, 2}, on_it},
    {is_found, "effect/employee_status", 1.0 / 8, End::loops, 4, At::top, {0, 2}, on_it},
    {9, "specialpatient/houjiao", film, End::once, 0, At::centre, {0, 12}, around_it},
    {9, "specialpatient/xiaoshi", film, End::once, 0, At::centre, {}, around_it, {}, 8 * film},
    {10, "specialpatient/futi", film, End::once, 0, At::top, {0, 10}, around_it},
    {wakes_up, "specialpatient/wake_up", film, End::loops, 27 * film, At::top, {0, 2}, on_it},
}};

// Those whose sheet the parameter names: a skill that a doctor has learned, and a trait of a patient.
constexpr Played skill = {14, "study/", fast, End::loops, 2, At::centre, {}, around_it};
constexpr Played trait = {19, "affix/trigger_", 0.2, End::loops, 3, At::centre, {0, 40}, around_it};

std::string sheetOf(const Played& effect, int parameter) {
    const auto* const study = effect.number == skill.number ? vexa_table_study::get_data(parameter) : nullptr;
    return std::string(effect.sheet) + (study ? std::string(study->skill_look) : std::to_string(parameter));
}

// A picture that rises from somebody, with what was gained or lost.
struct Gain {
    int number;
    std::string_view picture;
    enum Amount { none, its_own_sign, plus } shows = none;
    double after = 0;
    // The amount, if not the parameter.
    int amount = 0;
};
constexpr std::array<Gain, 13> gains = {{
    {15, "study/ability_gain.png", Gain::plus},
    {17, "img/patient_mood_icon_img.png", Gain::its_own_sign},
    {21, "christmas_2017/christmas_snowball_gain.png"},
    {23, "affix/redpacket_head.png"},
    {25, "jjc/jjc_jf_icon.png", Gain::plus},
    {29, "officer/hugoflove.png"},
    {31, "effect/fired.png"},
    {34, "midautumn/mooncake_gain.png"},
    {37, "img/employee_energy_img.png", Gain::plus, 0, 10},
    {37, "img/patient_mood_icon_img.png", Gain::plus, 0.5, 10},
    {48, "img/patient_mood_icon_img.png", Gain::plus, 0.5, 100},
    {52, "model/ability_piao.png", Gain::plus},
    {53, "model/white_effect.png", Gain::plus},
}};
constexpr float gain_height = 30;

Point placeOf(const Role& role, At at) {
    const Size size = role.size();
    return at == At::top      ? role.top()
           : at == At::centre ? Point{size.width / 2, size.height / 2}
                              : Point{size.width / 2, 0};
}

void play(Role& role, const Played& effect, std::string_view sheet) {
    const Frames frames{std::string(sheet), std::string(sheet.substr(sheet.rfind('/') + 1))};
    if (!frames) return;
    auto& sprite = role.add<Sprite>();
    sprite.setAnchor(effect.anchor);
    sprite.setPosition(placeOf(role, effect.at) + effect.aside);
    // A ring on the floor lies under the feet.
    const bool lies = effect.at == At::feet && effect.aside.y <= 0;
    sprite.setZ(lies ? floor_z : effect_z);
    const double round = frames.count() * effect.frame_seconds;
    const double seconds = effect.end == End::once ? round : effect.seconds;
    if (effect.end == End::loops) {
        sprite.run(repeatForever(animate(frames, effect.frame_seconds)));
        sprite.run(sequence(wait(seconds), removeNode()));
    } else {
        sprite.run(sequence(wait(effect.after), animate(frames, effect.frame_seconds), wait(seconds - round),
                            removeNode()));
    }
    constexpr float over_the_head = 25;
    if (effect.at == At::top || effect.aside.y >= over_the_head) role.coverHead(seconds);
}

Sprite& rise(Role& role, const std::string& name, const std::string& amount, double after) {
    auto& picture = role.add<Sprite>(name);
    const float scale = gain_height / std::max(picture.size().height, 1.f);
    picture.setOpacityPassedOn(true);
    picture.setOpacity(0);
    picture.setPosition(role.top() + Point{-8, -14});
    picture.setZ(effect_z);
    picture.setScale(scale / 2);
    if (!amount.empty()) {
        auto& label = picture.add<Label>(amount, TextStyle{.size = 18 / scale, .outline = 2 / scale});
        label.setAnchor({0, 0.5f});
        label.setPosition({picture.size().width, picture.size().height / 2});
    }
    picture.run(sequence(wait(after),
                         together(moveBy(0.5, {0, 26}).eased(Ease::out),
                                  scaleTo(0.5, scale).eased(Ease::backOut), fadeIn(0.3)),
                         wait(1), together(moveBy(0.4, {0, 12}), fadeOut(0.4)), removeNode()));
    role.coverHead(1.5 + after);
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

void addSpecialAc(Role& role, int number, int parameter) {
    constexpr int slips_or_is_scared = 35, slips = 1;
    if (number == slips_or_is_scared && parameter == slips)
        SoundManager::getInstance().playSound(SOUND_TYPE::WARTER);
    if (number == charge_grows)
        floatUp(role, std::to_string(parameter) + "/" + std::to_string(steps_for_coat),
                placeOf(role, At::centre) + Point{-20, 5}, 0.5);
    if (number == gambles)
        floatUp(role, std::to_string(parameter), placeOf(role, At::feet) + Point{16, 84}, 2);
    for (const Played& effect : played) {
        if (effect.number != number) continue;
        play(role, effect, parameter >= full_gear && !effect.strong.empty() ? effect.strong : effect.sheet);
    }
    for (const Played& effect : {skill, trait}) {
        if (effect.number == number) play(role, effect, sheetOf(effect, parameter));
    }
    for (const Gain& gain : gains) {
        if (gain.number == number) rise(role, gain, parameter);
    }
}

void addAction(Role& role, int item) {
    constexpr const char* name = "pickup";
    constexpr double each = 2;
    const std::string icon = getIconLst(item);
    if (icon.empty()) return;
    const auto waiting = std::ranges::count(role.children(), name, &Node::name);
    rise(role, "img/" + icon, "+1", each * static_cast<double>(waiting)).setName(name);
}

/*
 * Turns item ids, amounts and lengths of time into the file names and texts that players see.
 * Pictures come from a table of id ranges, except for stage boxes, whose row names its own.
 * Numbers take their marks from a sample text in the current language, which numberMarks splits
 * for both formatNumber and asDecimal. Times are cut into units by formatTime; formatAge rounds
 * first and then hands over to it.
 */
#include "data/utils.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <ctime>
#include <iterator>
#include <string_view>
#include <utility>

#include "data/items.h"
#include "data/lang.h"
#include "data/local_time.h"
#include "data/possessions.h"

namespace {

// A range of item ids, both ends included. With one_for_each, 455 gives bag_rune_455.png; without
// it, the image name is used as it stands.
struct Icons {
    int first, last;
    std::string_view image;
    bool one_for_each = false;  // the id follows the name
};

constexpr Icons icons[] = {
    {450, 468, "bag_rune_", true},
    {60000, 60000, "bag_gem"},
    {60001, 60003, "bag_voucher_", true},
    {60005, 60005, "bag_money"},
    {60006, 60006, "bag_exp"},
    {60007, 60007, "bag_cage"},
    {60008, 60008, "bag_sock"},
    {60010, 60010, "bag_honor"},
    {60011, 60011, "bag_jysm"},
    {60012, 60012, "bag_jysx"},
    {60013, 60013, "bag_jysz"},
    {60014, 60014, "bag_jysd"},
    {60015, 60015, "bag_jysc"},
    {60016, 60016, "bag_cdx"},
    {60017, 60017, "bag_cdz"},
    {60018, 60018, "bag_cdd"},
    {60019, 60019, "christmas_giftbox"},
    {60060, 60060, "bag_balance_box"},
    {60061, 60061, "bag_luckspin"},
    {60062, 60062, "bag_emergency"},
    {60065, 60065, "bag_crystal"},
    {60066, 60066, "bag_challenge_voucher"},
    {60067, 60067, "emergency_restart"},
    {60068, 60068, "bag_revive"},
    {60099, 60099, "ad_voucher_get"},
    {63100, 63105, "equip_", true},
    {63200, 63205, "equip_", true},
    {63300, 63305, "equip_", true},
    {63400, 63405, "equip_", true},
    {63500, 63505, "equip_", true},
    {99991, 99995, "equip_", true},
};

// What stands between the digits of a number.
struct NumberMarks {
    std::string_view thousands, decimal;
};

// A language shows it with one number: 1,000.5.
NumberMarks numberMarks() {
    constexpr int sample = 606480;
    const std::string_view text = getlang(sample);
    const std::size_t zeros = text.find("000");
    // A sample of another shape falls back to these marks. The tests also keep both lengths below
    // from going under zero.
    if (!text.starts_with('1') || !text.ends_with('5') || zeros == text.npos) return {",", "."};
    // In "1,000.5" the zeros start at 2, so the thousands mark is the text from 1 to 2 and the
    // decimal mark the text from 5 up to the last digit. A mark may take several bytes, or none,
    // as in "1000.5".
    return {text.substr(1, zeros - 1), text.substr(zeros + 3, text.size() - zeros - 4)};
}

// Chinese, Japanese and Korean signs take three bytes, and stand beside a number without a blank.
bool isSign(std::string_view text) {
    // The top four bits 1110 open a three-byte sequence in UTF-8.
    return !text.empty() && (text.front() & 0xf0) == 0xe0;
}

}  // namespace

std::string iconOf(int item_id) {
    // Challenge boxes name their picture in their own row.
    if (stageBoxNumber(item_id)) {
        const auto* item = ItemRow::get(item_id);
        return item ? std::string(item->image) + ".png" : "";
    }
    for (const auto& icon : icons) {
        if (item_id < icon.first || item_id > icon.last) continue;
        return std::string(icon.image) + (icon.one_for_each ? std::to_string(item_id) : "") + ".png";
    }
    return "";
}

std::string formatNumber(std::int64_t number) {
    constexpr std::int64_t four_digits = 9999;
    std::string text = std::to_string(number);
    if (std::abs(number) <= four_digits) return text;
    const int first = number < 0 ? 1 : 0;
    // Goes from the right, so that a mark put in does not shift the places still to come: 1234567
    // becomes 1234,567 and then 1,234,567. Stopping at `first` keeps a mark from following the
    // minus sign of -123456.
    for (int place = static_cast<int>(text.size()) - 3; place > first; place -= 3)
        text.insert(static_cast<std::size_t>(place), numberMarks().thousands);
    return text;
}

std::string asDecimal(std::string number) {
    if (const std::size_t point = number.find('.'); point != std::string::npos)
        number.replace(point, 1, numberMarks().decimal);
    return number;
}

std::string asPercent(std::string number) {
    constexpr int in_percent = 606481;
    return fillText(in_percent, asDecimal(std::move(number)));
}

std::string formatTime(std::int64_t seconds, bool full) {
    constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    struct Unit {
        std::int64_t seconds;
        int text;
    };
    constexpr Unit units[] = {{day, 606456}, {hour, 606457}, {minute, 606458}, {1, 606301}};

    // "24 h" and "36 h" say more than days do.
    const Unit* unit = seconds < 2 * day ? units + 1 : units;
    while (unit != std::end(units) && seconds < unit->seconds) ++unit;
    // 273900 seconds start at days and stop behind hours, "3 d 4 h"; with `full` the 5 minutes
    // follow.
    const Unit* const behind_last = full ? std::end(units) : std::min(unit + 2, std::end(units));

    std::string text;
    // A unit that comes to 0 is left out but still takes its place: 3 days and 5 minutes give "3
    // d".
    for (; unit < behind_last; seconds %= unit->seconds, ++unit) {
        if (seconds < unit->seconds) continue;
        if (!text.empty()) text += ' ';
        const std::string_view name = getlang(unit->text);
        text += std::to_string(seconds / unit->seconds) + (isSign(name) ? "" : " ") + std::string(name);
    }
    return text;
}

std::string clockText(int seconds) {
    const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    seconds = std::max(seconds, 0);
    return two(seconds / 3600) + ":" + two(seconds / 60 % 60) + ":" + two(seconds % 60);
}

std::string formatDate(std::int64_t time) {
    const std::tm parts = localTime(time);
    std::array<char, 32> text{};
    // strftime returns the length without the closing zero, just what the string needs.
    return {text.data(), std::strftime(text.data(), text.size(), "%Y-%m-%d", &parts)};
}

std::string formatAge(std::int64_t seconds) {
    constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    const std::int64_t age = std::max(minute, seconds);
    // The bound of two days has to match formatTime: with one day here, 36 hours would be cut to
    // one day and then shown as "24 h".
    const std::int64_t unit = age < hour ? minute : age < 2 * day ? hour : day;
    return formatTime(age - age % unit);
}

/*
 * Reads a text that says when occasions take place, and answers which edition of one is running,
 * comes next or was last. The constructor turns each line into an occasion and a function that
 * yields the editions around a given moment. editions() calls these functions anew each time, fits
 * the result to what begun_ holds about an edition already begun, and sorts it by beginning;
 * running(), next() and last() pick from that list. Times are seconds since 1970, and an edition's
 * end is the first second that no longer belongs to it. A line that can't be read makes the
 * constructor throw.
 */
#include "server/almanac.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdlib>
#include <iterator>
#include <stdexcept>

#include "data/visitors.h"
#include "server/holidays.h"

namespace server {
namespace {

using namespace std::chrono;
using Words = std::vector<std::string_view>;

// The position is the number of days after Monday, which readDate() adds to the Monday of a week.
constexpr std::string_view weekdays[] = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                         "Friday", "Saturday", "Sunday"};
// Days that fall differently each year. A number of days may follow the name directly: "easter-2"
// is two days before Easter Sunday.
constexpr struct {
    std::string_view name;
    std::optional<sys_days> (*in)(int year);
} movable[] = {{"easter", [](int year) { return std::optional(easterSunday(year)); }},
               {"lunar_new_year", lunarNewYear},
               {"mid_autumn", midAutumn}};

[[noreturn]] void misread(std::string_view word, std::string_view expected) {
    throw std::invalid_argument("\"" + std::string(word) + "\" is no " + std::string(expected));
}

std::optional<int> readNumber(std::string_view word) {
    if (word.starts_with('+')) word.remove_prefix(1);
    int number = 0;
    const auto [end, fault] = std::from_chars(word.data(), word.data() + word.size(), number);
    // More than anything here needs, and so little that dates can be reckoned with it.
    constexpr int most = 99'999;
    // The word must be a number to its end: "12a" gives nothing, not 12.
    if (fault != std::errc() || end != word.data() + word.size() || std::abs(number) > most)
        return std::nullopt;
    return number;
}

// Several separators in a row count as one, and those at either end are ignored, so no word is
// ever empty. The words are views into the text and mustn't outlive it.
Words cut(std::string_view text, std::string_view at) {
    Words words;
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(at), text.size()));
        if (text.empty()) return words;
        const auto end = std::min(text.find_first_of(at), text.size());
        words.push_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

// --- A day that comes every week or every year, or only once.

struct Date {
    // The number that in() takes depends on this: a week as mondayOf() counts it, a year, or, for
    // a day that comes once, one that is ignored.
    enum class Comes { every_week, every_year, once } comes = Comes::once;
    // In this week or year; nothing where it has no such day.
    std::function<std::optional<sys_days>(int number)> in;
};

// Weeks are counted from the Monday before 1970.
sys_days mondayOf(int week) {
    // 1 January 1970 was a Thursday, so week 0 begins three days earlier, on 29 December 1969, and
    // week 1 on 5 January.
    return sys_days(days(7 * week - 3));
}

// Two numbers are month and day of every year, as in "12-25"; three are a single date with the
// year in front, as in "2024-12-25".
std::optional<Date> readNumbers(std::string_view word) {
    std::vector<int> numbers;
    for (const auto part : cut(word, "-")) {
        const auto number = readNumber(part);
        if (!number) return std::nullopt;
        numbers.push_back(*number);
    }
    if (numbers.size() != 2 && numbers.size() != 3) return std::nullopt;
    const bool each_year = numbers.size() == 2;
    constexpr int leap_year = 2024;
    // Checked against a leap year, "2-29" passes as a yearly day.
    if (each_year) numbers.insert(numbers.begin(), leap_year);
    // This comes before the conversion below, because month and day hold only small numbers
    // reliably: one above 255 could turn into a valid one.
    if (std::max(numbers[1], numbers[2]) > 31 || numbers[0] > 9999) return std::nullopt;
    const month_day date{month(static_cast<unsigned>(numbers[1])), day(static_cast<unsigned>(numbers[2]))};
    if (!(year(numbers[0]) / date).ok()) return std::nullopt;
    // Where February has no 29th, its last day stands for it.
    const auto in = [date](int in_year) {
        const auto day = year(in_year) / date;
        return std::optional(day.ok() ? sys_days(day) : sys_days(year(in_year) / date.month() / last));
    };
    if (each_year) return Date{Date::Comes::every_year, in};
    return Date{Date::Comes::once, [day = in(numbers[0])](int) { return day; }};
}

Date readDate(std::string_view word) {
    if (const auto found = std::ranges::find(weekdays, word); found != std::end(weekdays))
        return {Date::Comes::every_week,
                [after = days(found - std::begin(weekdays))](int week) { return mondayOf(week) + after; }};
    for (const auto& one : movable) {
        if (!word.starts_with(one.name)) continue;
        const std::string_view rest = word.substr(one.name.size());
        // If what follows the name is no number, the loop ends, readNumbers() fails on the word
        // too, and misread() reports it.
        const auto after = rest.empty() ? 0 : readNumber(rest);
        if (!after) break;
        return {Date::Comes::every_year, [in = one.in, after = days(*after)](int year) {
                    const auto day = in(year);
                    return day ? std::optional(*day + after) : std::nullopt;
                }};
    }
    if (auto date = readNumbers(word)) return *date;
    misread(word, "day");
}

// --- A line.

struct Turn {
    int activity = 0, strength = 0;
};
// These two have a name, but nothing in a hospital changes by them: nobody is to be promised that, though an
// older almanac may hold them.
constexpr bool isEmptyWord(int activity) {
    return activity == 89019 || activity == 89021;
}

std::vector<Turn> readTurns(Occasion occasion, const Words& words) {
    // Throws in both wrong cases: an activity line without activities, and another occasion with
    // some.
    if (words.empty() == (occasion == Occasion::activity))
        throw std::invalid_argument("activities stand behind \"activity\", and only there");
    std::vector<Turn> turns;
    for (const auto word : words) {
        const auto parts = cut(word, "=");
        const auto activity = readNumber(parts.front());
        // The strength is required: "5=20" is activity 5 with strength 20, while "5" alone is
        // refused.
        const auto strength = parts.size() == 2 ? readNumber(parts[1]) : std::nullopt;
        // With less than nothing, whoever buys would be paid.
        if (!activity || !strength || *strength < 0 || !BuffRow::get(*activity)) misread(word, "activity");
        turns.push_back({*activity, *strength});
    }
    return turns;
}

std::int64_t secondsOf(sys_days day) {
    return seconds(day.time_since_epoch()).count();
}

Edition editionOf(sys_days first, sys_days after_last, int number, const std::vector<Turn>& turns) {
    Edition edition{.begins = secondsOf(first), .ends = secondsOf(after_last)};
    if (!turns.empty()) {
        const auto size = static_cast<int>(turns.size());
        // The turns repeat in order. A remainder keeps the sign in C++, so the size is added once:
        // with three turns, number -1 gives -1, then 2, the last turn.
        const Turn& turn = turns[static_cast<std::size_t>((number % size + size) % size)];
        edition.activity = turn.activity;
        edition.strength = turn.strength;
    }
    return edition;
}

// So many editions before and after the current one are worked out, which gives next() and last()
// something to find.
constexpr int around = 2;
using Editions = std::function<std::vector<Edition>(std::int64_t now)>;

// One after the other, without a pause.
Editions endless(sys_days start, int length, std::vector<Turn> turns) {
    // Everything is captured by value, as the function lives on in the almanac after this call.
    return [=](std::int64_t now) {
        const sys_days today = floor<days>(sys_seconds(seconds(now)));
        // For a length of 7 and a start 16 days ago this is 2, and editions 0 to 4 follow. Before
        // the start it stays 0, so that the first editions can already be announced.
        const int number = std::max(0, static_cast<int>((today - start).count()) / length);
        std::vector<Edition> editions;
        for (int n = std::max(0, number - around); n <= number + around; ++n) {
            const sys_days first = start + days(n * length);
            editions.push_back(editionOf(first, first + days(length), n, turns));
        }
        return editions;
    };
}

Editions between(Date first, Date last, std::vector<Turn> turns) {
    return [=](std::int64_t now) {
        const sys_days today = floor<days>(sys_seconds(seconds(now)));
        const bool weekly = first.comes == Date::Comes::every_week;
        const int number = weekly ? static_cast<int>((today - mondayOf(0)).count()) / 7
                                  : static_cast<int>(year_month_day(today).year());
        // A single date is the same for every number; going around it would yield the same edition
        // five times.
        const int reach = first.comes == Date::Comes::once ? 0 : around;
        std::vector<Edition> editions;
        for (int n = number - reach; n <= number + reach; ++n) {
            const auto begins = first.in(n);
            auto ends = last.in(n);
            // Over the end of the week or year.
            if (begins && ends && *ends < *begins) ends = last.in(n + 1);
            // The last day belongs to the edition in full, hence the day added. Where either day
            // is missing in a year, that year has no edition.
            if (begins && ends) editions.push_back(editionOf(*begins, *ends + days(1), n, turns));
        }
        return editions;
    };
}

// After the occasion come either a date, a length and "days", for editions without a pause, or a
// first and a last day. Turns follow from the fifth or the fourth word on.
Editions readDays(Occasion occasion, const Words& words) {
    if (words.size() < 3) throw std::invalid_argument("a first and a last day are expected");
    const auto turns = [&](std::ptrdiff_t from) {
        return readTurns(occasion, {words.begin() + from, words.end()});
    };
    const Date first = readDate(words[1]);
    if (words.size() > 3 && words[3] == "days") {
        const auto length = readNumber(words[2]);
        if (!length || *length < 1) misread(words[2], "number of days");
        // Counting needs one fixed start, and only a single date gives the same day for whatever
        // number in() gets.
        if (first.comes != Date::Comes::once) misread(words[1], "single day");
        return endless(*first.in(0), *length, turns(4));
    }
    const Date last = readDate(words[2]);
    // Only single dates can be backwards; weekly and yearly ones run over into the next week or
    // year, as between() handles it.
    const bool backwards = first.comes == Date::Comes::once && last.in(0) < first.in(0);
    if (last.comes != first.comes || backwards) misread(words[2], "end of what begins so");
    return between(first, last, turns(3));
}

Occasion readOccasion(std::string_view word) {
    const auto found = std::ranges::find(occasion_names, word);
    if (found == occasion_names.end()) misread(word, "occasion");
    // The position of the name is taken as the value of the occasion, so occasion_names and the
    // enum must keep the same order.
    return static_cast<Occasion>(found - occasion_names.begin());
}

// Where deeds are counted, those of the last seconds may still be on their way when the time is up.
std::int64_t overAt(Occasion occasion, const Edition& edition) {
    constexpr std::int64_t longest_way = 10;
    const bool counts_deeds =
        occasion == Occasion::race || occasion == Occasion::tournament || occasion == Occasion::summer;
    return edition.ends + (counts_deeds ? longest_way : 0);
}

// At the end of these everybody is paid for what they have won.
constexpr bool isPaid(Occasion occasion) {
    return occasion == Occasion::race || occasion == Occasion::tournament;
}

}  // namespace

// Nothing that is kept refers to the words, so they may go afterwards. Empty lines and comments
// count for the line number too.
Almanac::Almanac(std::string_view words) {
    // Some editors write it before everything else.
    constexpr std::string_view byte_order_mark = "\xEF\xBB\xBF";
    if (words.starts_with(byte_order_mark)) words.remove_prefix(byte_order_mark.size());
    for (int number = 1; !words.empty(); ++number) {
        const std::string_view line = words.substr(0, words.find('\n'));
        // The last line may lack its line break, so no more is removed than is left.
        words.remove_prefix(std::min(words.size(), line.size() + 1));
        const Words parts = cut(line.substr(0, line.find('#')), " \t\r");
        if (parts.empty()) continue;
        try {
            const Occasion occasion = readOccasion(parts.front());
            lines_.push_back({occasion, readDays(occasion, parts)});
        } catch (const std::invalid_argument& fault) {
            throw std::invalid_argument("line " + std::to_string(number) + ": " + fault.what());
        }
    }
}

std::vector<Edition> Almanac::editions(Occasion occasion, std::int64_t now) const {
    std::vector<Edition> all;
    for (const Line& line : lines_) {
        if (line.occasion != occasion) continue;
        for (const Edition& one : line.editions(now)) {
            // Left out here and not when the line is read, so such a turn keeps its place and the
            // others don't shift.
            if (!isEmptyWord(one.activity)) all.push_back(one);
        }
    }
    if (const auto known = begun_.find(occasion); known != begun_.end()) {
        const auto& [begins, ends, activity, strength] = known->second;
        for (Edition& one : all) {
            // Only an edition that has begun and overlaps the known one is taken for its
            // continuation.
            if (one.begins > now || one.begins >= ends || begins >= one.ends) continue;
            // When the almanac is changed during an edition, it keeps its known beginning: known
            // from 100 to 200 and now listed from 150 to 300, it begins at 100. But once a paid
            // occasion has passed its known end, say at 250, what still runs is a new edition that
            // begins at 200.
            const bool is_another = isPaid(occasion) && ends <= now && now < one.ends;
            one.begins = is_another ? ends : begins;
        }
    }
    // Sorted only now, since beginnings may have moved. The three methods below rely on this
    // order.
    std::ranges::sort(all, {}, &Edition::begins);
    return all;
}

std::optional<Edition> Almanac::running(Occasion occasion, std::int64_t now) const {
    for (const Edition& one : editions(occasion, now)) {
        // The earliest comes first, so while late deeds are awaited, a race that has ended goes
        // before the one that follows it directly.
        if (one.begins <= now && now < overAt(occasion, one)) return one;
    }
    return std::nullopt;
}

std::optional<Edition> Almanac::next(Occasion occasion, std::int64_t now) const {
    for (const Edition& one : editions(occasion, now)) {
        if (one.begins > now) return one;
    }
    return std::nullopt;
}

std::optional<Edition> Almanac::last(Occasion occasion, std::int64_t now) const {
    std::optional<Edition> last;
    for (const Edition& one : editions(occasion, now)) {
        // No early exit: the list ascends, so the one that began latest remains.
        if (overAt(occasion, one) <= now) last = one;
    }
    // One that was taken out of the almanac while it ran has been all the same.
    const auto known = begun_.find(occasion);
    const bool is_later =
        known != begun_.end() && known->second.ends <= now && (!last || last->begins < known->second.begins);
    // The known end is compared without the extra seconds of overAt(). As long as running() still
    // finds an edition, the known one therefore isn't reported as last.
    return is_later && !running(occasion, now) ? known->second : last;
}

}  // namespace server

/*
 * Turns numbers into the short texts and pictures that windows show, rounded to what a reader can
 * use. The texts for what a purchase brings are put together from the smaller ones here, and a
 * part with nothing to say is left out.
 */
#include "ui/windows/figures.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>

#include "app/hospital_info.h"
#include "app/views/goods.h"
#include "data/lang.h"
#include "data/utils.h"

namespace {
constexpr int in_an_hour = 697864;
}  // namespace

std::string shareOf(int part, int whole) {
    // Also keeps a whole of zero out of the division.
    if (!part || !whole) return asPercent(0);
    char text[16];
    std::snprintf(text, sizeof text, "%.2f", 100.0 * part / whole);
    return asPercent(std::string(text));
}

std::string roughNumber(double number, int digits) {
    // The step grows by tens until no more than the wanted digits stand before the point: 123,456
    // with two digits gets a step of 10,000, rounds to 12 steps and becomes 120,000. Numbers below
    // 100 keep the step 1 and are only rounded to whole ones.
    double step = 1;
    while (number / step >= std::pow(10, digits)) step *= 10;
    return shortNumber(std::llround(number / step) * std::llround(step), digits - 1);
}

// Before anybody has come, there is nothing to worry about.
const char* readerOf(int cured, int visitors) {
    constexpr int good = 85, fair = 60;
    // Without visitors the share is set to 60, which is just enough for the fair picture.
    const double percent = visitors ? 100.0 * cured / visitors : fair;
    return percent >= good ? "books/good.png" : percent >= fair ? "books/fair.png" : "books/poor.png";
}

std::string changeText(double percent) {
    char text[16];
    // Below ten, two digits count: 0.254 gives 0.25. From ten on whole ones do: 12.6 gives 13. A
    // minus comes with the number, a plus is added below.
    std::snprintf(text, sizeof text, std::abs(percent) < 10 ? "%.2g" : "%.0f", percent);
    return (percent > 0 ? "+" : "") + asPercent(std::string(text));
}

std::string learnedText(const LearnedMore& more) {
    if (!more) return "";
    const char* const sign = more.experience > 0 ? "+" : "";
    std::string text = fillText(in_an_hour, sign + shortNumber(std::llround(more.experience)));
    // Of nothing, nothing is a part.
    return more.percent == 0 ? text : text + " (" + changeText(more.percent) + ")";
}

std::string treatedText(const hospital::TreatedMore& more) {
    constexpr int from_level = 699980;
    if (more.percent <= 0) return "";
    // The level is named only while the player has not reached it.
    return more.from_level > HospitalInfo::getInstance().getLevel()
               ? fillText(from_level, changeText(more.percent), more.from_level)
               : changeText(more.percent);
}

std::string worthText(const HourBrought& brought, long long cost) {
    constexpr int fewer_deaths = 690660;
    std::string text = fillText(in_an_hour, "+" + roughNumber(brought.learned.experience));
    if (brought.fewer_deaths > 0) text += "\n" + fillText(fewer_deaths, brought.fewer_deaths);
    const double hours = earnedBackIn(cost, brought.coins);
    // A price that takes too long to come back is passed over in silence.
    return hours < soon_earned_back ? text + "\n" + earnedBackText(hours) : text;
}

std::string earnedBackText(double hours, int words) {
    constexpr double hour = 3600, quarter = 900;
    // Nobody knows it better than that.
    const double seconds = hours < 1 ? std::ceil(hours * hour / quarter) * quarter : std::round(hours) * hour;
    return fillText(words, formatTime(static_cast<std::int64_t>(seconds)));
}

/*
 * Each topic has its counts in up to three maps: known to the player, news on the board, and
 * patients who left. A count becomes news when its topic is unknown or has grown enough; readAll
 * turns what stands there into the known.
 */
#include "app/advisor/report_mark.h"

#include <algorithm>

#include "app/advisor/talk.h"
#include "data/patients.h"

AdviceTopic topicOf(const TalkEvent& message) {
    const int subject = message.subject.value_or(0);
    // Another number is no other topic, nor is another room where somebody is missing as well.
    for (const int type : {talk::cured, talk::cure_rate, talk::long_line, talk::no_doctor, talk::no_nurse}) {
        if (message.type == type) return {type, 0};
    }
    // One research helps with many diseases.
    const auto* const disease = message.type == talk::no_research ? DiseaseRow::get(subject) : nullptr;
    return {message.type, disease ? disease->heal : subject};
}

void ReportMark::add(LeaveReason why, int room_type) {
    // The minus keeps reasons for leaving apart from the advisor's positive message types;
    // isOnlyAdvice tells them by this sign.
    const AdviceTopic topic{-static_cast<int>(why), room_type};
    add(topic, ++left_[topic]);
}

void ReportMark::add(AdviceTopic topic, int many) {
    const auto known = known_.find(topic);
    // Known at 3, a trouble is news again from 8 on.
    if (known != known_.end() && !isWorse(many, known->second)) return;
    news_[topic] = many;
    changed();
}

void ReportMark::readAll() {
    for (const auto& [topic, many] : news_) known_[topic] = many;
    // This includes counts that grew too little to be news: known at 3 and now at 5, a topic is
    // next news at 12.
    for (const auto& [topic, many] : left_) known_[topic] = many;
    news_.clear();
    changed();
}

bool ReportMark::isOnlyAdvice() const {
    return !news_.empty() && std::ranges::all_of(news_, [](const auto& one) { return one.first.first > 0; });
}

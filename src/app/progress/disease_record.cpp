/*
 * Keeps a tally per disease that the server's answers replace and add() carries on between them.
 * Whoever leaves between question and answer goes into since_asked_ as well, so that
 * onDiseaseCount() can add them to the new figures.
 */
#include "app/progress/disease_record.h"

#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

void DiseaseRecord::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_disease_count_resp", &DiseaseRecord::onDiseaseCount}});
}

void DiseaseRecord::refresh() {
    constexpr int fresh = 10;
    // Asked at 100, it asks again from 110 on, but not at 109.
    if (app().server_time < asked_at_ + fresh) return;
    asked_at_ = app().server_time;
    since_asked_.emplace();
    ServerLink::getInstance().send("get_disease_count");
}

void DiseaseRecord::onDiseaseCount(const Value& answer) {
    diseases_.clear();
    for (const auto& [disease, count] : unserialize(answer["rs"]))
        diseases_[disease.whole()] = {count["income"].whole(), count["succ"].whole(), count["dead"].whole(),
                                      count["money"].integer()};
    // If the answer says 40 gone and 30 cured, and 2 more were cured since the question, this
    // makes 42 and 32. The exchange also ends the second tally.
    for (const auto& [disease, count] : std::exchange(since_asked_, {}).value_or(std::map<int, Count>())) {
        diseases_[disease].gone += count.gone;
        diseases_[disease].cured += count.cured;
    }
    changed();
}

void DiseaseRecord::add(int disease, int patients, bool cured) {
    const auto count = [&](std::map<int, Count>& diseases) {
        diseases[disease].gone += patients;
        if (cured) diseases[disease].cured += patients;
    };
    count(diseases_);
    if (since_asked_) count(*since_asked_);
}

DiseaseRecord::Count DiseaseRecord::of(int disease) const {
    Count sum;
    for (const auto& [id, count] : diseases_) {
        if (disease && id != disease) continue;
        sum.gone += count.gone;
        sum.cured += count.cured;
    }
    return sum;
}

int DiseaseRecord::cured(int disease) const {
    return of(disease).cured;
}

int DiseaseRecord::cureRate(int disease) const {
    const Count count = of(disease);
    // 7 cured of 9 give 7777, cut off and not rounded. From 214,749 cured on, the product would no
    // longer fit 32 bits, hence the LL.
    return count.gone ? static_cast<int>(10000LL * count.cured / count.gone) : 0;
}

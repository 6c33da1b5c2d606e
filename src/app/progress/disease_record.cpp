#include "app/progress/disease_record.h"

#include "app/app.h"
#include "app/net_sock.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

void DiseaseRecord::init() {
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_disease_count_resp", &DiseaseRecord::get_disease_count_resp}});
}

void DiseaseRecord::refresh() {
    constexpr int fresh = 10;
    if (app().server_time < asked_at_ + fresh) return;
    asked_at_ = app().server_time;
    net_sock::getInstance().send("get_disease_count");
}

void DiseaseRecord::get_disease_count_resp(const Value& answer) {
    diseases_.clear();
    for (const auto& [disease, count] : unserialize(answer["rs"]))
        diseases_[disease.whole()] = {count["income"].whole(), count["succ"].whole(), count["dead"].whole(),
                                      count["money"].integer()};
    changed();
}

void DiseaseRecord::add(int disease, bool cured) {
    Count& count = diseases_[disease];
    ++count.gone;
    count.cured += cured;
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
    return count.gone ? static_cast<int>(10000LL * count.cured / count.gone) : 0;
}

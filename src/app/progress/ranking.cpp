#include "app/progress/ranking.h"

#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "app/progress/achievement_view.h"

bool reportForRanking() {
    constexpr int first_level = 4;
    auto& hospital = HospitalInfo::getInstance();
    if (hospital.GetLevel() < first_level) return false;
    Value score{{"lv", hospital.GetLevel()}, {"score", hospital.GetPrestige()}};
    if (const int points = AchievementView::getInstance().culateData().all.cur) score.set("ascore", points);
    net_sock::getInstance().send("upload_hospital_score", score);
    return true;
}

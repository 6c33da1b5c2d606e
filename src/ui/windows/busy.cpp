#include "ui/windows/busy.h"

#include "app/app.h"
#include "app/emergencies/emergencies.h"
#include "app/records/stage_data.h"
#include "app/views/toast_tips.h"
#include "app/visitors/inspector.h"
#include "framework/pending.h"

namespace {

constexpr struct {
    int text;
    bool (*goesOn)();
} all[] = {
    {502631, [] { return Emergencies::getInstance().present().has_value(); }},
    {605023, [] { return pending("summerView::isBegin"), false; }},
    {630507, [] { return app().isModify; }},
    {605023, [] { return app().record<stageData>().isOn(); }},
    {630105, [] { return pending("CompetionsView::isBegin"), false; }},
    {609127, [] { return SpecialRole_ShenCha::isHere(); }},
};

}  // namespace

bool isBusy(const std::vector<Busy>& with) {
    for (const Busy one : with) {
        const auto& row = all[static_cast<int>(one)];
        if (!row.goesOn()) continue;
        toast(row.text);
        return true;
    }
    return false;
}

#pragma once

#include <array>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The board of reports: who left uncured, and why; and what the advisor has said. The advisor's balloon can
// be silenced here.
class PatientLogView final : public DialogScreen {
 public:
    explicit PatientLogView(engine::Panel& window);

 private:
    void onPatientLog(const Value& answer);
    void showDataByType(int tab);

    static constexpr int departures = 1, reports = 2;

    engine::Panel& window_;
    Tabs tabs_;
    int tab_ = departures;
    // What each tab lists, the newest first; empty until the server has answered.
    std::array<std::vector<Value>, 2> lists_;
    bool loaded_ = false, advice_is_new_ = false;
    engine::Registration listening_;
};

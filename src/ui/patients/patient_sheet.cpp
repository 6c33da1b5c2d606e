#include "ui/patients/patient_sheet.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/level_up.h"
#include "app/progress/patient_quota.h"
#include "app/views/attention.h"
#include "app/views/death_banner.h"
#include "app/views/patient_views.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/occasion_levels.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/server_messages.h"
#include "ui/patients/ambulance.h"
#include "ui/patients/emergency_popups.h"
#include "ui/patients/more_patients_panel.h"
#include "ui/patients/patient_cards.h"

namespace {

// A hospital with a few patients in it, who do as they are told.
class Samples : public PatientActions {
 public:
    Samples() : registration_(Services::registerInterface<PatientActions>(*this)) {
        patients_["1"] = {.kind = 307800,
                          .disease = 207008,
                          .mood = 72,
                          .warmth = 44,
                          .thirst = 21,
                          .cured = 1240,
                          .cure = 3920,
                          .step = 3,
                          .treated_in = {100, 103},
                          .lacking = {{207, RoomLack::room}},
                          .queues = true,
                          .transferable = true};
    }

    std::optional<PatientInfo> patient(const std::string& id) override {
        const auto found = patients_.find(id);
        return found == patients_.end() ? std::nullopt : std::optional(found->second);
    }
    std::map<int, RoomLack> lacking(int disease) override {
        return disease == 201000 ? std::map<int, RoomLack>{{201, RoomLack::room}} : std::map<int, RoomLack>();
    }
    std::optional<RoomLine> lineOf(const std::string&) override { return line_; }
    void sendOut(const std::string& id) override { patients_.erase(id); }
    void transfer(const std::string&) override { toast("PatientActions::transfer"); }
    void sendToIcu(const std::string&) override { toast("PatientActions::sendToIcu"); }
    void follow(const std::string& id, bool follows) override { patients_[id].followed = follows; }
    void resetPatientOrder(const std::string& id, int place) override {
        auto& waiting = line_.waiting;
        const auto at = std::ranges::find(waiting, id, &RoomLine::Waiting::patient_id);
        std::iter_swap(at, waiting.begin() + place - 1);
    }

    std::map<std::string, PatientInfo> patients_;
    RoomLine line_{.room_type = 101,
                   .waiting = {{"2", 300000},
                               {"3", 300001, true},
                               {"4", 300600},
                               {"1", 307800},
                               {"5", 300010},
                               {"6", 300300},
                               {"7", 301100}}};

 private:
    engine::Registration registration_;
};

// They stay as long as the screen that shows them.
Samples& samplesOn(engine::Node& screen) {
    struct Holder : engine::Node {
        Samples samples;
    };
    return screen.add<Holder>().samples;
}

constexpr int hospital_level = 12;

void tellLevel() {
    HospitalInfo::getInstance().begin();
    ServerMessages::getInstance().dispatch(
        "home_main_info", {{"rt", serialize({{"hl", hospital_level}, {"hm", 21500}, {"hg", 365}})}});
}

void hear(const char* message, const Value& rs) {
    ServerMessages::getInstance().dispatch(message, {{"rs", serialize(rs)}});
}

void beginEmergency(std::int64_t created, int cured) {
    tellLevel();
    EmergencyPopups::getInstance();
    hear("urgent_help_list_resp",
         {{"7",
           {{"h_id", 80121}, {"d_id", 300100}, {"num", cured}, {"f_num", cured}, {"create_time", created}}}});
}

}  // namespace

void patient_sheet::patient(engine::Node& screen) {
    samplesOn(screen);
    openWindow(DialogId::patient, std::string("1"));
}
void patient_sheet::patientWithTraits(engine::Node& screen) {
    PatientInfo& patient = samplesOn(screen).patients_["1"];
    patient.traits = {{1001, 2}, {1005, 1}, {1003, 3}};
    patient.cure_reduced = 1;
    patient.transferable = false;
    patient.may_go_to_icu = patient.has_icu = patient.followed = true;
    openWindow(DialogId::patient, std::string("1"));
}

void patient_sheet::cured(engine::Node&) {
    openWindow(DialogId::leaving_patients,
               LeavingPatient{.kind = 300000, .disease = 200000, .paid = 450, .seconds = 200});
}
void patient_sheet::lost(engine::Node&) {
    openWindow(DialogId::leaving_patients, LeavingPatient{.kind = 300001,
                                                          .disease = 200001,
                                                          .why = LeaveReason::failed_cure,
                                                          .seconds = 3725,
                                                          .rate = 870,
                                                          .needed = 1240});
}
void patient_sheet::waited(engine::Node&) {
    openWindow(DialogId::leaving_patients, LeavingPatient{.kind = 300001,
                                                          .disease = 200001,
                                                          .why = LeaveReason::no_room,
                                                          .seconds = 240,
                                                          .room_type = 101,
                                                          .lack = RoomLack::room});
}
void patient_sheet::dead(engine::Node&) {
    showDeath();
}
void patient_sheet::signOverAHead(engine::Node&) {
    openWindow(DialogId::guide, 800);
}

void patient_sheet::newDisease(engine::Node&) {
    Attention::getInstance().tell(News::disease, 200010);
}
void patient_sheet::line(engine::Node& screen) {
    samplesOn(screen);
    PatientPopups::getInstance().showLine("1");
}
void patient_sheet::handbook(engine::Node&) {
    tellLevel();
    openWindow(DialogId::handbook);
}
void patient_sheet::diseaseInHandbook(engine::Node&) {
    tellLevel();
    openWindow(DialogId::handbook, 200010);
}

void patient_sheet::quota(engine::Node&) {
    PatientQuota::getInstance().begin();
    hear("get_limit_data_resp", {{"r_time", 30000},
                                 {"id", 8000 + hospital_level},
                                 {"left", 163},
                                 {"extra_num", 62},
                                 {"hpsn", 71},
                                 {"hpdn", 1},
                                 {"hpgn", 3},
                                 {"hpen", 12},
                                 {"money", 3560}});
    openWindow(DialogId::patient_limit);
}
void patient_sheet::moreQuota(engine::Node& screen) {
    struct Holder : engine::Node {
        std::unique_ptr<MorePatientsPanel> offers;
    };
    quota(screen);
    screen.add<Holder>().offers = std::make_unique<MorePatientsPanel>(*screen.parent());
}

// The second has been taken on before.
void patient_sheet::emergencies(engine::Node& screen) {
    tellLevel();
    samplesOn(screen);
    openWindow(DialogId::emergency);
    screen.once(0.1, [] {
        hear("get_urgent_help_resp", Value::list({{{"model", 300100}, {"num", "1"}},
                                                  {{"model", 300300}, {"num", "2"}},
                                                  {{"model", 301000}, {"num", "1"}}}));
    });
}
void patient_sheet::emergency(engine::Node&) {
    beginEmergency(app().server_time - 200, 3);
}
void patient_sheet::ambulance(engine::Node&) {
    tellLevel();
    Ambulance::getInstance().begin();
    LevelUps::getInstance().reached(emergencies_from_level - 1, emergencies_from_level);
}
void patient_sheet::emergencyOver(engine::Node&) {
    beginEmergency(0, 10);
    ServerMessages::getInstance().dispatch("get_urgetn_num_resp", {{"num", "10"}});
}
void patient_sheet::emergencyLost(engine::Node&) {
    beginEmergency(0, 0);
    ServerMessages::getInstance().dispatch("get_urgetn_num_resp", {{"num", "0"}});
}

// What the windows about patients show, and how they ask for more. Whoever looks after the patients fills
// these in and never sees a window:
//
//     actions_ = Services::registerInterface<PatientActions>(*this);
//     openWindow(DialogId::patient, patient_id);
//     openWindow(DialogId::leaving_patients, LeavingPatient{...});
//     openWindow(DialogId::guide, status);
//     Services::get<PatientCards>()->showLine(patient_id);
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "data/leave_reason.h"

// Why a room is no help: the hospital has none of its type, or can't treat the disease in it yet. Where both
// are so, research comes first: without it, the room would treat nobody.
enum class RoomLack { nothing, room, research, both };
constexpr bool lacksResearch(RoomLack lack) {
    return lack == RoomLack::research || lack == RoomLack::both;
}

// Somebody who is in the hospital.
struct PatientInfo {
    int kind = 0;                          // its row in PatientRow
    int face = 0;                          // which of those that look like this it is
    int disease = 0;                       // and in DiseaseRow
    int mood = 0, warmth = 0, thirst = 0;  // 0 to 100
    int cured = 0, cure = 0;               // how far the cure is, and what it takes
    int cure_reduced = 0;                  // 1 or 2: an event has made it easier, by little or by more

    // What makes it harder to treat: the trait's id and its level. Some events don't sum them up.
    std::vector<std::pair<int, int>> traits;
    bool sums_traits = true;

    // Where it is on its way: 1 to 7 in the diagnosis, 8 in the treatment, 0 before the reception desk has
    // seen it. The types of the rooms that have treated it.
    int step = 0;
    std::vector<int> treated_in;
    // The types of the rooms on its way that are no help.
    std::map<int, RoomLack> lacking;

    bool queues = false;        // in a room's line
    bool transferable = false;  // to the union's members
    // To intensive care, which not every hospital has.
    bool may_go_to_icu = false, has_icu = false;
    bool in_room = false;
    bool rides = false;     // the balance car: nobody can be sent anywhere from there
    bool followed = false;  // by the camera
};

// The line before a room, from its head.
struct RoomLine {
    int room_type = 0;
    struct Waiting {
        std::string patient_id;
        int kind = 0, face = 0;
        bool emergency = false;
    };
    std::vector<Waiting> waiting;
};

// What the player can do with a patient. The windows ask again and again, so a patient or a line that has
// changed needs no message.
class PatientActions {
 public:
    virtual std::optional<PatientInfo> patient(const std::string& id) = 0;
    // Of the rooms that a disease needs, those that are no help, by their types.
    virtual std::map<int, RoomLack> lacking(int disease) = 0;
    // Where the patient waits; nothing once it has been called.
    virtual std::optional<RoomLine> lineOf(const std::string& patient_id) = 0;

    // Who can't go just now stays, and a toast says why.
    virtual void sendOut(const std::string& id) = 0;
    virtual void transfer(const std::string& id) = 0;
    virtual void sendToIcu(const std::string& id) = 0;
    virtual void follow(const std::string& id, bool follows) = 0;
    // Changes places with whoever stands there; 1 is the head of the line.
    virtual void resetPatientOrder(const std::string& id, int place) = 0;

 protected:
    ~PatientActions() = default;
};

// A patient on the way out, and why.
struct LeavingPatient {
    int kind = 0, face = 0, disease = 0;
    LeaveReason why = LeaveReason::none;  // none: it is cured
    int paid = 0;
    int seconds = 0;  // in the hospital
    // How far the cure was, and what it takes.
    int rate = 0, needed = 0;
    // The room that it waited for in vain.
    int room_type = 0;
    RoomLack lack = RoomLack::nothing;
};

// The cards about patients that are no windows: they have no number.
class PatientCards {
 public:
    // Who waits for a room, around this patient.
    virtual void showLine(const std::string& patient_id) = 0;

 protected:
    ~PatientCards() = default;
};

#pragma once

#include <any>
#include <optional>
#include <string>

#include "data/new_functions.h"
#include "net/client_events.h"

// The client events, one struct for each: ClientEvents::post posts them.

// A raise was granted.
struct SalaryRaised {
    std::string member_id;
    int salary = 0;
};

// How many phone events wait.
struct CallsWaiting {
    int count = 0;
};

// Opens or closes a window; dialog -1 is the one on show. What a window needs to know is a struct of its own,
// such as MessageBoxRequest. One that has time opens once the player has read everything else.
struct ShowWindow {
    int dialog = 0;
    bool open = false;
    std::any extra1;
    std::any extra2;
    bool has_time = false;
};

// Something in a member's pay or gear changed: the staff window draws it anew.
struct MemberChanged {
    std::string member_id;
};

// The recruit lists have a new countdown.
struct RecruitsChanged {};

// Somebody was hired: the recruit window refreshes its hints.
struct SomebodyHired {};

// The tutorial goes on at a step.
struct GuideGoesOn {
    int step = 0;
};

// The advisor has something to say.
struct AdvisorSpeaks {
    int type = 0;
};

// After the login: the first look at which buttons the player has.
struct ShowButtons {};

// Presents a button that has just become available, such as "QUEST".
struct PresentNewButton {
    std::string button;
};

// Two or more devices are broken, or no longer.
struct ShowRepairAll {
    bool visible = false;
};

// How many room types are unlocked and not built yet.
struct UnbuiltRoomTypes {
    int count = 0;
};

// Something may have become ready for research.
struct ResearchPossible {};

// The server told the time.
struct ServerTimeTold {};

// Closes the bubble that explains a buff.
struct HideBuffTips {};

// Whether a seasonal activity runs.
struct SeasonRuns {
    bool running = false;
};

// The buttons of the own hospital leave for a visit, and return.
struct ShowOwnButtons {
    bool visible = false;
};

// The numbers on the hospital panel while visiting; without them, the own ones.
struct ShowVisitedNumbers {
    struct Visited {
        int level = 0;
        int prestige = 0;
        int experience = 0;
        int likes = 0;
        std::optional<int> head = {};
    };
    std::optional<Visited> visited;
};

// Bag, staff or equipment changed: who could wear something better?
struct WearableGearChanged {};

// Whether a member could wear something better.
struct ShowGearMark {
    bool visible = false;
};

// The emergency car comes to the map.
struct ShowEmergencyCar {};

// The sales building on the map shows its icon, with true also a marker that points at it.
struct ShowSalesIcon {
    bool marked = false;
};

// Removes the marker with this key.
struct HideMarker {
    int key = 0;
};

// The countdown over the research building.
struct ShowResearchCountdown {
    bool visible = false;
};

// The lock that binds staff to their rooms was switched.
struct StaffTiesSwitched {
    bool locked = false;
};

// Opens the map of the challenge stages.
struct ShowStageMap {};

// Shows or hides the button with this id, or only its red dot.
struct ShowButton {
    bool visible = false;
    int button = 0;
    bool only_dot = false;
};

// A blocked room (kind 1) or a rescuer room (kind 2) is free again.
struct RoomFreeAgain {
    int kind = 0;
    std::string room_id;
};

// A new day of patients begins after one that was full: the first may come.
struct PatientsMayCome {};

// The level has brought a function: a bubble introduces it, in its turn.
struct FunctionUnlocked {
    NewFunction function = NewFunction::none;
};

// The player has found the way to a function: nobody has to point there any more.
struct FunctionFound {
    NewFunction function = NewFunction::none;
};

// The phone rings.
struct PhoneRings {};

// The button that opens the side menu.
struct ShowSideMenuButton {
    bool visible = false;
};

// Builds the side menu.
struct MakeSideMenu {};

// The side menu's button and the chat button.
struct ShowLeftButtons {
    bool visible = false;
};

// A member learned something.
struct SkillLearned {};

// Closes the window on this patient.
struct HidePatientWindow {
    std::string patient_id;
};

// Experience books were used.
struct ExperienceBooksUsed {
    std::string member_id;
    int star = 0;
    int experience = 0;
};

// A patient leaves the intensive care before the end.
struct IntensiveCareEnds {
    int slot = 0;
    std::string room_id;
    std::string patient_id;
};

// The red mark on the sales button.
struct ShowSalesMark {
    bool visible = false;
};

// Exclusive gear was activated or upgraded.
struct ExclusiveGearChanged {};

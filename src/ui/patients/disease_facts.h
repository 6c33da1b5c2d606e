#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/views/patient_views.h"
#include "data/leave_reason.h"
#include "engine/widgets/panel.h"

class Room;
struct DiseaseRow;

// What several windows tell of a patient and its disease.

// As it arrives, or as it leaves when it is cured.
// `face` tells patients of one kind apart.
std::string portraitOf(int patient_kind, bool cured = false, int face = 0);

// The rooms on the way to a cure: their places in the record of a patient, 8 for the treatment, and types.
struct CureStep {
    int place;
    int room_type;
};
std::vector<CureStep> stepsOf(const DiseaseRow& disease);

// What keeps a room from helping, and what the player can do about it.
std::string lackText(int room_type, RoomLack lack);
// What keeps this hospital from curing a disease, for whoever is about to take in patients; empty when
// nothing does.
std::string obstacleToCure(int disease);
// A room on the way, of whose kind some may be lacking: fills the layout's "sign" and "lacking". And its
// name, or what keeps it from helping.
void showRoom(engine::Node& step, int room_type, const std::map<int, RoomLack>& lacking);
std::string aboutRoom(int room_type, const std::map<int, RoomLack>& lacking);

// Of the rooms that treat it, the one with the lowest level: there an upgrade helps most. Null where none
// helps much.
const Room* roomToImprove(int disease);
// What would have helped a patient who has left; empty where nothing is known. Who had enough in a line
// needed this type of room, unless the hospital can't cure the disease at all.
std::string adviceText(LeaveReason why, int room_type, int disease);
// The type of the room that would have helped, or 0: one that is missing and can be had, or another one where
// the line was.
int roomToBuild(LeaveReason why, int room_type, int disease);
// Another room of the kind that the line was for would fit nowhere, or is too dear. Then faster staff help,
// where there are any; else it's for the others to make way. An upgrade saves a second or two: nobody waits
// less for that.
bool isLineForGood(LeaveReason why, int room_type);
bool canStaffBeFaster(int room_type);
// It has waited for a cure that the hospital can't give without more research.
bool wantsResearch(LeaveReason why, int disease);

// How far a cure is: fills the layout's "cure".
void showCure(engine::Panel& cure, int rate, int needed);

// What a trait of a patient does, at the patient's level of it.
std::string meaningOf(int trait, int level);

// What its patients may leave behind, and how often: fills the layout's "drop", "dropped", "thing" and
// "chance", or makes the card lower by that row.
void showDrop(engine::Panel& card, const DiseaseRow& disease);

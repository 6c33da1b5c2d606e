// Those who wait before a room.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Where the n-th of a line stands, counted from 1: in rows of four, from the door outwards.
Tile queuePlace(const Room& room, int number);

// Whether somebody who waits for the room stands before its door. Of the staff only the first do: the others
// walk about until their turn comes near.
bool standsInLine(const Room& room, const Person& person);
// So many of the staff wait there already that nobody else comes to the door.
bool hasEnoughAtDoor(const Room& room);

// Joins the end of a room's line, or its head.
void lineUp(Hospital& hospital, Person& person, Room& room, bool first = false);
// Leaves the line; the others close up.
void leaveLine(Hospital& hospital, Person& person, Room& room);

// Sends everybody who waits to their places.
void reOrderPatient(Hospital& hospital, Room& room);
void reOrderMember(Hospital& hospital, Room& room);
// The player moves a patient in the line: it changes places with the one at this place, counted from 1.
void resetPatientOrder(Hospital& hospital, Id patient, Id room, int place);

// Where less than half as many are before them, the last of the longest line for the same come over, one
// after the other.
void shareLines(Hospital& hospital);

// Those who wait for the room and those who are on their way to it.
int loadOf(const Hospital& hospital, const Room& room);
int getOnWayNum(const Hospital& hospital, Id room, bool patients);
// Somebody has just set out for the room that is its target.
void noteOnWay(const Hospital& hospital, const Person& person);

}  // namespace hospital

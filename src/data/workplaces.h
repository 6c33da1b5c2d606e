#pragma once

// Somebody of this profession (1 doctor, 2 nurse, 3 cleaner) works, rests or learns in such a room.
bool hasPlaceFor(int room_type, int profession);

// The type of room whose work is done there: a desk from the shop of an event is a desk like any other.
int servesAs(int room_type);

// Patients come to pay for what is done there. Elsewhere one rests, learns or is kept alive.
bool treatsPatients(int room_type);
// Another one may bring more cures: patients are treated there, or the staff rests for them.
bool makesCures(int room_type);

// What the first cure takes, in the order in which a patient comes through: each with somebody who works
// there.
inline constexpr int first_rooms[] = {99, 100, 200};

#pragma once

// Somebody of this profession (1 doctor, 2 nurse, 3 cleaner) works, rests or learns in such a room.
bool hasPlaceFor(int room_type, int profession);

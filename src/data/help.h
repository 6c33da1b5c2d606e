// The questions of the help screen.
#pragma once

#include "data/table.h"

// A question of the help screen. How high it stands follows from its texts in the language shown.
struct HelpRow : TableRow<HelpRow> {
    int id;
    int category;  // 1 hospital, 2 staff, 3 patients, 4 beginners, 5 account on iOS, 6 account elsewhere
    int question;
    int answer;
    static Table<HelpRow> table;
};

// What a hospital grows by: the research that opens diseases.
#pragma once

#include "data/table.h"

// A level of a treatment room's research. The id is 7000 + 100 x (room type - 200) + the level, so that the
// next level is the next id; a line ends where that has no row.
struct vexa_table_tech : TableRow<vexa_table_tech> {
    int id;
    int room_type;
    int level;
    int tech_name;
    int desc;
    std::string_view image;
    std::string_view progresspicture;
    int unlock_lv;  // the hospital level from which this level can be reached
    int unlock_desc;
    int upgrade_money;                  // what the way from here to the next level costs
    int upgrade_cd;                     // and how many seconds it takes
    std::vector<int> disease_all;       // what the rooms can treat by now
    std::array<int, 2> unlock_disease;  // what this level adds to it
    int cd_rate;                        // how much faster the rooms work, in hundredths of a percent
    int treat_rate;
    static Table<vexa_table_tech> table;
};

/*
 * Gives names to the numbers that a TalkEvent carries as its type.
 */
#pragma once

// What the advisor says: the rows of the table "talk".
namespace talk {
// Unscoped and based on int, so the names compare with a plain number without a cast. ReportMark
// needs them positive, as it uses negative numbers for reasons to leave.
enum : int {
    not_cured = 901,
    research_done = 904,
    room_opened = 905,
    green = 906,
    cured = 907,
    cold = 908,
    died = 909,
    dirty = 911,
    bare = 912,
    unhappy_staff = 914,
    tired_staff = 915,
    cure_rate = 919,
    no_toilet = 925,
    thirsty = 934,
    long_line = 935,
    lost_patience = 936,
    no_room = 940,
    no_research = 941,
    no_lounge = 942,
    no_cleaner = 943,
    no_doctor = 944,
    no_nurse = 945,
    stored_room = 946,
    quiet = 947,
    plants_are_dry = 948,
    closed = 950,
    better_room = 951,
    worth_saving = 952,
    goal_pays_more = 953,
    tomorrow = 954,
    paid_off = 955,
};
}  // namespace talk

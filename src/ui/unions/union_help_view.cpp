/*
 * Gives the help window its six pages about the race, in the order of the list, each with two text
 * numbers and a picture.
 */
#include "ui/unions/union_help_view.h"

#include "ui/help/help_pages.h"

void UnionHelpView::show(engine::Panel& window) {
    showHelpPages(window, {{609372, 609403, "task/task_building.png"},
                           {609398, 609404, "task/tournament_help_02.png"},
                           {609399, 609405, "task/tournament_help_03.png"},
                           {609400, 609406, "task/tournament_help_04.png"},
                           {609401, 609407, "task/tournament_help_05.png"},
                           {609402, 609408, "task/tournament_help_06.png"}});
}

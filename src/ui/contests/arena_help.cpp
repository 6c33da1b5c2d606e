/*
 * Hands the tournament's six help pages, each with two text numbers and a picture, to
 * showHelpPages in the order they are listed here.
 */
#include "ui/contests/arena_help.h"

#include "ui/help/help_pages.h"

void TournamentHelpView::show(engine::Panel& window) {
    showHelpPages(window, {{630100, 630088, "jjc/jjc_help_01.png"},
                           {630101, 630089, "jjc/jjc_help_02.png"},
                           {630102, 630090, "jjc/jjc_help_03.png"},
                           {630103, 630706, "jjc/jjc_help_04.png"},
                           {630104, 630091, "jjc/jjc_help_05.png"},
                           {630011, 630092, "jjc/jjc_help_06.png"}});
}

#pragma once

#include "data/next_cure.h"

// What the player must get back before anybody can be cured again. Before the first cure, and in somebody
// else's hospital, nothing counts as given up; nor on the way home or in the layout editor, where not
// everything is at its place; nor while there are no coins that could be kept for it.
NextCure givenUp();

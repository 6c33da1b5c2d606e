#pragma once

// Tells the server what the hospital counts for in the ranking. False for one that is too small for it.
bool reportForRanking();

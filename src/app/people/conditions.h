#pragma once

namespace hospital {
struct Hospital;
}

// Hands the hospital what it must know of everything around it. Features add their own lines: OnShow::asks.
void takeConditions(hospital::Hospital& hospital);

#pragma once

namespace hospital {
struct Hospital;
}

// Hands the hospital what it must know of everything around it: each feature that changes how people live in
// it has a line here.
void takeConditions(hospital::Hospital& hospital);

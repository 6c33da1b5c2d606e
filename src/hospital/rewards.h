// What a cure leaves behind: things, thanks, and sometimes teeth marks.
#pragma once

#include "hospital/outcome.h"

namespace hospital {

void reward(Hospital& hospital, const Work& work);

}  // namespace hospital

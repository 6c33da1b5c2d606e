#pragma once

#include "hospital/hospital.h"

// What happens to people shows on the map around them: doors open, machines run, and a room that everybody
// had to leave is empty.
void echoOnMap(const hospital::Happening& happening);

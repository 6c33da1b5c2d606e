#pragma once

#include "hospital/hospital.h"

// Tells the server what it must know of the hospital: who was treated, who left, where the staff is. It works
// out what that is worth by itself.
void reportToServer(const std::vector<hospital::Happening>& happenings);

// What people do with themselves while all they can do is wait.
#pragma once

#include "app/people/poses.h"

// Somebody who looks that way. Two whose `number` differs by one, as in a line, never do the same unless one
// of them has less patience left.
Pose passingTime(const hospital::Hospital& hospital, const hospital::Person& person, hospital::Facing facing,
                 int number);

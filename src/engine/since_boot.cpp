/*
 * Joins the seconds and nanoseconds of Linux's boot-time clock into one double.
 */
#include "engine/since_boot.h"

#include <time.h>

namespace engine {

double secondsSinceBoot() {
    timespec time{};
    ::clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace engine

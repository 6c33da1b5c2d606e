#pragma once

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <functional>

// How often a test kills; KILLS=1000 ./test -R Killed looks longer.
inline int kills() {
    const char* const wanted = std::getenv("KILLS");
    return wanted ? std::atoi(wanted) : 10;
}

// Does the work in a process of its own, and ends that in the middle of it, each time at another moment. The
// work reports each number that it believes to be safe, the first one when it begins; the last one comes
// back.
inline int killedDuring(const std::function<void(const std::function<void(int)>& report)>& work, int time) {
    int ends[2];
    if (::pipe(ends) != 0) return -1;
    const pid_t process = ::fork();
    if (process == 0) {
        work([&](int safe) {
            if (::write(ends[1], &safe, sizeof safe) != sizeof safe) ::_exit(1);
        });
        ::_exit(0);
    }
    ::close(ends[1]);
    int safe = -1;
    if (::read(ends[0], &safe, sizeof safe) == sizeof safe) ::usleep(time * 27'091 % 200'000);
    ::kill(process, SIGKILL);
    ::waitpid(process, nullptr, 0);
    while (::read(ends[0], &safe, sizeof safe) == sizeof safe) {
    }
    ::close(ends[0]);
    return safe;
}

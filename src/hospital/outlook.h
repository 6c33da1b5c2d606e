#pragma once

#include <map>
#include <vector>

#include "hospital/hospital.h"

namespace hospital {

// A copy of the hospital that lives on in advance.
struct Preview {
    explicit Preview(const Hospital& present);
    // One step more, and what happened in it.
    std::vector<Happening> step();

    Hospital hospital;
};

// How an hour would go if patients came at another pace, and nobody interfered: a copy of the hospital lives
// it in advance.
class Outlook {
 public:
    // Sends somebody beside the ordinary patients, every so many steps.
    struct Beside {
        Step pause;
        bool (*send)(Hospital&);
    };
    // The pace is that of Conditions::flow.
    Outlook(const Hospital& present, double pace, Beside beside = {});

    // Lives on by so many steps. Nothing is known before it is over.
    void live(Step steps);
    bool isOver() const;
    int curedAnHour() const;
    // In percent of those who went home.
    int cureRate() const;
    // Before which kind of room most patients stand in line, and how many on average.
    struct Line {
        int room_type = 0, patients = 0;
    };
    Line longestLine() const;

 private:
    Preview preview_;
    Beside beside_;
    Step counts_from_, ends_;
    int cured_ = 0, gone_ = 0;
    std::map<int, int> waited_;  // seconds, by the type of room
};

}  // namespace hospital

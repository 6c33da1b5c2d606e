#pragma once

#include <map>
#include <vector>

#include "hospital/hospital.h"

namespace hospital {

// A copy of the hospital that lives on in advance, while somebody wakes patients, puts out fires
// and calls whom an emergency has brought.
struct Preview {
    explicit Preview(const Hospital& present);
    // One step more, and what happened in it.
    std::vector<Happening> step();

    Hospital hospital;
};

// How an hour would go if patients came at another pace: a copy of the hospital lives it in advance.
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
    double curedAnHour() const { return inAnHour(cured_); }
    // The experience from their cures.
    double learnedAnHour() const { return inAnHour(learned_); }
    double coinsAnHour() const { return inAnHour(coins_); }
    double deathsAnHour() const { return inAnHour(dead_); }
    // Before which kind of room most patients stand in line, and how many on average.
    struct Line {
        int room_type = 0, patients = 0;
    };
    Line longestLine() const;

 private:
    static double inAnHour(double counted_in_all);
    void count(const Happening& one);
    double learnedFrom(int disease) const;

    Preview preview_;
    Beside beside_;
    Step counts_from_, ends_;
    double coins_ = 0, learned_ = 0;
    int dead_ = 0, cured_ = 0;
    struct Worked {
        Step at;
        int star;
    };
    std::map<Id, Worked> worked_;  // the last one in each room
    std::map<int, int> waited_;    // seconds, by the type of room
};

}  // namespace hospital

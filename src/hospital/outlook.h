#pragma once

#include <map>
#include <vector>

#include "hospital/hospital.h"

namespace hospital {

// A copy of the hospital that lives on in advance, while somebody wakes patients, puts out fires
// and calls whom an emergency has brought; or nobody does.
struct Preview {
    explicit Preview(const Hospital& present, bool is_helped = true);
    // One step more, and what happened in it.
    std::vector<Happening> step();

    Hospital hospital;
    bool is_helped;
};

// What an hour brings.
struct Hour {
    double cured = 0, deaths = 0, coins = 0;
    double uncured = 0;              // whoever left without a cure, and the dead
    double learned = 0;              // the experience from all cures
    std::map<int, double> diseases;  // of those who are cured
    std::map<int, double> lines;     // how many wait on average, by the type of the room

    Hour& operator+=(const Hour& other);
    Hour& operator*=(double factor);
    struct Line {
        int room_type = 0;
        double patients = 0;
    };
    Line longestLine() const;
    // That somebody spends in lines, on average.
    double minutesInLine() const;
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
    Outlook(const Hospital& present, double pace, Beside beside = {}, bool is_helped = true);

    // Lives on by so many steps. Nothing is known before it is over.
    void live(Step steps);
    bool isOver() const;
    Hour hour() const;

 private:
    void count(const Happening& one);
    double learnedFrom(int disease) const;

    Preview preview_;
    Beside beside_;
    Step counts_from_, ends_;
    Hour so_far_;  // the lines once a second
    struct Worked {
        Step at;
        int star;
    };
    std::map<Id, Worked> worked_;  // the last one in each room
};

}  // namespace hospital

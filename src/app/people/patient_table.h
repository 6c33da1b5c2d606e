#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/local_database.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/hospital.h"

// What outlives a visit and a reload of the patients of the own hospital: one line for each, in memory. The
// running hospital never reads it. Those of a contest also outlive the game, however it ends: the contest
// goes on with them.
class PatientTable {
 public:
    PatientTable();
    ~PatientTable();

    // Writes or rewrites somebody's line.
    void keep(const hospital::Hospital& hospital, hospital::Id patient, const std::string& id,
              const std::string& room);
    void forget(const std::string& id);
    // Everybody, or only this player's.
    void forgetAll();

    // Brings them all back into the hospital; tells under which id each one is known, and in which room it
    // was.
    using Restored =
        std::function<void(hospital::Id patient, const std::string& id, const std::string& room)>;
    void restore(hospital::Hospital& hospital, const Restored& restored);

 private:
    std::vector<Value> rows(bool (*is_meant)(PatientEvent)) const;
    void keepOnDevice() const;

    LocalDatabase& database_;
    engine::Registration saving_, leaving_;
};

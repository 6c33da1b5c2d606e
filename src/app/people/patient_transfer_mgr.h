#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// Patients who go from one member of a union to another. The player offers one of the own; once the server
// has taken the offer, the patient leaves, and whoever accepts it gets a new one like it.
class PatientTransferMgr : public SessionModule<PatientTransferMgr> {
 public:
    // Asks how many the player has handed over already.
    void begin();

    void transfer(const std::string& patient_id);
    // The server hasn't said yet whether the patient goes: until then nobody may cure it.
    bool isOffering() const;
    // `affixes` as the offer holds them. `face` is the one that it shows.
    void acceptTransfer(int model, const std::string& offer, const std::string& affixes, int face = 0);

 private:
    void onTransferPatientInfo(const Value& answer);
    void offered(const Value& answer);
    void accepted(const Value& answer);
    void bringBack(const Value& guests);
    void catchUp();
    void letGo(const std::string& patient_id);
    void letIn(int model, const std::string& affixes, std::optional<int> face);
    void beginMoves();
    void move();

    int sent_ = 0;  // today
    std::int64_t sent_ever_ = 0, taken_ever_ = 0;
    bool is_known_ = false;
    // What the last connection left open is still to be settled.
    bool is_behind_ = false;
    // Whom the server knows to be here.
    Value here_;
    std::vector<engine::Registration> listening_;
    engine::Registration moving_;
};

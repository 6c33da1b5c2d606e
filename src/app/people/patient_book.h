#pragma once

#include "app/views/patient_views.h"
#include "engine/registration.h"
#include "hospital/slots.h"

class LiveHospital;

// What the windows about patients are told, and what they may do.
class PatientBook final : public PatientActions {
 public:
    explicit PatientBook(LiveHospital& people);

    // Somebody on the way out, for the card that tells how it went.
    LeavingPatient leaving(hospital::Id patient) const;

    std::optional<PatientInfo> patient(const std::string& id) override;
    std::map<int, RoomLack> lacking(int disease) override;
    std::optional<RoomLine> lineOf(const std::string& patient_id) override;
    void sendOut(const std::string& id) override;
    void transfer(const std::string& id) override;
    void sendToIcu(const std::string& id) override;
    void follow(const std::string& id, bool follows) override;
    void resetPatientOrder(const std::string& id, int place) override;

 private:
    LiveHospital& people_;
    engine::Registration registered_;
};

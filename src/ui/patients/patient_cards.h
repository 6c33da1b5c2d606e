#pragma once

#include <string>
#include <vector>

#include "app/views/patient_views.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

struct ResearchRow;
namespace engine {
class Panel;
}

// The cards that lie over the hospital without being windows: a disease that is new here or can be cured from
// now on, and the line before a room.
class PatientPopups final : public SessionModule<PatientPopups>, public PatientCards {
 public:
    PatientPopups();

    void showLine(const std::string& patient_id) override;

 private:
    engine::Node* tellOfDisease(int disease);
    void tellOfResearch(const ResearchRow& level);
    void drawLine();
    void choose(int place);
    // From where it is now.
    void move(int (*to)(int place));

    engine::Handle<engine::Panel> line_;
    // Whom the player moves, and who stands in which place on the card.
    std::string chosen_;
    int first_place_ = 1, waiting_ = 0;
    std::vector<std::string> heads_;
    double new_disease_at_ = -1000;
    std::vector<engine::Registration> listening_;
};

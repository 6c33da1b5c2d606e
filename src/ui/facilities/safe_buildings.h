// The donation box and the experience cabinet on the map: one sees how full they are, and a tap offers what
// can be done with them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/facilities/safes.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"
#include "ui/facilities/safe_panel.h"

// How the box looks with so much in it: "model" on the map, "large" in its window.
std::string boxPicture(const Safes& safes, const char* size = "model");

class DonatedCase : public SessionModule<DonatedCase> {
 public:
    // When the grounds are there.
    void begin();

 private:
    void updateInfo();

    engine::Handle<EntryBuilding> building_;
    // Asks to be tapped once there is enough in the box.
    engine::Handle<engine::Sprite> money_;
    std::optional<SafePanel> panel_;
    std::vector<engine::Registration> listening_;
};

class ExpCabinet : public SessionModule<ExpCabinet> {
 public:
    void begin();

 private:
    void updateInfo();

    engine::Handle<EntryBuilding> building_;
    engine::Handle<engine::Meter> progress_;
    engine::Handle<engine::Sprite> lesson_, column_;
    std::optional<SafePanel> panel_;
    std::vector<engine::Registration> listening_;
};

#pragma once

#include "app/map/entry_building.h"
#include "data/films.h"
#include "engine/registration.h"
#include "framework/session.h"

// The two cars in front of the hospital. One shows films for gems, the other has the ticket shop; what floats
// over them says that there is a film, or that its reward waits.
class FilmCars : public SessionModule<FilmCars> {
 public:
    void begin();

 private:
    struct Car {
        engine::Handle<EntryBuilding> car;
        engine::Handle<engine::Sprite> film, reward;
    };
    static Car park(const EntryType& type, engine::Point place, int z, const char* film, const char* reward);
    void comeOnceOpen();
    void show();
    static void show(Film film, const Car& car);

    Car gems_, tickets_;
    engine::Registration films_, travels_, coming_;
};

#pragma once

#include <vector>

#include "app/vehicles/street.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// Who drives by before the hospital now and then: cars, a bus, somebody on a bicycle. It is only to look at:
// it means nothing, and there is nobody while nobody looks.
class Traffic : public SessionModule<Traffic> {
 public:
    void begin();

 private:
    struct Kind;
    struct Car : Driver {
        const Kind* kind = nullptr;
        engine::Handle<engine::Sprite> picture;
        int frame = 0;
    };

    void look();
    void findAmbulance(const engine::Node& map);
    void setOff(double low, double high);
    static void addLights(engine::Node& picture, const Car& car);
    void drive(double seconds);
    void lookAround();
    void show(Car& car) const;

    Street street_;
    std::vector<Car> cars_;
    // Everybody makes way for it.
    engine::Handle<> ambulance_;
    engine::Point ambulance_was_;
    // Of its own: who drives by changes nobody's luck.
    engine::Random chance_{1};
    double next_in_ = 0, looks_in_ = 0;
    engine::Registration looking_, driving_;
};

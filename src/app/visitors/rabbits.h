#pragma once

#include <map>
#include <memory>
#include <string>

#include "app/visitors/visitor.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Rabbits hop through hospitals while their event lasts. The server knows where, and who was quickest to
// catch one: here, or in a hospital that is visited.
class RabbitVisits : public SessionModule<RabbitVisits> {
 public:
    RabbitVisits();

    // The player has one: with a red, green, blue or yellow egg, from 1.
    engine::Signal<int> caught;

 private:
    struct Rabbit {
        std::unique_ptr<Visitor> body;
        // The player has tapped it, and the server hasn't said yet whose it is.
        bool awaited = false;
    };

    void live(hospital::Hospital& hospital);
    void getRabbit();
    void addRole(const std::string& id);

    void onRabbit(const Value& answer);
    void onUpdateRabbit(const Value& message);
    void onRemoveRabbit(const Value& message);
    void onCaughtRabbit(const Value& answer);

    std::map<std::string, Rabbit> rabbits_;
    engine::Registration living_, listening_, seasons_;
};

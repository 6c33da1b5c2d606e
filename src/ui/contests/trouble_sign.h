#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/hospital.h"

namespace engine {
class Panel;
}

// How many fires burn; in a challenge, an emergency and the tournament also how many patients sleep, and what
// smells. A tap leads to what is most urgent, somewhere on six lands, and ends it.
// Who has never woken anybody is led to the first sleeper.
class TroubleSign : public SessionModule<TroubleSign> {
 public:
    TroubleSign();

 private:
    void look();
    void show(int number);
    void leave() const;
    void lead() const;
    void teach(const hospital::Hospital& hospital);

    engine::Handle<engine::Panel> sign_;
    hospital::Id shown_to_newcomer_;
    engine::Registration looking_;
};

#pragma once

#include "engine/registration.h"

// How a module calls another one that it doesn't know. What can be called stands in a small abstract class
// for each object, in a header of its own under interfaces/; the module behind it derives from that class and
// registers:
//
//     if (auto* menu = Services::get<interfaces::MenuManager>()) menu->visibleAll(true);
//     registration_ = Services::registerInterface<interfaces::MenuManager>(*this);
//
// Of a feature that the game lacks nobody registers, and its callers do without.
class Services {
 public:
    // The object behind an interface; null while nobody has registered.
    template <class Interface>
    static Interface* get() {
        return registered<Interface>;
    }

    // The last one to register wins. Keep what you get back as a member: the interface ends with it.
    template <class Interface>
    static engine::Registration registerInterface(Interface& object) {
        registered<Interface> = &object;
        return engine::Registration([&object] {
            if (registered<Interface> == &object) registered<Interface> = nullptr;
        });
    }

 private:
    template <class Interface>
    static inline Interface* registered = nullptr;
};

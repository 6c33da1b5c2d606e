#pragma once

#include <cstddef>
#include <memory>
#include <typeinfo>
#include <vector>

// One game session: from the start, or a full reload, to the next one. It owns its modules (the connection,
// the managers, the screens' data) and makes each on first use; the last one made is the first to go. One
// session runs at a time; a test makes its own and drops it.
//
//     class TileMgr : public SessionModule<TileMgr> { ... };
//     TileMgr::getInstance().plotLocks();
class GameSession {
 public:
    GameSession();
    ~GameSession();
    GameSession(const GameSession&) = delete;
    GameSession& operator=(const GameSession&) = delete;

    static GameSession& running();

    template <class Module>
    Module& module() {
        static const std::size_t place = newPlace();
        if (place >= modules_.size()) modules_.resize(place + 1);
        if (!modules_[place]) {
            noteIfEnding(typeid(Module));
            auto made = std::make_shared<Module>();
            modules_[place] = made.get();
            owned_.push_back({place, std::move(made)});
        }
        return *static_cast<Module*>(modules_[place]);
    }

 private:
    struct Owned {
        std::size_t place;
        std::shared_ptr<void> module;
    };
    static std::size_t newPlace();
    // A module that is asked for while the session ends has gone already, or was never needed: a fault worth
    // a line.
    void noteIfEnding(const std::type_info& module) const;

    std::vector<void*> modules_;  // by place: every module type has one for the whole program
    std::vector<Owned> owned_;    // in the order of making
    bool ending_ = false;
};

template <class Module>
struct SessionModule {
    static Module& getInstance() { return GameSession::running().module<Module>(); }
};

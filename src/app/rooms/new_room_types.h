#pragma once

#include <set>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// The tabs of the build menu, by the numbers under which others open them.
enum class BuildTab { diagnosis = 1, treatment, special, devices, runes };

// The room types that the hospital's level has just opened, until they are built. The build button and the
// tabs of the build menu count them.
class NewRoomTypes : public SessionModule<NewRoomTypes> {
 public:
    NewRoomTypes();

    int count() const { return static_cast<int>(types_.size()); }
    int count(BuildTab tab) const;
    bool isNew(int type) const { return types_.contains(type); }
    engine::Signal<> changed;

 private:
    void levelupNoticedByHospital(int level);
    void forgetBuilt();

    std::set<int> types_;
    int level_ = 0;
    std::vector<engine::Registration> listening_;
};

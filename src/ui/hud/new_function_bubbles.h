#pragma once

#include <vector>

#include "data/new_functions.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

namespace engine {
class Panel;
}

// At which level the game speaks of it.
int toldAt(NewFunction function);

// Introduces new functions: a bubble with one sentence beside the building or the button that leads there,
// when the function can be used. A tap opens it; whoever has found it alone hears no more of it. A row in
// the .cpp is all that another one takes.
class NewFunctionBubbles : public SessionModule<NewFunctionBubbles> {
 public:
    // A new level brings them (LevelUps); FunctionFound takes them away, and so does their window.
    NewFunctionBubbles();
    void tell(NewFunction function);

 private:
    void tellOfUpdate();
    void find(NewFunction function);
    bool mayCome(NewFunction function) const;
    engine::Node* present(NewFunction function);
    engine::Panel* showBubble(NewFunction function);
    void open(NewFunction function);

    NewFunction on_show_ = NewFunction::none;
    engine::Handle<engine::Panel> bubble_;
    // When the last one came.
    double came_at_ = -1000;
    // It hasn't brought anything yet.
    bool has_new_level_ = false;
    std::vector<engine::Registration> listening_;
};

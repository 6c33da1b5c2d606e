#pragma once

#include <memory>
#include <string>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_info.h"

// Any union in a box over a window that names several: the race, or a ranking. The box goes with the page
// that owns this.
class UnionDetails {
 public:
    explicit UnionDetails(engine::Panel& window) : window_(window) {}
    ~UnionDetails() { clean(); }

    // It opens once the server has told who belongs to it.
    void show(const std::string& union_id);
    bool getIsShow() const { return !page_.expired(); }
    void clean();

 private:
    void open();

    engine::Panel& window_;
    std::string asked_;
    engine::Handle<> box_;
    // Goes with its box.
    std::weak_ptr<OtherUnionPage> page_;
    engine::Registration looked_;
};

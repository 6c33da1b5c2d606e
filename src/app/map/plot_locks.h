#pragma once

#include "engine/node.h"

// The locks that stand on the locked lands of the hospital on show. A tap on one leads to the window that
// opens the land, or says what is still missing.
class PlotLocks final : public engine::Node {
 public:
    PlotLocks();

 protected:
    void entered() override;

 private:
    void show();
};

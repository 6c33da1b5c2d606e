#pragma once

#include "engine/widgets/panel.h"
#include "framework/session.h"

// The way of the challenges, over the whole screen: a place for each stage, with the stars that it has
// brought.
class StageMap : public SessionModule<StageMap> {
 public:
    void open();
    void close();

 private:
    void showPlaces(engine::Panel& map);
    void tap(int step);

    engine::Handle<engine::Panel> map_;
};

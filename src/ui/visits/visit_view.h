#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// What a visit adds to the screen: the way there behind clouds, then whose hospital it is, and the way home.
class VisitView : public SessionModule<VisitView> {
 public:
    void begin();

 private:
    void moved();
    void travel();
    void arrive();
    void showBanner();
    void showUnion();

    engine::Handle<engine::Panel> clouds_, bar_;
    engine::Registration moved_;
};

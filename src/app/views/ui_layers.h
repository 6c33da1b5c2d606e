#pragma once

#include <map>

#include "engine/node.h"
#include "framework/session.h"

// The layers of the game's scene. The number is also the drawing order: what stands on a higher layer is
// drawn above, and touched before, all that stands on a lower one.
enum class UILayer {
    // The hospital map itself: what is added here scrolls and zooms with it.
    mainui_layer = 0,
    mainui_effect_layer = 10,
    // Windows and the HUD.
    window_layer = 20,
    window_effect_layer = 30,
    msgbox_layer = 60,
    msgbox_effect_layer = 70,
    // The animation of a new hospital level.
    touch_layer = 80,
    // The tutorial.
    guide_layer = 90,
    loading_layer = 100,
    loading_effect_layer = 110,
    // Toasts, rewards and the wait for the server.
    tips_layer = 120,
    tips_effect_layer = 130,
};

// Owns the order in which a game session is drawn, and hands out its layers.
class UILayerInit : public SessionModule<UILayerInit> {
 public:
    // Puts the hospital map below everything else.
    void InitMapLayer(engine::Node& scene, engine::NodePtr map);
    // Makes all other layers. They are as large as the screen and take no touches themselves.
    void InitLayer(engine::Node& scene);
    // Null before the scene is built, and after it has gone.
    engine::Node* GetUILayer(UILayer layer) const;

 private:
    std::map<UILayer, engine::Handle<>> layers_;
};

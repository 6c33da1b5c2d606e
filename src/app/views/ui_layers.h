#pragma once

#include <map>

#include "app/config/layers.h"
#include "engine/node.h"
#include "framework/session.h"

// Owns the order in which a game session is drawn, and hands out its layers: what stands on a higher one is
// drawn above, and touched before, all that stands on a lower one.
class UILayers : public SessionModule<UILayers> {
 public:
    // Puts the hospital map below everything else: what is added to its layer scrolls and zooms with it.
    void initMapLayer(engine::Node& scene, engine::NodePtr map);
    // Makes all other layers. They are as large as the screen and take no touches themselves.
    void initLayer(engine::Node& scene);
    // Null before the scene is built, and after it has gone.
    engine::Node* getLayer(LayerType layer) const;

 private:
    std::map<LayerType, engine::Handle<>> layers_;
};

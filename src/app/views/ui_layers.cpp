/*
 * Builds the stack of nodes in which a session is drawn. The scene owns them, and layers_ holds
 * only handles, through which getLayer() finds them by type.
 */
#include "app/views/ui_layers.h"

#include "engine/engine.h"
#include "engine/stage.h"

void UILayers::initMapLayer(engine::Node& scene, engine::NodePtr map) {
    // The handle must be taken before the map is moved into the scene, which leaves the pointer
    // empty.
    layers_[mainui_layer] = *map;
    scene.adopt(std::move(map), mainui_layer);
}

void UILayers::initLayer(engine::Node& scene) {
    for (const LayerType type :
         {mainui_effect_layer, window_layer, window_effect_layer, msgbox_layer, msgbox_effect_layer,
          touch_layer, guide_layer, loading_layer, loading_effect_layer, tips_layer, tips_effect_layer}) {
        auto layer = engine::make<engine::Node>();
        engine::Node& made = *layer;
        made.setAnchor({0, 0});
        made.setSize(engine::stage().size());
        // The layer owns its listener, so no resize reaches it after its end.
        made.own(engine::engine().resized.listen([&made] { made.setSize(engine::stage().size()); }));
        layers_[type] = made;
        scene.adopt(std::move(layer), type);
    }
}

engine::Node* UILayers::getLayer(LayerType layer) const {
    const auto found = layers_.find(layer);
    return found == layers_.end() ? nullptr : found->second.get();
}

#pragma once

// What lies over what on the screen; a layer's number is its drawing order.
enum LayerType : int {
    mainui_layer = 0,
    mainui_effect_layer = 10,
    window_layer = 20,
    window_effect_layer = 30,
    msgbox_layer = 60,
    msgbox_effect_layer = 70,
    touch_layer = 80,
    guide_layer = 90,
    loading_layer = 100,
    loading_effect_layer = 110,
    tips_layer = 120,
    tips_effect_layer = 130,
};

// What lies on window_layer without being a window, whichever of them comes first.
namespace below_windows {
inline constexpr int buttons = -4, signs = -3, menu = -2, news = -1;
}

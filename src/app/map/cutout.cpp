#include "app/map/cutout.h"

bool isDrawnAt(const engine::Sprite& picture, engine::Point local) {
    const engine::Image& image = *picture.image();
    image.bring();
    const float scale = image.scale();
    const int row = static_cast<int>((picture.size().height - local.y) * scale - image.corner().y);
    if (row < 0 || row >= image.height()) return false;
    const float column = local.x * scale - image.corner().x;
    return column >= static_cast<float>(image.row(row).begin) &&
           column < static_cast<float>(image.row(row).end);
}

float heightOf(const engine::Image& picture) {
    picture.bring();
    int row = 0;
    while (row < picture.height() && picture.runs(row).empty()) ++row;
    return picture.size().height - (picture.corner().y + static_cast<float>(row)) / picture.scale();
}

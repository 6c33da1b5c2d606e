#include "app/display.h"

#include "data/faces.h"
#include "framework/text.h"

std::string getShortName(std::string_view name, int maxWidth, std::optional<int> cutWidth) {
    if (utf8width(name) <= maxWidth) return std::string(name);
    return subUtf8(name, cutWidth.value_or(maxWidth - 3)) + "...";
}

std::string headPicture(int head) {
    return "achievement/achieve_avatar/" + fileOfHead(head);
}

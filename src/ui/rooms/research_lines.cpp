/*
 * Gives a line of research its pictures, its progress and the cards of its diseases. Sign and
 * plate both come from one table through lookOf(), which takes the distance of the room type from
 * ResearchRow::first_room as the index.
 */
#include "ui/rooms/research_lines.h"

#include <algorithm>
#include <array>

#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "engine/layout.h"
#include "engine/sprite.h"

namespace {

struct Look {
    const char *sign, *pale_sign, *plate;
};
// The order counts: the row at index n belongs to room type first_room + n. A row put in between
// would shift the looks of all that follow.
constexpr std::array<Look, 11> looks = {{{"medicine", "zhiyao_n", "green"},
                                         {"zhushe", "zhushe_n", "pink"},
                                         {"zhengrong", "zhengrong_n", "violet"},
                                         {"dianji", "dianji_n", "amber"},
                                         {"shoushu", "shoushu_n", "blue"},
                                         {"witchcraft", "wushu_n", "amber"},
                                         {"acupuncture", "acupuncture_n", "blue"},
                                         {"shenghua", "shenghua_n", "green"},
                                         {"chuansong", "chuansong_n", "violet"},
                                         {"wishing", "wishing_n", "pink"},
                                         {"clone", "clone_n", "blue"}}};

const Look& lookOf(int room_type) {
    const int last = static_cast<int>(looks.size()) - 1;
    // Types outside the table get the nearest end: one below first_room the first row, one above
    // first_room + 10 the last.
    return looks[static_cast<std::size_t>(std::clamp(room_type - ResearchRow::first_room, 0, last))];
}

}  // namespace

std::string signOfLine(int room_type, bool pale) {
    const Look& look = lookOf(room_type);
    return "img/tech_" + std::string(pale ? look.pale_sign : look.sign) + ".png";
}

std::string plateOfLine(int room_type) {
    return lookOf(room_type).plate;
}

float shareDone(const ResearchRow& from, int seconds_left) {
    // A research that takes no time counts as done, which also keeps the division below from a
    // zero.
    if (from.upgrade_cd <= 0) return 100;
    const float share = 1 - static_cast<float>(seconds_left) / static_cast<float>(from.upgrade_cd);
    // Of 600 seconds with 150 left, 75 percent are done. With 700 left the share would be below
    // zero, and is held at 0.
    return 100 * std::clamp(share, 0.f, 1.f);
}

// Cards are added to what the place already holds, so a caller that fills it again has to empty it
// first.
void showDiseases(engine::Panel& place, const std::vector<int>& diseases, const char* pattern) {
    for (const int id : diseases) {
        const auto* const disease = DiseaseRow::get(id);
        // An id without a row gets no card, and the others still follow.
        if (!disease) continue;
        auto card = engine::makeFromLayout("ui/ui/research_ui_item.layout", pattern);
        engine::widget<engine::Sprite>(*card, "portrait").setImage(std::string(disease->patient_img));
        // A small one is a face alone.
        if (auto* const name = dynamic_cast<engine::Label*>(card->find("name")))
            name->setText(getlang(disease->name));
        place.adopt(std::move(card));
    }
}

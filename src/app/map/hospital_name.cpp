/*
 * Fills the sign with a hedge that suits the scene, a light and the hospital's name. Once the map
 * has handed over the sign, listeners change the hedge with the scene, and write the name again
 * when it, the language or the hospital on show changes. The nodes belong to the sign; only
 * handles to them are kept here.
 */
#include "app/map/hospital_name.h"

#include <string>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/map/daylight.h"
#include "app/map/objects_loader.h"
#include "app/records/visited_player.h"
#include "data/hospital_name.h"

namespace {

// The sign runs down to the right; the cross on it leaves this much room.
constexpr float slope = 26.5f, widest = 190;
constexpr engine::Point from_middle{4, 15};

std::string shownName() {
    return nameOfHospital(app().isMyCity ? HospitalInfo::getInstance().getName()
                                         : app().record<VisitedPlayer>().player_name);
}

}  // namespace

engine::Label& addSignWords(engine::Node& sign) {
    auto& words = sign.add<engine::Label>("", engine::TextStyle{.size = 22, .color = {67, 64, 94, 255}});
    words.setWidestLine(widest);
    words.setRotation(slope);
    // On a sign of 200 by 100 the words stand at (104, 65).
    words.setPosition(engine::Point{sign.size().width / 2, sign.size().height / 2} + from_middle);
    return words;
}

void HospitalNameSign::gainObject(engine::Node& sign) {
    const engine::Point middle{sign.size().width / 2, sign.size().height / 2};
    auto& hedge = sign.add<engine::Sprite>();
    hedge.setPosition(middle);
    hedge_ = hedge;
    showHedge();
    scenes_ = ObjectsLoader::getInstance().scene_changed.listen([this] { showHedge(); });
    Daylight::getInstance().fallsOn(hedge);
    Daylight::getInstance().shines(sign, "lit/around_the_name.png", middle);
    name_ = addSignWords(sign);
    renamed_ =
        HospitalInfo::getInstance().getUpdateHospitalNameFunc([this](HospitalKey) { refreshHospitalName(); });
    // A hospital without a name has a word for it.
    language_ = app().language_changed.listen([this] { refreshHospitalName(); });
    changed_ = app().hospital_changed.listen([this] { refreshHospitalName(); });
    // The listeners tell only of later changes and the label starts empty, so the first name is
    // written here.
    refreshHospitalName();
}

void HospitalNameSign::showHedge() {
    if (hedge_) hedge_->setImage(ObjectsLoader::getInstance().inScene("img/hospital_card_hedge.png"));
}

// Without a label yet, nothing happens: gainObject writes the name later.
void HospitalNameSign::refreshHospitalName() {
    if (name_) name_->setText(shownName());
}

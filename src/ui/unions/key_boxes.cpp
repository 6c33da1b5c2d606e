/*
 * Shows the boxes that union keys open, what they may hold, their opening, and the notice of a
 * newly earned key. The "open" button sends a request; when UnionGifts reports the box opened, its
 * picture shakes and ChestShow takes over. The counts are redrawn when the player's keys change. A
 * key earned while the unions' window is open is announced at once, otherwise through Greetings,
 * and the notice leads back to the boxes.
 */
#include "ui/unions/key_boxes.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/hospital_info.h"
#include "app/unions/union_gifts.h"
#include "app/views/chest_show.h"
#include "app/views/greetings.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "net/server_messages.h"
#include "ui/unions/union_pages.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Parts of picture names, found by the box's number less 1: box 2 gives box_silver_1.png.
constexpr const char* boxes[] = {"iron", "silver", "gold"};

// By their numbers. Where only a folder stands, the picture is that of the item.
constexpr struct {
    int words;
    const char* picture;
} prizes[] = {{631585, "grang/union_contribution/box_equip_orange.png"},
              {631586, "grang/union_contribution/box_equip_red.png"},
              {631588, "img/"},
              {631589, "grang/union_contribution/box_emergency.png"},
              {631590, "img/"},
              {631591, "img/"},
              {631592, "img/"},
              {631593, "img/"},
              {631623, "grang/union_contribution/box_rune_small.png"},
              {631624, "grang/union_contribution/box_rune_big.png"},
              {631625, "img/"},
              {631626, "img/"},
              {631627, "img/"},
              {632060, "img/"}};

// Tested from the top, so a limit belongs to the more frequent word: 30 is often, 29 sometimes, 10
// rarely, 9 very rarely.
int howOften(int percent) {
    constexpr int often = 631596, sometimes = 631597, rarely = 631598, very_rarely = 631599;
    return percent >= 30 ? often : percent >= 20 ? sometimes : percent >= 10 ? rarely : very_rarely;
}

void showContents(Panel& page, int box) {
    constexpr const char* layout = "ui/ui/union_box_holds.layout";
    // The contents hang on the page beside the boxes, not inside them, and so need a higher place
    // to lie on top.
    constexpr int first_title = 631582, above_the_boxes = 2;
    Panel& paper = addPopup(page, layout, above_the_boxes);
    widget<Label>(paper, "title").setText(getlang(first_title + box - 1));
    auto& rows = widget<Panel>(paper, "prizes");
    for (const UnionBoxRow& prize : inUnionBox(box)) {
        // Prizes are numbered from 1 and serve as the index, so the table must keep their order
        // and have an entry for each prize that a box can hold.
        const auto& [words, file] = prizes[static_cast<int>(prize.prize) - 1];
        auto& row = rows.adopt(engine::makeFromLayout(layout, "prize"));
        const std::string picture = file;
        widget<Sprite>(row, "picture")
            .setImage(picture.ends_with('/') ? picture + iconOf(itemOf(prize.prize)) : picture);
        widget<Label>(row, "words").setText(fillText(words, std::to_string(prize.number)));
        widget<Label>(row, "often").setText(getlang(howOften(prize.chance)));
    }
    paper.arrange();
    closeAnywhere(paper);
}

void showKeys(Panel& paper) {
    for (int box = 1; box <= union_boxes; ++box) {
        auto& card = widget<Panel>(paper, "box" + std::to_string(box));
        widget<Label>(card, "keys")
            .setText(std::to_string(UnionGifts::keysFor(box)) + "/" + std::to_string(keys_for_union_box));
        widget<Button>(card, "open").setEnabled(UnionGifts::canOpen(box));
    }
    paper.arrange();
}

// The box shakes before it shows what was in it. Until then nothing else can be touched.
void playOpening(Panel& paper, int box, int item, int number) {
    // The turns, 8 - 16 + 16 - 16 + 8, add up to 0, so the picture ends upright. Together they
    // last eight times this value, 0.48.
    constexpr double shake = 0.06;
    auto& picture = widget<Sprite>(*paper.find("box" + std::to_string(box)), "box");
    auto& mask = widget<engine::Veil>(paper, "mask");
    mask.setVisible(true);
    // Copied into the callback below, which runs after this method has returned.
    const std::string after = std::string("grang/union_contribution/box_") + boxes[box - 1] + "_1.png";
    picture.run(sequence(engine::rotateBy(shake, 8), engine::rotateBy(2 * shake, -16),
                         engine::rotateBy(2 * shake, 16), engine::rotateBy(2 * shake, -16),
                         engine::rotateBy(shake, 8), engine::call([&picture, &mask, after, item, number] {
                             ChestShow::getInstance().showFromBox(item, number, picture, after, mask);
                         })));
}

}  // namespace

void showKeyBoxes(Panel& page) {
    // The page's button and a request from elsewhere both lead here; boxes that already lie on
    // this page aren't laid a second time.
    if (page.find("box1")) return;
    constexpr int above_the_boxes = 10;
    Panel& paper = addPopup(page, "ui/ui/union_boxes.layout");
    auto& mask = paper.add<engine::Veil>(0.f);
    // playOpening() finds the mask by this name.
    mask.setName("mask");
    mask.setZ(above_the_boxes);
    mask.setVisible(false);
    for (int box = 1; box <= union_boxes; ++box) {
        auto& card = widget<Panel>(paper, "box" + std::to_string(box));
        widget<Button>(card, "look").onClick([&page, box] { showContents(page, box); });
        widget<Button>(card, "open").onClick([box] { UnionGifts::getInstance().open(box); });
    }
    // The paper owns its listeners, so that they end with it and don't draw on widgets that are
    // gone.
    paper.own(UnionGifts::getInstance().opened.listen(
        [&paper](int box, int item, int number) { playOpening(paper, box, item, number); }));
    for (const HospitalKey key :
         {HospitalKey::union_keys_1, HospitalKey::union_keys_2, HospitalKey::union_keys_3})
        paper.own(HospitalInfo::getInstance().listen(key, [&paper](std::int64_t, int) { showKeys(paper); }));
    showKeys(paper);
}

// --- A key is earned

void UnionKeyReward::listen() {
    earned_ = UnionGifts::getInstance().key_earned.listen([this](int key) {
        if (DialogManager::getInstance().isOpen(DialogId::unions)) return begin(key);
        // whenSeen() is called when the key is earned, not when the greeting has its turn.
        // UnionHomePage drops a waiting greeting of this kind when it opens.
        Greetings::getInstance().add(
            Greeting::union_key, [this, key] { begin(key); }, ServerMessages::getInstance().whenSeen());
    });
}

void UnionKeyReward::begin(int key) {
    constexpr int first_words = 631570, above_windows = 20;
    // Without the layer for windows, no notice is shown.
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    Panel& paper = addPopup(*layer, "ui/ui/key_ui.layout", above_windows);
    widget<Label>(paper, "words").setText(getlang(first_words + key - 1));
    widget<Sprite>(paper, "key").setImage("grang/union_contribution/key_" + std::to_string(key) + ".png");
    widget<Button>(paper, "open").onClick([&paper] {
        // Removing the paper may destroy this callback too, so nothing it captured is used
        // afterwards.
        paper.parent()->remove();
        // With no id, no union is looked up. The page takes a member to the home page, whose
        // asked() then lays the key boxes over it.
        openWindow(DialogId::unions, {}, UnionPage::home);
    });
}

/*
 * Makes the rows of the chat from patterns in its layout. makeRow() picks a maker by the kind of
 * the line, and the makers share showSpeaker() for who is speaking and fitTo() for rows whose
 * height follows their words. Taps on speakers and cards go back to the chat through ChatTaps,
 * while taking in a patient is settled here. showAge() fills in what depends on the time, and can
 * be called again for a row that already stands.
 */
#include "ui/chat/chat_rows.h"

#include <algorithm>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/people/patient_transfer_mgr.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/quests.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "ui/chat/emoji_pages.h"
#include "ui/patients/disease_facts.h"
#include "ui/unions/union_signs.h"

using engine::Button;
using engine::Label;
using engine::Node;
using engine::NodePtr;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

using Kind = ChatLine::Kind;

constexpr const char* own_card = "kit/card_green.png";
// In Latin letters: half as many Chinese characters.
constexpr int widest_name = 18, cut_name = 16, widest_union = 12, cut_union = 10;

NodePtr make(const char* pattern) {
    return engine::makeFromLayout("ui/ui/layer_chat.layout", pattern);
}

void write(Node& row, const char* name, std::string_view words) {
    widget<Label>(row, name).setText(words);
}

// Serves spoken rows and patients alike, so both kinds of pattern need the same names for level,
// name, home and town.
void showSpeaker(Node& row, const ChatLine& line) {
    write(row, "level", std::to_string(line.level));
    write(row, "name", getShortName(nameOfHospital(line.name), widest_name, cut_name));
    Node& home = *row.find("home");
    home.setVisible(line.home.has_value());
    // A hospital without a union has no badge or name to show, so its part stays hidden and
    // untouched.
    if (line.home) {
        showBadge(home, line.home->badge);
        write(home, "union", getShortName(shownText(line.home->name), widest_union, cut_union));
    }
    row.find("town")->setVisible(line.words);
    // Names differ in length and the union may be missing, so the parts are arranged once all of
    // them are set.
    widget<Panel>(row, "who").arrange();
}

// Whoever says something can be looked up.
NodePtr makeSpoken(const char* pattern, const ChatLine& line, const ChatTaps& taps) {
    NodePtr row = make(pattern);
    auto& button = dynamic_cast<Button&>(*row);
    // Nothing that was written reaches beyond its own line.
    button.setClipping(true);
    showSpeaker(button, line);
    if (line.isOwn()) {
        button.setImage(own_card);
    } else {
        // The line and the taps are copied, as the row may outlast what was passed in. The button
        // is the row itself, so the reference lasts as long as the handler needs it.
        button.onClick([line, &button, taps] { taps.speaker(line, button); });
    }
    return row;
}

// As high as its words need.
void fitTo(Panel& row, const Label& words, float around, float least) {
    row.setSize({row.size().width, std::max(least, words.size().height + around)});
    row.arrange();
}

NodePtr makeText(const ChatLine& line, const ChatTaps& taps) {
    constexpr float speaker_and_edge = 50;
    NodePtr row = makeSpoken("said", line, taps);
    write(*row, "words", line.shownText());
    fitTo(dynamic_cast<Panel&>(*row), widget<Label>(*row, "words"), speaker_and_edge, 0);
    return row;
}

NodePtr makeEmoji(const ChatLine& line, const ChatTaps& taps) {
    NodePtr row = makeSpoken("shown", line, taps);
    showEmoji(widget<Panel>(*row, "picture"), line.what);
    return row;
}

// The line carries the number of a patient, which leads to a disease and so to its name. Both rows
// must exist.
std::string diseaseOf(const ChatLine& line) {
    const auto* const patient = PatientRow::get(line.what);
    return std::string(getlang(DiseaseRow::get(patient->disease)->name));
}

// Whoever runs the server speaks, or something has become of the union.
NodePtr makeNews(const ChatLine& line) {
    constexpr int took_in = 609612;
    constexpr float around = 26, least = 46;
    NodePtr row = make("heard");
    row->setClipping(true);
    if (line.kind == Kind::system) widget<Sprite>(*row, "icon").setImage("chat/system_icon.png");
    // Of the kinds that come here, one is worded from the hospital's name and the disease; the
    // others bring their text with them.
    write(
        *row, "words",
        line.kind == Kind::taken ? fillText(took_in, nameOfHospital(line.name), diseaseOf(line)) : line.text);
    fitTo(dynamic_cast<Panel&>(*row), widget<Label>(*row, "words"), around, least);
    return row;
}

NodePtr makeCard(const ChatLine& line, const ChatTaps& taps) {
    constexpr int look_what = 611404, my_medal = 611420;
    const bool is_medal = line.kind == Kind::medal;
    NodePtr row = makeSpoken("card", line, taps);
    write(*row, "header", getlang(is_medal ? my_medal : look_what));
    auto& icon = widget<Sprite>(*row, "icon");
    if (is_medal) {
        const auto& medal = *MedalRow::get(line.what);
        icon.setImage("achievement/achieve_badge/" + std::string(medal.image));
        write(*row, "words", getlang(medal.name));
    } else {
        const auto& achievement = *AchievementRow::get(line.what);
        icon.setImage("achievement/achieve_icon/" + std::string(achievement.image) + ".png");
        write(*row, "words", getlang(achievement.name));
    }
    // The picture has a tap of its own, apart from the row's. It works on the player's own lines
    // too, where the row has none.
    widget<Button>(*row, "picture").onClick([line, taps] { taps.card(line); });
    return row;
}

NodePtr makePatient(const ChatLine& line) {
    constexpr int difficulty = 632380;
    const auto& patient = *PatientRow::get(line.what);
    NodePtr row = make("patient");
    row->setClipping(true);
    showSpeaker(*row, line);
    widget<Sprite>(*row, "portrait").setImage(portraitOf(patient.id, false, line.face));
    write(*row, "disease", diseaseOf(line));
    write(*row, "cure", fillText(difficulty, DiseaseRow::get(patient.disease)->cure_value));
    auto& traits = widget<Panel>(*row, "traits");
    // The traits arrive packed in one string as pairs: the first half names the picture, the
    // second is the level written on it.
    for (const auto& [affix, level] : unserialize(line.affixes)) {
        NodePtr trait = make("trait");
        widget<Sprite>(*trait, "icon").setImage("affix/affix_" + affix.text() + ".png");
        write(*trait, "level", level.text());
        traits.adopt(std::move(trait));
    }
    auto& take = widget<Button>(*row, "take");
    // The handler keeps copies of the offer, the traits and the face, so it doesn't need the line
    // when it is pressed.
    take.onClick([&take, &patient, offer = line.offer, affixes = line.affixes, face = line.face] {
        constexpr int take_in = 609606;
        // Everything is copied once more, because the notice may call this after the press has
        // been dealt with.
        const auto accept = [=, model = patient.id] {
            PatientTransferMgr::getInstance().acceptTransfer(model, offer, affixes, face);
        };
        // Nobody else can help whoever has been taken in. Whom the level doesn't allow yet doesn't come.
        const bool may_come = HospitalInfo::getInstance().getLevel() >= patient.unlock_level;
        // Below the patient's unlock level no obstacle is looked up, so the offer is accepted
        // without a question: at level 10 with an unlock level of 12, for example. From level 12
        // on, an obstacle brings up the notice first, and accepting waits for its button.
        const std::string obstacle = may_come ? obstacleToCure(patient.disease) : "";
        if (obstacle.empty()) return accept();
        NoticeBox::show(take, obstacle, std::string(getlang(take_in)), accept, {}, ConfirmBox::red);
    });
    return row;
}

}  // namespace

NodePtr makeRow(const ChatLine& line, const ChatTaps& taps) {
    // Within this function the name hides the make() that loads a pattern. Kinds not named in the
    // switch become news.
    const auto make = [&] {
        switch (line.kind) {
            case Kind::emoji:
                return makeEmoji(line, taps);
            case Kind::achievement:
            case Kind::medal:
                return makeCard(line, taps);
            case Kind::patient:
                return makePatient(line);
            case Kind::text:
                return makeText(line, taps);
            default:
                return makeNews(line);
        }
    };
    NodePtr row = make();
    // Set here for every kind of row, so the makers needn't think of the time.
    showAge(*row, line);
    return row;
}

// The age is reckoned from the server's time at the moment of the call, so a row that stays on the
// screen keeps its old age until this is called again.
void showAge(Node& row, const ChatLine& line) {
    // News say it by themselves.
    if (row.find("age")) write(row, "age", formatAge(app().server_time - line.time));
    // Only a patient's row has this button. It goes once the offer is too late, and is never shown
    // on the player's own offer.
    if (engine::Node* const take = row.find("take")) take->setVisible(!line.isOwn() && !line.isTooLate());
}

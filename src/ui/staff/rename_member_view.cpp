/*
 * Opens a popup where a member of staff gets another name or name colour, and sends the choice to
 * the server. The button handlers share one Choice: the colour buttons write to it, "done" sends
 * name and colour together once takeName has let the name through, and "close" sends the colour
 * alone if it differs from the one at the start.
 */
#include "ui/staff/rename_member_view.h"

#include <algorithm>
#include <memory>
#include <string>

#include "app/display.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/second_tap.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/dirty_words.h"
#include "data/growth_prices.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/text.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::TextField;
using engine::widget;

namespace {

constexpr int same_name = 501504, no_letters = 501505, unreadable = 676450;
constexpr int colours = static_cast<int>(name_colors.size());

struct Choice {
    std::string member, name;
    // 0 for none.
    int colour = 0, before = 0;
    SecondTap confirmed;
};

// Colours count from 1, with 0 for none, so colour 1 reads name_colors[0]. With 0 no button is
// marked and the label keeps the colour it had.
void showColour(Panel& box, int chosen) {
    for (int colour = 1; colour <= colours; ++colour) {
        auto& button = widget<Button>(box, "colour" + std::to_string(colour));
        button.find("chosen")->setVisible(colour == chosen);
    }
    if (chosen) widget<Label>(box, "name").setColor(name_colors[static_cast<std::size_t>(chosen) - 1]);
}

void send(const Choice& choice, const std::string& name) {
    Value request{{"m_id", choice.member}, {"color", choice.colour}};
    // An empty name stays out of the request, so that closing with a new colour sends only the id
    // and the colour.
    if (!name.empty()) request.set("name", name);
    sendOnce("change_member_name", request);
}

// Stops at the first check that fails. Only a name that passes them gets to the confirming tap, so
// a refused one does not use it up.
void takeName(Choice& choice, const std::string& name) {
    if (!hasGems(member_name_price)) return;
    if (name == choice.name) return toast(same_name);
    if (!engine::fonts().canWrite(name)) return toast(unreadable);
    // Of a forbidden word only asterisks are left.
    if (!isPresentable(name) || name.find_first_not_of("* ") == std::string::npos) return toast(no_letters);
    if (choice.confirmed.on()) send(choice, name);
}

}  // namespace

engine::Node& showRenameMember(engine::Node& parent, const RosterMember& member) {
    Panel& box = addPopup(parent, "ui/ui/rename_member.layout");
    auto choice = std::make_shared<Choice>();
    choice->member = member.id;
    // Somebody never renamed goes by the name of their kind, and takeName refuses that one too as
    // unchanged.
    choice->name = member.rename.empty() ? std::string(getlang(member.kind->name)) : member.rename;
    // Clamped because showColour takes it as an index into name_colors. Both start equal, so
    // closing without a new colour sends nothing.
    choice->colour = choice->before = std::clamp(member.color, 0, colours);

    widget<engine::Sprite>(box, "portrait").setImage(portraitOf(member));
    widget<Label>(box, "name").setText(choice->name);
    for (int colour = 1; colour <= colours; ++colour) {
        // The handlers hold the shared pointer by value, which keeps the Choice alive after this
        // function has returned.
        widget<Button>(box, "colour" + std::to_string(colour)).onClick([&box, choice, colour] {
            choice->colour = colour;
            showColour(box, colour);
        });
    }
    showColour(box, choice->colour);
    auto& field = widget<TextField>(box, "new_name");
    field.setLastFilter([](const std::string& typed) { return filterDirtyWords(typed).text; });
    auto& done = widget<Button>(box, "done");
    showPrice(done, {.gems = member_name_price});
    done.onClick([&field, choice] { takeName(*choice, field.text()); });
    // The colour costs nothing.
    widget<Button>(box, "close").onClick([&box, choice] {
        if (choice->colour != choice->before) send(*choice, "");
        box.parent()->remove();
    });
    box.arrange();
    return *box.parent();
}

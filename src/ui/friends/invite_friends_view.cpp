/*
 * Lists the player's friends in a window with a checkbox each and invites those that are ticked.
 * The constructor draws the count of people already invited, listens for friends_came and only
 * then asks for the list; the rows are made by showFriends() when that event fires. chosen()
 * matches rows to friends by position alone, so the rows must stay in the order of
 * people().friends().
 */
#include "ui/friends/invite_friends_view.h"

#include <utility>

#include "app/friends/friends.h"
#include "app/views/toast_tips.h"
#include "app/views/web_pictures.h"
#include "app/views/windows.h"
#include "data/friends.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

using engine::Button;
using engine::CheckBox;
using engine::Label;
using engine::List;
using engine::Sprite;
using engine::widget;

namespace {

Friends& people() {
    return Friends::getInstance();
}

}  // namespace

InviteFriendsView::InviteFriendsView(engine::Panel& window) : window_(window) {
    constexpr int no_such_service = 679305;
    const int invited = static_cast<int>(people().invited());
    // Multiplied as a float, or the integer division would give 0 until the limit is reached.
    widget<engine::Bar>(window, "invited").setPercent(100.0f * static_cast<float>(invited) / most_invited);
    widget<Label>(window, "count").setText(std::to_string(invited) + "/" + std::to_string(most_invited));
    // Listens before asking below, so that an answer that comes at once finds its listener.
    came_ = people().friends_came.listen([this] { showFriends(); });
    widget<CheckBox>(window, "all").onChange([this](bool selected) {
        for (engine::Node* const row : widget<List>(window_, "friends").items())
            widget<CheckBox>(*row, "chosen").setSelected(selected);
    });
    widget<Button>(window, "invite").onClick([this] {
        people().invite(chosen());
        closeWindow(DialogId::invite_friends);
    });
    if (!people().ask(Shell::Friends::to_invite)) toast(no_such_service);
}

void InviteFriendsView::showFriends() {
    auto& rows = widget<List>(window_, "friends");
    // Emptied first, because a second friends_came would otherwise double the rows and shift the
    // places that chosen() relies on.
    rows.clear();
    for (const Shell::Friend& known : people().friends()) {
        auto row = engine::makeFromLayout("ui/ui/fbinvite_ui.layout", "known");
        widget<Label>(*row, "name").setText(known.name);
        WebPictures::getInstance().show(known.id, known.picture, widget<Sprite>(*row, "picture"));
        rows.addItem(std::move(row));
    }
    rows.arrange();
}

std::vector<Shell::Friend> InviteFriendsView::chosen() const {
    std::vector<Shell::Friend> all;
    const auto rows = widget<List>(window_, "friends").items();
    const auto& friends = people().friends();
    // Stops at the shorter of the two: with 5 rows and 3 friends only places 0 to 2 are read.
    // Before any rows are made the result is empty.
    for (std::size_t place = 0; place < rows.size() && place < friends.size(); ++place) {
        if (widget<CheckBox>(*rows[place], "chosen").selected()) all.push_back(friends[place]);
    }
    return all;
}

/*
 * Keeps the chat panel's rows in step with the lines that ChatMgr holds. Its events lead to
 * append, takeAway, show or showNotice, while a callback on each frame turns stored lines into
 * rows bit by bit, newest first. Row i of the shown list stands for line unmade_ + i, so whatever
 * adds or drops a row or line must keep unmade_ right. The channel and the unsent words outlive
 * the panel in the Memory record, from which the next panel starts.
 */
#include "ui/chat/chat_view.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/device.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "ui/chat/chat_popups.h"
#include "ui/hud/menu_manager.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::List;
using engine::Panel;
using engine::TextField;
using engine::widget;

namespace {

constexpr double slide_seconds = 0.15, age_seconds = 30;
constexpr int channels = 2;

ChatMgr& chat() {
    return ChatMgr::getInstance();
}

const UnionRecord& ownUnionRecord() {
    return UnionMgr::getInstance().getUnionInfo();
}

// On this connection: whatever hasn't been answered may still be on its way.
struct HasSpoken {
    static constexpr Reset reset = Reset::session;
    bool yes = false;
};

void join() {
    constexpr int opens_later = 609419;
    if (HospitalInfo::getInstance().getLevel() < union_founding_level) return toast(opens_later);
    openWindow(DialogId::unions);
}

}  // namespace

ChatView::ChatView(Panel& window)
    : window_(window), tabs_(window, "tab", channels, [this](int channel) { show(ChatChannel{channel}); }) {
    widget<Panel>(window, "notch").setSize({notchWidth(), window.size().height});
    // slideIn moves the sheet itself, so the window's arrangement has to leave its position alone.
    window.setSpot(*window.find("sheet"), {.free = true});
    ToastTips::getInstance().keepBeside(*window.find("sheet"));
    widget<Button>(window, "back").onClick([] { closeWindow(DialogId::chat); });
    window.onEscape([] { closeWindow(DialogId::chat); });
    widget<Button>(window, "send").onClick([this] { send(); });
    widget<Button>(window, "pictures").onClick([this] { pickEmoji(); });
    widget<Button>(window, "notice").onClick([this] { editNotice(); });

    listening_.push_back(chat().said.listen([this](ChatChannel channel) { append(channel); }));
    listening_.push_back(chat().gone.listen([this](ChatChannel channel, std::size_t place) {
        if (channel == last_.channel) takeAway(place);
    }));
    // A change in the channel that isn't shown touches no rows, only the mark for unread lines.
    listening_.push_back(chat().changed.listen(
        [this](ChatChannel channel) { channel == last_.channel ? show(channel) : see(); }));
    listening_.push_back(chat().pinned.listen([this] { showNotice(); }));
    window.every(age_seconds, [this] { showAges(); });
    // Spread over frames, so that no single one has to build the whole history. With 30 lines,
    // three frames make two rows each, then 24 frames make one each.
    window.everyFrame([this](double) {
        constexpr std::size_t in_view = 6;
        if (unmade_ > 0) makeOlder(rows(last_.channel).items().size() < in_view ? 2 : 1);
    });
    auto& words = widget<TextField>(window, "words_to_say");
    words.setGoesOn(true);
    // Unanswered words come back into the field unless a draft is there or something was already
    // said on this connection. The exchange empties them, so they are offered once.
    if (last_.words.empty() && !app().record<HasSpoken>().yes)
        last_.words = std::exchange(last_.unanswered, {});
    words.setText(last_.words);
    words.onEvent([this, &words](TextField::Event) { last_.words = words.text(); });

    listening_.push_back(chat().unheard.listen([this, &words](const std::string& text) {
        if (text.empty()) return;
        // The player may have written on: that comes behind it.
        words.setText(words.text().empty() ? text : text + " " + words.text());
        // An unheard "hello" and a field with "you there" give "hello you there". The memory takes
        // the joined text, so that a reopened panel has it too.
        last_.words = words.text();
    }));

    MenuManager::getInstance().showLeftButtons(false);
    show(last_.channel);
    slideIn();
}

// The pointer form of any_cast gives null for an empty value or another type; the panel then stays
// on the channel it already shows.
void ChatView::asked(const std::any& channel, const std::any&) {
    if (const auto* const wanted = std::any_cast<ChatChannel>(&channel)) show(*wanted);
}

void ChatView::closing() {
    MenuManager::getInstance().showLeftButtons(true);
}

void ChatView::slideIn() {
    engine::Node& sheet = *window_.find("sheet");
    const engine::Size size = sheet.size();
    // A sheet 400 wide starts at x = -400 and comes to rest at 200.
    sheet.setPosition({-size.width, size.height / 2});
    sheet.run(engine::moveTo(slide_seconds, {size.width / 2, size.height / 2}).eased(engine::Ease::out));
}

// --- The lines

List& ChatView::rows(ChatChannel channel) {
    return widget<List>(window_, channel == ChatChannel::world ? "world" : "lines");
}

// The channel is stored first because see() and the frame callback go by it. Without a union, its
// channel shows "outside" and no input; an empty world shows "silence", while an empty union
// channel gets no such pattern.
void ChatView::show(ChatChannel channel) {
    const bool in_world = channel == ChatChannel::world, is_member = ownUnionRecord().exists();
    last_.channel = channel;
    tabs_.show(static_cast<int>(channel));
    window_.find("world")->setVisible(in_world);
    window_.find("members")->setVisible(!in_world && is_member);
    window_.find("input")->setVisible(in_world || is_member);
    showInstead(!in_world && !is_member                     ? "outside"
                : in_world && chat().lines(channel).empty() ? "silence"
                                                            : nullptr);
    see();
    showNotice();
    fill(channel);
}

void ChatView::see() {
    // The shown channel is marked as seen before asking, or its own lines could still light the
    // mark.
    chat().see(last_.channel);
    window_.find("new")->setVisible(chat().hasUnread());
}

void ChatView::showInstead(const char* pattern) {
    auto& place = widget<Panel>(window_, "instead");
    place.removeChildren();
    place.setVisible(pattern);
    if (!pattern) return;
    engine::Node& shown = place.adopt(engine::makeFromLayout("ui/ui/layer_chat.layout", pattern));
    place.arrange();
    if (shown.find("join")) widget<Button>(shown, "join").onClick(join);
}

// The :: reaches the free function, which this method's name hides. Each row captures its channel,
// so a tap reports where its line belongs.
engine::NodePtr ChatView::makeRow(ChatChannel channel, const ChatLine& line) {
    return ::makeRow(line, {.speaker =
                                [this, channel](const ChatLine& tapped, const engine::Node& row) {
                                    showSpeaker(window_, tapped, channel, row);
                                },
                            .card = [this](const ChatLine& tapped) { showCard(window_, tapped); }});
}

// The last lines are there before the panel has slid in, and those before them come after that.
void ChatView::fill(ChatChannel channel) {
    // Order numbers start in the middle so that rows can be added at both ends without
    // renumbering: the first older row gets 999,999, the first new one 1,000,000.
    constexpr int middle = 1'000'000;
    List& list = rows(channel);
    list.clear();
    unmade_ = chat().lines(channel).size();
    oldest_ = latest_ = middle;
    list.arrange();
}

void ChatView::makeOlder(std::size_t count) {
    List& list = rows(last_.channel);
    const float below = list.reach().y - list.scrolled().y;
    for (; count > 0 && unmade_ > 0; --count)
        list.content().adopt(makeRow(last_.channel, chat().lines(last_.channel)[--unmade_]), --oldest_);
    list.arrange();
    list.scrollTo({0, list.reach().y - below});
}

void ChatView::append(ChatChannel channel) {
    if (channel == ChatChannel::members) see();
    if (channel != last_.channel) return;
    showInstead(nullptr);
    List& list = rows(channel);
    const auto& lines = chat().lines(channel);
    const auto before = list.items();
    const float last = before.empty() ? 0 : before.back()->size().height;
    // Being less than one row short of the end still counts as reading the newest. With a last row
    // 40 high, 270 of 300 follows the new line and 250 doesn't.
    const bool at_the_end = list.reach().y - list.scrolled().y <= last;
    list.content().adopt(makeRow(channel, lines.back()), latest_++);
    float gone = 0;
    // The new line is already among the lines, while before holds the old rows. If 50 were known
    // and there are still 50, the oldest was dropped; with 51 nothing was. An oldest line without
    // a row only lowers the count.
    if (before.size() + unmade_ >= lines.size()) {
        // For the new one, the oldest has gone.
        if (unmade_ > 0) {
            --unmade_;
        } else {
            gone = before.front()->size().height + list.content().arrangement().gap;
            before.front()->remove();
        }
    }
    list.arrange();
    if (at_the_end) return list.scrollTo(list.reach());
    if (gone > 0) list.scrollTo(list.scrolled() - engine::Point{0, gone});
}

// Whoever reads below it stays there.
void ChatView::takeAway(std::size_t place) {
    if (chat().lines(last_.channel).empty()) return show(last_.channel);
    if (place < unmade_) {
        --unmade_;
        return;
    }
    List& list = rows(last_.channel);
    const auto items = list.items();
    // All may just be read anew: their rows come after that.
    if (place - unmade_ >= items.size()) return;
    engine::Node& row = *items[place - unmade_];
    const float height = row.size().height + list.content().arrangement().gap;
    // Heights on the screen grow upwards: this holds when the row's lower edge is at or over the
    // list's top. It must be measured before the row is removed, and only then does the scroll
    // move by its height and gap.
    const bool is_above = row.toScreen({}).y >= list.toScreen({0, list.size().height}).y;
    const engine::Point scrolled = list.scrolled();
    row.remove();
    list.arrange();
    if (is_above) list.scrollTo(scrolled - engine::Point{0, height});
}

void ChatView::showAges() {
    const auto items = rows(last_.channel).items();
    const auto& lines = chat().lines(last_.channel);
    for (std::size_t place = 0; place < items.size() && unmade_ + place < lines.size(); ++place)
        showAge(*items[place], lines[unmade_ + place]);
    showNoticeAge();
}

void ChatView::showNoticeAge() {
    const ChatMgr::Notice& notice = chat().notice();
    widget<Label>(*widget<Button>(window_, "notice").find("editor"), "name")
        .setText(nameOfHospital(notice.name) + ", " + formatAge(app().server_time - notice.time));
}

// --- The union's notice

void ChatView::showNotice() {
    constexpr int empty = 631295;
    const ChatMgr::Notice& notice = chat().notice();
    auto& card = widget<Button>(window_, "notice");
    auto& words = widget<Label>(card, "words");
    words.setText(notice.text.empty() ? getlang(empty) : notice.text);
    // A long one leaves room for the lines below it.
    constexpr float usual_size = 15, small_size = 12, highest = 100;
    // The usual size is always set first, which also undoes the small one of an earlier notice.
    // The second pass measures the result and shrinks only what is still higher than 100.
    for (const float size : {usual_size, small_size}) {
        engine::TextStyle style = words.style();
        style.size = size;
        if (size == usual_size || words.size().height > highest) words.setStyle(std::move(style));
    }
    engine::Node& editor = *card.find("editor");
    editor.setVisible(!notice.text.empty());
    widget<Label>(editor, "level").setText(std::to_string(notice.level));
    showNoticeAge();

    // As high as its words need. The lines have the rest, and stay where they end.
    constexpr float edges = 24, editor_height = 28, gap = 6;
    // Words 60 high make a card of 112 with the editor's line and 84 without. In a panel 500 high,
    // the first leaves 382 for the list.
    card.setSize({card.size().width, words.size().height + edges + (editor.visible() ? editor_height : 0)});
    card.arrange();
    auto& members = widget<Panel>(window_, "members");
    List& list = rows(ChatChannel::members);
    const float below = list.reach().y - list.scrolled().y;
    list.setSize({list.size().width, members.size().height - card.size().height - gap});
    members.arrange();
    list.arrange();
    list.scrollTo({0, list.reach().y - below});
}

void ChatView::editNotice() {
    constexpr int leaders_only = 631296;
    if (!ownUnionRecord().mayLead()) return toast(leaders_only);
    Panel& box = addPopup(window_, "ui/ui/union_notice.layout");
    auto& words = widget<TextField>(box, "words");
    words.setText(chat().notice().text);
    widget<Button>(box, "done").onClick([&box, &words] {
        // The popup goes only when pin accepts the text; otherwise it stays open with what was
        // written.
        if (chat().pin(words.text())) box.parent()->remove();
    });
    words.open();
}

// --- What the player says

void ChatView::send() {
    auto& words = widget<TextField>(window_, "words_to_say");
    if (!chat().say(last_.channel, words.text())) return;
    last_.unanswered = words.text();
    app().record<HasSpoken>().yes = true;
    // The record is fetched anew instead of capturing this, since the panel may be closed when the
    // answer comes.
    ServerLink::getInstance().whenAnswered([] { app().record<Memory>().unanswered.clear(); });
    words.setText("");
    last_.words.clear();
}

void ChatView::pickEmoji() {
    if (chat().isSilenced(last_.channel)) return;
    // The channel is read when a picture is picked, not when the pages open.
    pictures_ =
        std::make_unique<EmojiPages>(window_, [this](int emoji) { chat().sendEmoji(last_.channel, emoji); });
}

#include "ui/progress/tutorial_view.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/map/objects_loader.h"
#include "app/placing/hand.h"
#include "app/rooms/room_mgr.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "app/views/heralds.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"
#include "net/client_events.h"
#include "net/events.h"
#include "ui/hud/menu_manager.h"
#include "ui/progress/guide_words.h"
#include "ui/progress/hospital_name_view.h"
#include "ui/rooms/build_menu.h"
#include "ui/staff/recruit_view.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/quiet_place.h"

using engine::Node;
using engine::Panel;
using engine::Point;
using engine::Rect;

namespace {

constexpr const char* layout = "ui/guide.layout";
// The trigger of the last step.
constexpr int cured = 1020;
constexpr double look_seconds = 0.2, talk_seconds = 9;
// So long the first cure is looked at, and nobody asks for anything.
constexpr double cure_seconds = 7;
// Between the buttons in the lower corners; or below the counters, where a window takes that place.
constexpr float from_top = 124, from_bottom = 70;
constexpr float around = 7, to_hand = 38, half_a_hand = 34;
constexpr float hand_scale = 1.4f, small = 0.65f;

// What of it is on the screen.
Rect placeOf(const Node& node) {
    const engine::Size screen = engine::stage().size();
    const auto inside = [&](Point point) {
        return Point{std::clamp(point.x, around, screen.width - around),
                     std::clamp(point.y, around, screen.height - around)};
    };
    const Point low = inside(node.toScreen({0, 0})),
                high = inside(node.toScreen({node.size().width, node.size().height}));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The long sign with the name runs along the road, as all on the map does: so many degrees, and two steps
// aside for one down. What stands upright there is as high as its ends.
constexpr float slope = 26.565f;
bool leans(const Node& thing) {
    return thing.name() == "namestone";
}

// The frame around it, as large as it would be if it lay flat.
engine::Size flat(const Rect& thing) {
    // Its picture is wider than the sign.
    constexpr float share = 0.84f, across = 0.8944f, up = 0.4472f;
    const float width = share * thing.width, high = std::max(0.f, thing.height - width / 2);
    return {width / across + high * up, high * across};
}

// Beside the thing, wherever there is room for it: what stands in a row has its neighbours at both sides, and
// must not hide them. A card has others all around it, and a corner of its picture to spare.
void placeHand(Node& hand, const Rect& thing, std::string_view name) {
    const float x = thing.x + thing.width / 2, y = thing.y + thing.height / 2;
    const float right = thing.x + thing.width, top = thing.y + thing.height;
    struct Place {
        Point place;
        float turned;
        float scale = 1;
    };
    std::vector<Place> places{{{right + to_hand, y}, -90},
                              {{thing.x - to_hand, y}, 90},
                              {{x, top + to_hand}, 180},
                              {{x, thing.y - to_hand}, 0}};
    if (name.starts_with("tab")) places = {places[2], {{x, top + to_hand * small}, 180, small}, places[3]};
    // The buttons along the lower edge.
    if (thing.y < from_bottom / 2) std::swap(places[0], places[2]);
    // Its ends are far from the words on it.
    if (name == "namestone") {
        const float half = (thing.height - thing.width / 2) / 2;
        places.insert(places.begin(), {{x, y - half - to_hand}, 0});
    }
    // Not over the tick beside it.
    if (name == "cancel") places.erase(places.begin());
    // Of one that is scrolled away, the hand points at the edge behind which it lies.
    if (name == "card" && thing.width > to_hand) places = {{{right - to_hand * small, y}, -45, small}};
    // Over it are the figures by which one chooses; at its end is nothing to read.
    if (name == "hire") places = {{{right + around, y}, -90, small}};
    const engine::Size screen = engine::stage().size();
    const auto place = std::ranges::find_if(places, [&](const Place& one) {
        const float half = half_a_hand * one.scale;
        return one.place.x > half && one.place.x < screen.width - half && one.place.y > half &&
               one.place.y < screen.height - half;
    });
    hand.setVisible(place != places.end());
    if (!hand.visible()) return;
    hand.setPosition(place->place);
    hand.setRotation(place->turned);
    hand.setScale(hand_scale * place->scale);
}

// Gone with its buttons, or under something that the player reads first: a question, for one.
bool isOutOfReach(const Node* button) {
    if (!button || !button->shown()) return true;
    const engine::Size size = button->size();
    const Node* const front = engine::stage().touchable(button->toScreen({size.width / 2, size.height / 2}));
    return front && front != button && !front->isBelow(*button);
}

template <class Screen>
Screen* open(int dialog) {
    auto& windows = DialogManager::getInstance();
    return windows.isOpen(dialog) ? dynamic_cast<Screen*>(windows.screen(dialog)) : nullptr;
}

bool isHospitalCovered() {
    return !Attention::getInstance().seesHospital();
}

}  // namespace

TutorialView::TutorialView() {
    looking_ = engine::scheduler().every(look_seconds, [this] { look(); });
    // What was said of the hospital doesn't lie over a window that opens.
    opening_ = DialogManager::getInstance().opening.listen([this] {
        if (Tutorial::getInstance().isOver()) return;
        point(nullptr);
        if (words_) words_->remove();
        task_ = {};
    });
}

// --- What to point at

TutorialView::Aim TutorialView::aim() {
    Tutorial& guide = Tutorial::getInstance();
    const TutorialTask task = guide.isOver() ? TutorialTask{} : guide.next();
    const auto& windows = DialogManager::getInstance();
    // A question lies over the window that asks it.
    if (windows.card() || windows.isOpen(DialogId::question)) return {};
    if (const auto* const menu = open<BuildMenu>(DialogId::build_menu); menu && task.what == "build") {
        if (Node* const card = menu->card(task.room)) return {{"card", task.room}, card};
        return {{"tab", task.room}, &menu->tabOf(task.room)};
    }
    // Here nothing is said: the window is full of people.
    if (const auto* const recruits = open<RecruitView>(DialogId::recruit);
        recruits && task.what == "recruit") {
        const int job = RoomTypeRow::get(task.room)->employs;
        return {{"hire", task.room}, &recruits->wayTo(job)};
    }
    // Another name costs gems.
    if (const auto* const naming = open<HospitalNameView>(DialogId::hospital_name);
        naming && task.what == "cure" && Tutorial::asksForName())
        return {{"choose_name"}, &naming->next()};
    if (isHospitalCovered()) return {};
    Node* const target = targetOf(task);
    if ((task.what == "build" || task.what == "recruit") && isOutOfReach(target)) return {};
    if (task.what == "place") {
        const auto* const tick = dynamic_cast<engine::Button*>(target);
        // The server is asked. And where the room doesn't fit, it has to be dragged on first.
        if (!tick) return {};
        if (!tick->enabled()) return {task};
    }
    return {task, target};
}

// Where on the map it is done, or null: the player may have moved on.
Node* TutorialView::placeFor(const TutorialTask& task) {
    if (task.what == "open" || task.what == "name") return targetOf(task);
    if (task.what != "assign" && task.what != "cure") return nullptr;
    const int type = task.room ? task.room : *std::rbegin(first_rooms);
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (room->getRoomType() == type) return &room->view();
    }
    return nullptr;
}

Node* TutorialView::targetOf(const TutorialTask& task) {
    const auto& buttons = MenuManager::getInstance();
    if (task.what == "build") return buttons.getMenuItemByName("CONSTRUCTION");
    if (task.what == "recruit") return buttons.getMenuItemByName("RECRUIT");
    if (task.what == "place" || task.what == "cancel") {
        Node* const tick = MapMgr::getInstance().getMap()->find("confirm");
        return tick && task.what == "cancel" ? tick->parent()->find("cancel") : tick;
    }
    if (task.what == "open") return ObjectsLoader::getInstance().building("closeboard");
    if (task.what == "name") return ObjectsLoader::getInstance().building("namestone");
    return nullptr;
}

// --- Showing it

void TutorialView::look() {
    const bool is_over = Tutorial::getInstance().isOver();
    if (is_over) return end();
    const Aim now = aim();
    running_ |= !is_over && now.task != TutorialTask{};
    point(now.target);
    // Whoever drags the ground instead of the room sees neither the room nor its tick any more.
    const Node* const tick =
        now.task.what == "place" || now.task.what == "cancel" ? targetOf(now.task) : nullptr;
    const bool is_lost = tick && !tick->shown();
    lost_for_ = is_lost ? lost_for_ + look_seconds : 0;
    const bool comes_back = lost_for_ > talk_seconds;
    if (task_.what == "cure") cure_.watch();
    if (now.task == task_ && !comes_back) return;
    if (comes_back) Hand::getInstance().showHeld();
    lost_for_ = 0;
    task_ = now.task;
    if (const Node* const place = task_.step() ? placeFor(task_) : nullptr)
        MapMgr::getInstance().bringIntoView(*place);
    say(task_);
}

void TutorialView::say(const TutorialTask& task) {
    talking_.end();
    if (words_) words_->remove();
    const auto* const step = task.step();
    Node* const layer = UILayers::getInstance().getLayer(guide_layer);
    if (!step || !layer) return;
    Tutorial::getInstance().reach(step->id);
    Panel& words = sayAsGuide(*layer, getlang(step->content));
    words_ = words;
    if (!Tutorial::getInstance().isOver()) Attention::getInstance().interrupt(words);
    // The build menu lies along the lower edge.
    const bool is_taken = task.what == "card" || task.what == "tab";
    placeWords(!is_taken);
    words.own(engine::engine().resized.listen([this, is_taken] { placeWords(!is_taken); }));
    talk();
}

// From now on, until everybody has read it, and for as long as the hand points at what it is about; and once
// more after a while for whoever looked away, unless somebody else speaks.
void TutorialView::talk() {
    talking_ = engine::scheduler().every(talk_seconds, [this, silent = 0]() mutable {
        constexpr int for_a_while = 3;
        if (words_) {
            if (hand_ && hand_->shown()) return;
            words_->run(sequence(engine::fadeOut(0.3), engine::removeNode()));
        } else if (task_.what != "cure" && ++silent >= for_a_while && !Attention::getInstance().isTelling()) {
            say(TutorialTask(task_));
        }
    });
}

// Where nobody is: they are about what one sees.
void TutorialView::placeWords(bool below) {
    const engine::Size screen = engine::stage().size();
    words_->setPosition({screen.width / 2, below ? from_bottom : screen.height - from_top});
    // Around a room without a door there are pins and buttons; and later on people, and the quest.
    if (!Tutorial::getInstance().isOver() && task_.what != "door") return;
    constexpr float matters = 100;
    std::vector<Matter> others;
    if (target_) others.push_back({placeOf(*target_), matters});
    const engine::Size size = words_->size();
    const Point to_middle{size.width / 2, size.height / 2}, wished = words_->position() - to_middle;
    words_->setPosition(quietPlace(*words_, size, wished, {roomOverMap()}, others) + to_middle);
}

void TutorialView::point(Node* target) {
    if (target_.get() == target && (target || !frame_)) return;
    for (Node* const old : {frame_.get(), hand_.get()}) {
        if (old) old->remove();
    }
    const auto frame = [this](bool framed) {
        if (auto* const building = dynamic_cast<EntryBuilding*>(target_.get())) building->setFramed(framed);
    };
    frame(false);
    target_ = target ? engine::Handle<>(*target) : engine::Handle<>();
    frame(true);
    Node* const layer = UILayers::getInstance().getLayer(guide_layer);
    if (!target || !layer) return following_.end();
    frame_ = layer->adopt(engine::makeFromLayout(layout, "frame"));
    frame_->setName("guide_frame");
    frame_->run(repeatForever(sequence(engine::fadeTo(0.7, 175).eased(engine::Ease::sineInOut),
                                       engine::fadeTo(0.7, 255).eased(engine::Ease::sineInOut))));
    auto& hand = addLoop(*layer, "newbieguide/hand_up", 1.0 / 12);
    hand.setName("guide_hand");
    hand_ = hand;
    follow();
    following_ = engine::scheduler().everyFrame([this](double) { follow(); });
}

// It may be on the map, or in a list that scrolls. What is said gives way to it.
void TutorialView::follow() {
    const bool seen = target_ && target_->shown() && frame_ && hand_;
    for (Node* const mark : {frame_.get(), hand_.get()}) {
        if (mark) mark->setVisible(seen);
    }
    if (!seen) return;
    const Rect thing = placeOf(*target_);
    const Point low = target_->toScreen({}),
                high = target_->toScreen({target_->size().width, target_->size().height});
    // The buttons around the hospital have their captions at the very edge of the screen.
    const bool sloping = leans(*target_), has_caption = target_->find("caption");
    const Rect framed = sloping || has_caption ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : thing;
    const engine::Size size = sloping ? flat(framed) : engine::Size{framed.width, framed.height};
    frame_->setSize({size.width + 2 * around, size.height + 2 * around});
    frame_->setPosition({framed.x + framed.width / 2, framed.y + framed.height / 2});
    frame_->setRotation(sloping ? slope : 0);
    placeHand(*hand_, thing, task_.what == "card" ? "card" : std::string_view(target_->name()));
    if (words_ && overlap(placeOf(*words_), thing)) placeWords(thing.y > engine::stage().size().height / 2);
}

// --- The end

// With the first cure, or because the hospital has grown past it.
void TutorialView::end() {
    task_ = {};
    talking_.end();
    if (words_) words_->remove();
    point(nullptr);
    const bool has_cured = running_ && Tutorial::getInstance().isPast(cured);
    if (running_ && !has_cured)
        ClientEvents::getInstance().post(ShowButton{.visible = true, .button = ButtonId::quest});
    running_ = has_cured;
    cure_.leadBack();
    looking_ = engine::scheduler().every(has_cured ? cure_seconds : look_seconds, [this] {
        if (running_) {
            MenuManager::getInstance().activateNewFunction("QUEST");
            teach({"name"});
        }
        looking_ = engine::scheduler().every(look_seconds, [this] { askForName(); });
    });
}

// After the new level has been told.
void TutorialView::teach(const TutorialTask& task) {
    Attention::getInstance().tell(News::lesson, [this, task]() -> Node* {
        const bool is_name = task.what == "name";
        if (is_name && !Tutorial::asksForName()) return nullptr;
        Node* const sign = is_name && Attention::getInstance().mayBeCovered() ? placeFor(task) : nullptr;
        const bool is_chosen = MapMgr::getInstance().isChosen();
        if (sign)
            is_chosen ? MapMgr::getInstance().bringIntoView(*sign) : RoomMgr::getInstance().showAll(sign);
        say(task);
        talking_.end();
        if (words_) goAfter(*words_, talk_seconds);
        return words_.get();
    });
}

// Whoever thinks about it for long is still shown the sign, while it is on the screen: at an edge, the hand
// would point at a button there. It comes with the words about it, and never lies over those of others.
void TutorialView::askForName() {
    if (!Tutorial::asksForName()) {
        if (words_) words_->remove();
        point(nullptr);
        // The last words are about the quests: by then one sees them.
        if (running_ && !MenuManager::getInstance().getBtnVisible(ButtonId::quest)) return;
        looking_.end();
        if (running_) teach({"end"});
        return;
    }
    if (const auto* const naming = open<HospitalNameView>(DialogId::hospital_name))
        return point(&naming->next());
    Node* const sign = targetOf({"name"});
    const Rect place = sign ? placeOf(*sign) : Rect();
    const auto& attention = Attention::getInstance();
    const bool others_speak =
        attention.isWaiting(News::lesson) || (attention.isTelling() && attention.words() != words_.get());
    const bool is_seen = place.width > 0 && place.height > 0;
    point(attention.mayHear() && !others_speak && is_seen ? sign : nullptr);
    if (hand_) Heralds::getInstance().show(Herald::hospital_name, *hand_, true);
}

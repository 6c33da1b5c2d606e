#include "engine/widgets/scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

namespace engine {

namespace {

constexpr float thumbWidth = 6;
// How much of its speed a fling keeps after a second.
constexpr float keptSpeed = 0.02f;
// And under a finger that rests.
constexpr float keptWhileHeld = 0.0001f;
// How long the bar stays after the last movement.
constexpr double thumbSeconds = 0.8;
constexpr float wheelStep = 60;
constexpr double springSeconds = 0.3;
// In points a second: whoever taps what moves faster meant what was there before.
constexpr float fastest = 100, slowest = 5;

}  // namespace

ScrollArea::ScrollArea(Direction direction)
    : direction_(direction), content_(&add<Panel>()), glass_(&add<Node>()) {
    setClipping(true);
    setTouchEnabled(true);
    content_->setAnchor({0, 1});
    glass_->setAnchor({0, 0});
    glass_->setVisible(false);
    glass_->setTouchEnabled(true);
}

void ScrollArea::entered() {
    everyFrame([this](double seconds) { glide(seconds); });
    own(engine().wheel.listen([this](float steps, Point at) {
        const Node* below = stage()->touchable(at);
        if (!shown() || !below || (below != this && !below->isBelow(*this))) return;
        const float length = -steps * wheelStep;
        const Point way = direction_ == Direction::horizontal ? Point{length, 0} : Point{0, length};
        // Quick turns add up: each goes on from where the one before leads.
        const Point to = (glideLeft_ > 0 ? target_ : scrolled_) + way;
        if (rest(to) == to) return scrollTo(to, 0.12);
        // Where it can't rest anywhere, it goes on to the next place.
        moveTo(scrolled_ + way);
        scrollTo(rest(scrolled_ + way * size().width), 0.25);
    }));
}

void ScrollArea::setSize(Size size) {
    Node::setSize(size);
    glass_->setSize(size);
    moveTo(inReach(scrolled_));
}

void ScrollArea::arrange() {
    content_->arrange();
    moveTo(inReach(scrolled_));
    // For a moment the player sees that there is more.
    thumbLeft_ = thumbSeconds;
    updateThumb();
}

void ScrollArea::setInset(float left) {
    inset_ = left;
    moveTo(inReach(scrolled_));
}

Point ScrollArea::reach() const {
    const Size all = content_->size();
    return {direction_ == Direction::vertical ? 0 : std::max(inset_ + all.width - size().width, 0.f),
            direction_ == Direction::horizontal ? 0 : std::max(all.height - size().height, 0.f)};
}

Point ScrollArea::inReach(Point scrolled) const {
    const Point end = reach();
    return {std::clamp(scrolled.x, 0.f, end.x), std::clamp(scrolled.y, 0.f, end.y)};
}

void ScrollArea::moveTo(Point scrolled) {
    const Point end = reach(), before = scrolled_;
    const Point give{direction_ == Direction::vertical ? 0 : size().width * pull_,
                     direction_ == Direction::horizontal ? 0 : size().height * pull_};
    scrolled_ = {std::clamp(scrolled.x, -give.x, end.x + give.x),
                 std::clamp(scrolled.y, -give.y, end.y + give.y)};
    content_->setPosition({inset_ - scrolled_.x, size().height + scrolled_.y});
    if (before == scrolled_) return;
    thumbLeft_ = thumbSeconds;
    updateThumb();
    if (moved_) moved_();
}

void ScrollArea::scrollTo(Point scrolled, double seconds) {
    speed_ = {};
    target_ = inReach(scrolled);
    glideLeft_ = target_ == scrolled_ ? 0 : seconds;
    if (seconds <= 0) moveTo(target_);
}

void ScrollArea::reveal(const Node& node, double seconds) {
    Rect place = node.frame();
    place.x += inset_;
    const float top = content_->size().height - place.y - place.height;
    Point to = scrolled_;
    // Of what is larger than the view, its beginning.
    const auto moved = [](float now, float begin, float length, float view) {
        return std::min(std::max(now, begin + length - view), std::max(begin, 0.f));
    };
    to.x = moved(to.x, place.x, place.width, size().width);
    to.y = moved(to.y, top, place.height, size().height);
    scrollTo(to, seconds);
}

bool ScrollArea::scrolls() const {
    return dragging_ || glideLeft_ > 0 || std::hypot(speed_.x, speed_.y) > slowest;
}

bool ScrollArea::touched(const Touch& touch) {
    if (touch.began()) {
        speed_ = {};
        glideLeft_ = 0;
        dragging_ = false;
        return true;
    }
    if (touch.moved()) {
        if (!dragging_ && !touch.tap && (reach() != Point{} || pull_ > 0)) {
            dragging_ = true;
            stage()->takeOver(touch.finger, *this);
        }
        if (!dragging_) return true;
        glideLeft_ = 0;
        const Point way = touch.position - touch.previous;
        moveTo(scrolled_ + Point{-way.x, way.y});
        speed_ = speed_ * 0.4f + Point{-way.x, way.y} * (0.6f * 60);
        return true;
    }
    // A finger that only tapped may have stopped it on its way.
    dragging_ = false;
    if (scrolled_ != inReach(scrolled_)) return scrollTo(scrolled_, springSeconds), true;
    // What is left of the speed, summed up over all time.
    const Point end = scrolled_ + speed_ * (-1 / std::log(keptSpeed));
    const Point rested = rest(end);
    if (rested != end) scrollTo(rested, 0.25);
    return true;
}

void ScrollArea::glide(double seconds) {
    if (glideLeft_ > 0) {
        const double part = std::min(seconds / glideLeft_, 1.0);
        // Fast at first, then slower.
        const float left = static_cast<float>((1 - part) * (1 - part));
        moveTo(target_ - (target_ - scrolled_) * left);
        glideLeft_ -= seconds;
    } else if (dragging_) {
        speed_ = speed_ * std::pow(keptWhileHeld, static_cast<float>(seconds));
    } else if (std::hypot(speed_.x, speed_.y) > slowest) {
        const Point wanted = scrolled_ + speed_ * static_cast<float>(seconds), to = inReach(wanted);
        moveTo(to);
        speed_ = speed_ * std::pow(keptSpeed, static_cast<float>(seconds));
        // What has come to its end stands still.
        if (to.x != wanted.x) speed_.x = 0;
        if (to.y != wanted.y) speed_.y = 0;
    }
    glass_->setVisible(!dragging_ && (glideLeft_ > 0 || std::hypot(speed_.x, speed_.y) > fastest));
    if (thumbLeft_ > 0 && !dragging_) {
        thumbLeft_ -= seconds;
        if (thumb_ && thumbLeft_ <= 0) thumb_->setVisible(false);
    }
}

void ScrollArea::updateThumb() {
    if (direction_ != Direction::vertical || reach().y <= 0) return;
    if (!thumb_) {
        thumb_ = &add<NineSlice>("kit/scroll_thumb.png", Borders{3, 3, 3, 3}, Size{thumbWidth, thumbWidth});
        thumb_->setAnchor({1, 1});
        // What stands below isn't clipped: the bar has its place beside what is scrolled.
        thumb_->setZ(-1);
    }
    const float height = size().height, length = std::max(height * height / content_->size().height, 24.f);
    thumb_->setVisible(true);
    thumb_->setSize({thumbWidth, length});
    thumb_->setPosition(
        {size().width + thumbWidth + 1, height - (height - length) * scrolled_.y / reach().y});
}

List::List(Direction direction, float gap) : ScrollArea(direction) {
    content().setArrangement(
        {.kind = direction == Direction::horizontal ? Panel::Kind::row : Panel::Kind::column,
         .gap = gap,
         .align = Panel::Align::start});
}

// What it is filled with anew is mostly the same: arrange() leaves the player where they have scrolled.
void List::clear() {
    content().removeChildren();
}

namespace {

constexpr float pressedScale = 0.9f;
constexpr float pullDistance = 24;
constexpr double pressSeconds = 0.1;

}  // namespace

UIPageView::UIPageView() : ScrollArea(Direction::horizontal) {
    content().setArrangement({.kind = Panel::Kind::row, .align = Panel::Align::start});
    setPull(0.25f);
}

Node* UIPageView::cardAt(Point screen) {
    for (Node* card : content().children()) {
        if (card->hit(card->toLocal(screen))) return card;
    }
    return nullptr;
}

int UIPageView::placeOf(const Node& card) {
    const auto cards = content().children();
    return static_cast<int>(std::find(cards.begin(), cards.end(), &card) - cards.begin());
}

// Rather up than along the row, or over its edge.
bool UIPageView::pullsUp(const Touch& touch) const {
    if (!pressed_ || !pulled_ || !touch.moved()) return false;
    const Point way = touch.position - touch.start;
    return way.y > pullDistance && (way.y > std::abs(way.x) || toLocal(touch.position).y > size().height);
}

bool UIPageView::touched(const Touch& touch) {
    if (touch.began()) {
        if (Node* card = glides() ? nullptr : cardAt(touch.position)) {
            pressed_ = *card;
            card->run(scaleTo(pressSeconds, pressedScale), 2);
        }
    } else if (pullsUp(touch)) {
        Node& card = *std::exchange(pressed_, {});
        card.run(scaleTo(pressSeconds, 1), 2);
        engine().pressed();
        // Whoever takes the card may take the whole row away.
        const auto pulled = pulled_;
        pulled(placeOf(card), touch);
        return true;
    } else if (!touch.moved() && pressed_) {
        Node& card = *std::exchange(pressed_, {});
        card.run(scaleTo(pressSeconds, 1), 2);
        // A button on the card has taken the tap for itself.
        const bool own = stage()->touchable(touch.position) == this;
        if (touch.ended() && touch.tap && own && tapped_) {
            engine().pressed();
            const auto tapped = tapped_;
            tapped(card, placeOf(card));
            return true;
        }
    }
    return ScrollArea::touched(touch);
}

PageView::PageView() : ScrollArea(Direction::horizontal) {
    content().setArrangement({.kind = Panel::Kind::row, .align = Panel::Align::start});
    onScroll([this] {
        if (page() != told_ && turned_) turned_(told_ = page());
    });
}

Node& PageView::addPage(NodePtr page) {
    page->setSize(size());
    Node& added = content().adopt(std::move(page));
    arrange();
    return added;
}

void PageView::setSize(Size size) {
    for (Node* page : content().children()) page->setSize(size);
    content().arrange();
    ScrollArea::setSize(size);
}

int PageView::page() const {
    return size().width > 0 ? static_cast<int>(std::lround(scrolled().x / size().width)) : 0;
}

void PageView::showPage(int page, double seconds) {
    scrollTo({static_cast<float>(page) * size().width, 0}, seconds);
}

// The next page at most, however hard the fling.
Point PageView::rest(Point end) const {
    const float width = std::max(size().width, 1.f), now = scrolled().x / width;
    const float wanted = std::clamp(std::round(end.x / width), std::floor(now), std::ceil(now));
    return {wanted * width, 0};
}

}  // namespace engine

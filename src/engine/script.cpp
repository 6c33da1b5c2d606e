/*
 * Plays a script of timed steps against the stage, with a finger, drags and keys. The constructor
 * turns lines into steps and sets up the built-in targets, which find() uses to turn words into a
 * point on the screen. advance() first moves a drag or tap under way, then carries out the steps
 * at the front that are due. A step that returns false stays at the front and is tried again
 * later; a failure fills failure_, and no further step is begun.
 */
#include "engine/script.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/action.h"
#include "engine/engine.h"
#include "engine/keyboard.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"

namespace engine {

namespace {

// What a tap waits for before it gives up: a window may still be on its way.
constexpr double patience = 3;
// What hasn't come yet is looked for again after so long: to go through all that shows takes time.
constexpr double between_looks = 0.1;

// Counts the step's own name too, as in "wait-for text Play 5". The constructor turns away shorter
// lines, so the step methods can use words[1] and the last word without asking.
const std::map<std::string, std::size_t> fewestWords = {
    {"tap", 3},      {"drag", 7},   {"type", 2},    {"key", 2},
    {"wait-for", 4}, {"follow", 7}, {"picture", 2}, {"quit", 1},
};

// Takes the words from first up to, but not including, last. Several spaces in a row in the script
// become one.
std::string joined(const std::vector<std::string>& words, std::size_t first, std::size_t last) {
    std::string text;
    for (std::size_t i = first; i < last; ++i) text += (i > first ? " " : "") + words[i];
    return text;
}

// The whole word must be a number: "1.5" gives 1.5, "12px" gives nothing.
std::optional<double> number(const std::string& word) {
    std::istringstream in(word);
    double value = 0;
    return in >> value && in.eof() ? std::optional(value) : std::nullopt;
}

// "#600100" is a text of the tables, in the language that the game has now.
std::string wantedText(const std::vector<std::string>& words) {
    // Without a number behind the "#", or without texts in the engine, the words are taken
    // literally.
    const auto id = words[0].starts_with('#') ? number(words[0].substr(1)) : std::nullopt;
    return id && engine().texts ? engine().texts(static_cast<int>(*id)) : joined(words, 0, words.size());
}

// Goes from the last child to the first, and looks below a child before it asks about the child
// itself. An invisible child hides all that is below it; the node at the top is not asked about.
Node* findShown(const Node& below, const std::function<bool(const Node&)>& wanted) {
    const auto children = below.children();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (!(*child)->visible()) continue;
        if (Node* found = findShown(**child, wanted)) return found;
        if (wanted(**child)) return *child;
    }
    return nullptr;
}

std::optional<Point> middle(const Node* node) {
    if (!node) return std::nullopt;
    return node->toScreen({node->size().width / 2, node->size().height / 2});
}

bool isOnScreen(const std::optional<Point>& point) {
    return point && Rect{0, 0, stage().size().width, stage().size().height}.contains(*point);
}

}  // namespace

Script::Script(const std::string& text) {
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream in(line);
        Step step{0, {}, number};
        std::string first;
        // Empty lines and those that begin with "#" are skipped but still counted, so that
        // messages name the right line.
        if (!(in >> first) || first.starts_with('#')) continue;
        const auto time = engine::number(first);
        for (std::string word; in >> word;) step.words.push_back(word);
        const auto known = step.words.empty() ? fewestWords.end() : fewestWords.find(step.words[0]);
        if (!time || known == fewestWords.end() || step.words.size() < known->second) {
            throw std::runtime_error("line " + std::to_string(number) +
                                     ": expected a time and a step, found \"" + line + "\"");
        }
        step.time = *time;
        steps_.push_back(std::move(step));
    }

    addTarget("text", [](const std::vector<std::string>& words) {
        // Somewhere it may be the whole text, elsewhere a part of a longer one.
        const std::string wanted = wantedText(words);
        const auto find = [&](const auto& isWanted) {
            return findShown(stage().scene(), [&](const Node& node) {
                const auto* label = dynamic_cast<const Label*>(&node);
                return label && isWanted(label->text());
            });
        };
        // An exact match anywhere goes before a partial one: "Play" finds the label "Play" even if
        // "Play again" would be met sooner.
        Node* const whole = find([&](const std::string& text) { return text == wanted; });
        return middle(whole ? whole : find([&](const std::string& text) {
            return text.find(wanted) != std::string::npos;
        }));
    });
    addTarget("widget", [](const std::vector<std::string>& words) {
        const auto tag = number(words[0]);
        // Of several, such as the rows of a list, the last one is found first.
        const auto place = words.size() > 1 ? number(words[1]) : std::nullopt;
        // With a place given, the search never says yes, so it walks through everything that shows
        // and gathers all matches.
        std::vector<Node*> found;
        Node* const last = findShown(stage().scene(), [&](const Node& node) {
            const bool isWanted = tag ? node.tag() == static_cast<int>(*tag) : node.name() == words[0];
            if (isWanted) found.push_back(const_cast<Node*>(&node));
            return isWanted && !place;
        });
        if (!place) return middle(last);
        // Places count from 1, against the order of the search: of three matches, place 1 is
        // found[2], the last one met. Place 0 gives 3 and place 4 wraps round to a huge number;
        // both fail the check below and give nothing.
        const auto fromEnd = found.size() - static_cast<std::size_t>(*place);
        return middle(fromEnd < found.size() ? found[fromEnd] : nullptr);
    });
    addTarget("at", [](const std::vector<std::string>& words) -> std::optional<Point> {
        // Words that aren't numbers count as a place that isn't there, so a tap waits out its
        // patience before it fails.
        const auto x = number(words[0]), y = words.size() > 1 ? number(words[1]) : std::nullopt;
        if (!x || !y) return std::nullopt;
        return Point{static_cast<float>(*x), static_cast<float>(*y)};
    });
}

void Script::advance(double seconds) {
    now_ += seconds;
    if (drag_) moveDrag(seconds);
    if (finger_.isDown()) {
        finger_.advance(seconds);
        // While the finger is down the script's clock stands still, so the steps behind a tap move
        // back by as long as it takes.
        late_ += seconds;
    }
    // Only the search for targets pauses; the drag and the finger above must move on every frame.
    if (now_ < nextLook_) return;
    while (!drag_ && !finger_.isDown() && failure_.empty() && !steps_.empty() &&
           steps_.front().time + late_ <= now_) {
        if (!carryOut(steps_.front())) {
            nextLook_ = now_ + between_looks;
            return;
        }
        // A step for second 2 that was done at second 5 makes late_ 3, so a step for second 4
        // comes at second 7.
        late_ = std::max(late_, now_ - steps_.front().time);
        steps_.pop_front();
    }
}

// A step that failed counts as done as well: it leaves the queue, and failure_ ends the loop in
// advance().
bool Script::carryOut(const Step& step) {
    const auto& words = step.words;
    if (words[0] == "tap") return tap(step);
    if (words[0] == "wait-for") return waitFor(step);
    if (words[0] == "follow") return follow(step);
    if (words[0] == "key") return pressKey(step);
    if (words[0] == "drag") return drag(step);
    if (words[0] == "quit") {
        engine().quit();
    } else if (words[0] == "type") {
        // This one doesn't wait: the field must already be open when the step is due.
        if (!keyboard().isOpen()) {
            fail(step, "no text field is being edited");
        } else {
            keyboard().typed(joined(words, 1, words.size()));
        }
    } else if (words[0] == "picture") {
        if (!savePicture_ || !savePicture_(words[1])) fail(step, "the picture could not be saved");
    }
    return true;
}

// The word at first names the kind of target, and those behind it up to last go to the target.
// Nothing comes back both for an unknown kind and for something that isn't there yet; only the
// first sets failure_, so callers check that to tell them apart.
std::optional<Point> Script::find(const Step& step, std::size_t first, std::size_t last) {
    const auto target = targets_.find(step.words[first]);
    if (target == targets_.end()) {
        fail(step, "there is no target \"" + step.words[first] + "\"");
        return std::nullopt;
    }
    return target->second({step.words.begin() + static_cast<std::ptrdiff_t>(first) + 1,
                           step.words.begin() + static_cast<std::ptrdiff_t>(last)});
}

bool Script::tap(const Step& step) {
    const auto point = find(step, 1, step.words.size());
    if (!failure_.empty()) return true;
    if (!isOnScreen(point)) {
        // Patience runs from the moment the step was due: for second 2 with late_ at 1, it ends at
        // second 6.
        if (now_ < step.time + late_ + patience) return false;
        fail(step, point ? "it lies outside the screen" : "it is not there");
        return true;
    }
    // Where a window has just opened or closed.
    if (stage().isTooEarly(*point)) return false;
    finger_.tap(*point);
    return true;
}

bool Script::drag(const Step& step) {
    const auto& words = step.words;
    // In "drag text A to at 5 9 2" the "to" is word 3: the start is words 1 to 2, the end words 4
    // to 6, and the last word the seconds. Without a "to" the index equals the number of words,
    // which the check below catches.
    const auto to = static_cast<std::size_t>(std::find(words.begin(), words.end(), "to") - words.begin());
    const auto seconds = number(words.back());
    if (!seconds || to + 2 >= words.size()) {
        return fail(step, "expected from where \"to\" where, and for how many seconds"), true;
    }
    const auto from = find(step, 1, to);
    // Not looked for after a failure, which would otherwise be overwritten by a second one.
    const auto end = failure_.empty() ? find(step, to + 1, words.size() - 1) : std::nullopt;
    if (!failure_.empty()) return true;
    if (!from || !end) {
        if (now_ < step.time + late_ + patience) return false;
        return fail(step, "it is not there"), true;
    }
    if (stage().isTooEarly(*from)) return false;
    // The step is done once the touch has begun; moveDrag() sends the rest in later frames, and no
    // other step starts until it resets drag_.
    drag_ = Drag{*from, *end, *seconds, 0};
    stage().touch(0, Touch::Phase::began, drag_->from);
    return true;
}

bool Script::waitFor(const Step& step) {
    const auto seconds = number(step.words.back());
    if (!seconds) return fail(step, "expected how many seconds to wait at most"), true;
    const auto point = find(step, 1, step.words.size() - 1);
    // Being found is enough here, even outside the screen.
    if (point || !failure_.empty()) return true;
    if (now_ < step.time + late_ + *seconds) return false;
    fail(step, "it has not come");
    return true;
}

// Whoever is led by the hand taps about once a second.
bool Script::follow(const Step& step) {
    const auto& words = step.words;
    const auto until =
        static_cast<std::size_t>(std::find(words.begin(), words.end(), "until") - words.begin());
    const auto seconds = number(words.back());
    if (!seconds || until + 2 >= words.size())
        return fail(step, "expected what to tap, \"until\" what shows, and for how many seconds at most"),
               true;
    // Asked before the limit, so what shows at the last moment still counts.
    if (find(step, until + 1, words.size() - 1) || !failure_.empty()) return true;
    // late_ grows while the finger is down, so the time spent on taps doesn't use up the limit.
    if (now_ >= step.time + late_ + *seconds) return fail(step, "it has not come"), true;
    if (now_ < nextTap_) return false;
    const auto point = find(step, 1, until);
    if (isOnScreen(point) && stage().isTooEarly(*point)) return false;
    // Set even if there was nothing to tap: the thing to tap is then looked for again after a
    // second, while the end is still checked at each look.
    nextTap_ = now_ + 1;
    if (isOnScreen(point)) finger_.tap(*point);
    return false;
}

bool Script::pressKey(const Step& step) {
    static const std::map<std::string, Keyboard::Key> keys = {
        {"enter", Keyboard::Key::enter}, {"tab", Keyboard::Key::next}, {"all", Keyboard::Key::selectAll}};
    const std::string& name = step.words[1];
    if (const auto key = keys.find(name); key != keys.end()) {
        keyboard().pressed(key->second);
    } else if (name == "back" || (name == "escape" && !closeFrontWindow())) {
        // For "escape" this is reached only when closeFrontWindow() returned false.
        engine().backKey();
    } else if (name != "escape") {
        fail(step, "there is no key \"" + name + "\"");
    }
    return true;
}

void Script::moveDrag(double seconds) {
    drag_->elapsed += seconds;
    // A drag of no seconds goes to its end at once, without a division by zero. The part stops at
    // exactly 1, which is what lets the touch end below.
    const double part = drag_->seconds > 0 ? std::min(drag_->elapsed / drag_->seconds, 1.0) : 1;
    // A hand that wants to get somewhere throws nothing: it slows down.
    const Point at = drag_->from + (drag_->to - drag_->from) * eased(Ease::sineOut, static_cast<float>(part));
    stage().touch(0, Touch::Phase::moved, at);
    if (part < 1) return;
    stage().touch(0, Touch::Phase::ended, at);
    drag_.reset();
}

void Script::fail(const Step& step, const std::string& why) {
    failure_ = "line " + std::to_string(step.line) + ", \"" + joined(step.words, 0, step.words.size()) +
               "\": " + why;
}

}  // namespace engine

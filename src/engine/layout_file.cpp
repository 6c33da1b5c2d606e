/*
 * Turns the text of a layout into a tree of elements with its styles and patterns already filled
 * in. `read` splits each line into words, makes an element of them and nests the elements by
 * indent; the root is expanded only after that, when the styles and patterns of the whole file are
 * known. Expansion works on copies, so a stored pattern stays as it was written and can be used
 * again with other parameters. Trouble goes to `complain` with a line number, and the work goes on
 * with what is left.
 */
#include "engine/layout_file.h"

#include <algorithm>
#include <charconv>
#include <set>
#include <utility>

namespace engine {

namespace {

// Patterns may use each other, but not without end; nor may a broken file nest or grow without end.
constexpr int deepest = 40, most_elements = 20'000;

// Any of these after the kind is taken as a switch, so none of them can be the name of an element.
const std::set<std::string, std::less<>> switches = {"hidden",   "seldom",   "touch", "through", "clip",
                                                     "fill",     "gray",     "flip",  "secret",  "wrap",
                                                     "selected", "disabled", "enter"};

struct Line {
    int number;
    std::size_t indent;
    LayoutElement element;
};

// "a b=1 c="two words"" in its three parts.
std::vector<std::string> split(std::string_view line) {
    std::vector<std::string> words;
    std::string word;
    // `any` tells that a word has begun, even an empty one: `""` gives an empty word, while
    // several spaces in a row give none.
    bool quoted = false, any = false;
    for (char c : line) {
        if (c == '"') {
            quoted = !quoted;
            any = true;
        } else if (c == ' ' && !quoted) {
            if (any) words.push_back(std::exchange(word, {}));
            any = false;
        } else if (c == '#' && !quoted && !any) {
            // Only at the beginning of a word does this start a remark, so `color=#1b7434` keeps
            // its value.
            break;
        } else {
            word += c;
            any = true;
        }
    }
    if (any) words.push_back(word);
    return words;
}

// Needs at least one word, the kind. `define window text` gives the kind `define`, the name
// `window` and an attribute `text` with an empty value, which is a parameter without a default.
LayoutElement toElement(const std::vector<std::string>& words, int line,
                        const LayoutFile::Complain& complain) {
    LayoutElement element{words[0], {}, {}, {}, line};
    for (std::size_t i = 1; i < words.size(); ++i) {
        const auto equals = words[i].find('=');
        if (equals != std::string::npos) {
            element.attributes[words[i].substr(0, equals)] = words[i].substr(equals + 1);
        } else if (element.name.empty() && !switches.contains(words[i])) {
            element.name = words[i];
        } else if (switches.contains(words[i]) || words[0] == "define") {
            element.attributes[words[i]] = "";
        } else {
            complain(line, "expected an attribute or a switch, found \"" + words[i] + "\"");
        }
    }
    return element;
}

// The line at `next` with everything that is indented below it.
LayoutElement gather(std::vector<Line>& lines, std::size_t& next, int depth,
                     const LayoutFile::Complain& complain) {
    // All levels of the recursion share `next`: each takes its own line and the deeper ones after
    // it, and leaves the first other line to its caller. With indents of 0, 2, 4 and 2, the first
    // line gets two children and the second line gets one.
    const std::size_t indent = lines[next].indent;
    LayoutElement element = std::move(lines[next++].element);
    while (next < lines.size() && lines[next].indent > indent) {
        if (depth >= deepest) {
            complain(lines[next].number, "nested too deep");
            // This ends the loops of all callers too, so the rest of the file is dropped after a
            // single complaint.
            next = lines.size();
            break;
        }
        element.children.push_back(gather(lines, next, depth + 1, complain));
    }
    return element;
}

// Replaces whole values only: with `text` as 600100, `$text` becomes `600100`, but `a$text` stays
// as it is. What was put in isn't searched for parameters again.
void replaceParameters(LayoutElement& element, const decltype(element.attributes)& parameters) {
    for (auto entry = element.attributes.begin(); entry != element.attributes.end();) {
        std::string& value = entry->second;
        const auto found = value.starts_with('$') ? parameters.find(value.substr(1)) : parameters.end();
        // A parameter that nobody gave takes its attribute with it.
        if (value.starts_with('$') && (found == parameters.end() || found->second.empty())) {
            entry = element.attributes.erase(entry);
            continue;
        }
        if (found != parameters.end()) value = found->second;
        ++entry;
    }
    for (auto& child : element.children) replaceParameters(child, parameters);
}

// Fills just the first slot, searching depth first. The insertion makes `child` invalid, so the
// search has to end there.
bool fillSlot(LayoutElement& element, const std::vector<LayoutElement>& content) {
    for (auto child = element.children.begin(); child != element.children.end(); ++child) {
        if (child->kind == "slot") {
            child = element.children.erase(child);
            element.children.insert(child, content.begin(), content.end());
            return true;
        }
        if (fillSlot(*child, content)) return true;
    }
    return false;
}

}  // namespace

std::optional<Color> toColor(std::string_view words) {
    std::uint32_t bits = 0;
    const char* const end = words.data() + words.size();
    const bool whole = (words.size() == 7 || words.size() == 9) && words[0] == '#' &&
                       std::from_chars(words.data() + 1, end, bits, 16).ptr == end;
    if (!whole) return std::nullopt;
    // Six digits get a full alpha: `#1b7434` becomes 0x1b7434ff, which gives the bytes 27, 116, 52
    // and 255.
    if (words.size() == 7) bits = bits << 8 | 0xff;
    const auto byte = [bits](int shift) { return static_cast<std::uint8_t>(bits >> shift); };
    return Color{byte(24), byte(16), byte(8), byte(0)};
}

std::string LayoutElement::get(std::string_view attribute) const {
    const auto found = attributes.find(attribute);
    return found == attributes.end() ? std::string() : found->second;
}

LayoutFile LayoutFile::read(std::string_view text, const LayoutFile* known, const Complain& complain) {
    std::vector<Line> lines;
    int number = 0;
    while (!text.empty()) {
        const auto end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        ++number;
        // Also cuts off the "\r" of Windows line ends. On a blank line the search gives npos, and
        // npos + 1 is 0, so nothing is left.
        const auto words = split(line.substr(0, line.find_last_not_of(" \r") + 1));
        if (!words.empty())
            lines.push_back({number, line.find_first_not_of(' '), toElement(words, number, complain)});
    }

    LayoutFile file;
    file.known_ = known;
    for (std::size_t next = 0; next < lines.size();) {
        const int line = lines[next].number;
        LayoutElement element = gather(lines, next, 0, complain);
        if (element.kind == "style") {
            file.styles_[element.name] = std::move(element);
        } else if (element.kind == "define") {
            // Expansion takes the first child without asking, so a pattern that has none must not
            // be stored.
            if (element.children.size() != 1) {
                complain(line, "expected one element below \"define " + element.name + "\"");
            } else {
                file.patterns_[element.name] = std::move(element);
            }
        } else if (file.root_) {
            complain(line, "expected one element at the edge, found \"" + element.kind + "\" as well");
        } else {
            file.root_ = std::move(element);
        }
    }
    // Has to wait for the end of the file, since a style or pattern may stand below the element
    // that uses it.
    if (file.root_) file.root_ = file.expanded(*file.root_, complain);
    return file;
}

// `kind` chooses between `styles_` and `patterns_`. The file's own come first, so it can replace
// one of the kit's by using the same name.
const LayoutElement* LayoutFile::find(Elements LayoutFile::*kind, const std::string& name) const {
    const auto found = (this->*kind).find(name);
    if (found != (this->*kind).end()) return &found->second;
    return known_ ? known_->find(kind, name) : nullptr;
}

const LayoutElement* LayoutFile::pattern(const std::string& name, const Complain& complain) const {
    const LayoutElement* const pattern = find(&LayoutFile::patterns_, name);
    if (!pattern) return nullptr;
    const auto known = made_.find(name);
    if (known != made_.end()) return &known->second;
    // Expands an element that has nothing but the pattern's name, so parameters keep their
    // defaults. Entries of a map don't move, so pointers given out earlier stay good when others
    // are added.
    return &made_.emplace(name, expanded({name, {}, {}, {}, pattern->line}, complain)).first->second;
}

std::vector<std::string> LayoutFile::patternNames() const {
    std::vector<std::string> names;
    for (const auto& [name, pattern] : patterns_) names.push_back(name);
    return names;
}

std::string LayoutFile::ofStyle(const std::string& style, const std::string& attribute) const {
    const LayoutElement* const found = find(&LayoutFile::styles_, style);
    return found ? found->get(attribute) : std::string();
}

LayoutElement LayoutFile::expanded(const LayoutElement& element, const Complain& complain) const {
    Room room{complain, most_elements};
    return expanded(element, 0, room);
}

// What has no end is told once, and nothing more is made of the file.
LayoutElement LayoutFile::expanded(const LayoutElement& element, int depth, Room& room) const {
    if (depth > deepest || room.left <= 0) {
        // The first complaint sets `left` to -1, so all branches that are still open end quietly,
        // each in an empty panel.
        if (std::exchange(room.left, -1) >= 0)
            room.complain(element.line, "expected an end, found what uses itself, or far too much else");
        return {"panel", {}, {}, {}, element.line};
    }
    --room.left;
    LayoutElement result = element;
    if (const std::string style = element.get("style"); !style.empty()) {
        if (const LayoutElement* const found = find(&LayoutFile::styles_, style)) {
            // What stands on the line itself wins.
            result.attributes.insert(found->attributes.begin(), found->attributes.end());
        } else {
            room.complain(element.line, "there is no style \"" + style + "\"");
        }
        // The element's own `style` kept the insertion above from bringing in another, so styles
        // don't build on each other.
        result.attributes.erase("style");
    }
    // A style may name another's colour in its turn.
    for (const char* const kind : {"color", "rim"}) {
        // Two rounds go from the named style to the one that its colour names, and no further, so
        // styles that name each other come to an end.
        for (int named = 0; named < 2 && result.has(kind); ++named) {
            std::string& color = result.attributes[kind];
            if (const std::string meant = ofStyle(color, kind); !meant.empty()) color = meant;
        }
    }

    const LayoutElement* const pattern = find(&LayoutFile::patterns_, element.kind);
    if (!pattern) {
        for (auto& child : result.children) child = expanded(child, depth + 1, room);
        return result;
    }

    auto parameters = pattern->attributes;
    LayoutElement root = pattern->children.front();
    decltype(parameters) own;
    // The style of the using line has been added by now, so it can give parameters as well.
    for (const auto& [name, value] : result.attributes) {
        (parameters.contains(name) ? parameters : own)[name] = value;
    }
    // Must come before the using line's attributes and children are put in: a "$" in those is no
    // parameter of this pattern.
    replaceParameters(root, parameters);
    for (const auto& [name, value] : own) root.attributes[name] = value;
    if (!result.name.empty()) root.name = result.name;
    root.line = element.line;
    if (!fillSlot(root, result.children)) {
        root.children.insert(root.children.end(), result.children.begin(), result.children.end());
    }
    // The root may be a pattern in its turn, and its children are still unexpanded; this call sees
    // to both. The growing depth stops a pattern that uses itself.
    return expanded(root, depth + 1, room);
}

}  // namespace engine

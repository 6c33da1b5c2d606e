#include "engine/layout.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <optional>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/image_cache.h"
#include "engine/kit.h"
#include "engine/log.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"

namespace engine {

namespace {

// Reads the attributes of one line. What nobody has read in the end is a mistake in the file.
class Attributes {
 public:
    Attributes(const LayoutElement& element, const LayoutFile::Complain& complain)
        : element_(element), complain_(complain) {}

    // Each getter comes through here, which marks the attribute as read by the address of its key
    // in the map. finish() looks for the same address, so the element must not change meanwhile.
    bool has(std::string_view name) {
        const auto found = element_.attributes.find(name);
        if (found == element_.attributes.end()) return false;
        read_.push_back(&found->first);
        return true;
    }
    std::string text(std::string_view name, std::string_view fallback = {}) {
        return has(name) ? element_.get(name) : std::string(fallback);
    }
    float number(std::string_view name, float fallback = 0) {
        return has(name) ? toNumber(element_.get(name), "a number") : fallback;
    }
    int integer(std::string_view name, int fallback = 0) {
        return static_cast<int>(number(name, static_cast<float>(fallback)));
    }
    // "10,4": as many numbers as stand there.
    std::vector<float> numbers(std::string_view name, char separator = ',') {
        std::vector<float> all;
        const std::string value = text(name);
        // "10,4" gives 10, then 4; "10," gives just 10, since nothing is left after the comma. In
        // "10,,4" the empty piece is complained about and counts as 0. `rest` looks into `value`,
        // which therefore has to be kept in a variable.
        for (std::string_view rest = value; !rest.empty();) {
            const auto end = std::min(rest.find(separator), rest.size());
            all.push_back(toNumber(rest.substr(0, end), "numbers"));
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        return all;
    }
    Color color(std::string_view name, Color fallback) {
        const std::string value = text(name);
        if (value.empty()) return fallback;
        const auto color = toColor(value);
        if (!color) complain("a colour such as #43405e, or a style that has one", value);
        return color.value_or(fallback);
    }
    template <class Choice>
    Choice choice(std::string_view name, const std::map<std::string, Choice>& choices, Choice fallback) {
        const std::string value = text(name);
        if (value.empty()) return fallback;
        const auto found = choices.find(value);
        if (found != choices.end()) return found->second;
        std::string expected;
        for (const auto& [word, meaning] : choices) expected += (expected.empty() ? "" : ", ") + word;
        return complain("one of " + expected, value), fallback;
    }
    // The whole text must be a number: "12px" is complained about and still gives 12, "wide" gives
    // 0. The getter's fallback serves only an absent attribute. A plus is cut off first because
    // std::from_chars doesn't take one.
    float toNumber(std::string_view value, const std::string& expected) {
        float result = 0;
        if (value.starts_with('+')) value.remove_prefix(1);
        const auto end = std::from_chars(value.data(), value.data() + value.size(), result);
        if (end.ptr != value.data() + value.size() || value.empty()) complain(expected, std::string(value));
        return result;
    }
    void complain(const std::string& expected, const std::string& found) {
        complain_(element_.line, "expected " + expected + ", found \"" + found + "\"");
    }
    // To be called when the attributes have all been asked for: one that is read later would be
    // reported as unknown.
    void finish() {
        for (const auto& [name, value] : element_.attributes) {
            if (std::ranges::find(read_, &name) == read_.end())
                complain_(element_.line, "\"" + element_.kind + "\" has no \"" + name + "\"");
        }
    }

 private:
    const LayoutElement& element_;
    const LayoutFile::Complain& complain_;
    std::vector<const std::string*> read_;
};

// "kit/bar_track" becomes "kit/bar_track.png". An empty name, one that starts with '#' and one
// with a dot somewhere stay as they are.
std::string pictureName(std::string name) {
    if (!name.empty() && name[0] != '#' && name.find('.') == std::string::npos) name += ".png";
    return name;
}

std::string words(Attributes& a) {
    // Both are read before the choice, so that a sample isn't reported as unknown where it goes
    // unused.
    const std::string text = a.text("text"), sample = a.text("sample");
    if (text.empty()) return engine().samples ? sample : "";
    int id = 0;
    const auto end = std::from_chars(text.data(), text.data() + text.size(), id);
    // Six characters that are a number as a whole, such as "100234", are looked up as the id of a
    // text; "12" or "100234 gold" stand as written, and so does an id while the engine has no
    // texts.
    const bool isId = end.ptr == text.data() + text.size() && text.size() == 6;
    return isId && engine().texts ? engine().texts(id) : text;
}

TextStyle textStyle(Attributes& a, Color color) {
    TextStyle style;
    style.font = a.text("face");
    style.size = a.number("font", 18);
    style.color = a.color("color", color);
    style.outline = a.number("outline", a.has("rim") ? 2 : 0);
    style.outlineColor = a.color("rim", style.outlineColor);
    style.lineHeight = a.number("leading");
    static const std::map<std::string, Align> aligns = {
        {"left", Align::left}, {"center", Align::center}, {"right", Align::right}};
    style.align = a.choice("align", aligns, Align::left);
    return style;
}

// A size of "120x40" gives both sides, and width or height then replaces its own: with a width of
// 200 it is 200 by 40. A side that isn't given comes from the fallback.
Size sizeOf(Attributes& a, Size fallback) {
    Size size = fallback;
    if (const auto both = a.numbers("size", 'x'); both.size() == 2) size = {both[0], both[1]};
    return {a.number("width", size.width), a.number("height", size.height)};
}

// --- One function for each kind of widget

Panel::Arrangement arrangement(Attributes& a, Panel::Kind kind) {
    using Align = Panel::Align;
    static const std::map<std::string, Align> aligns = {
        {"start", Align::start}, {"middle", Align::middle}, {"end", Align::end}, {"stretch", Align::stretch}};
    Panel::Arrangement result;
    result.kind = kind;
    result.gap = a.number("gap");
    result.padding = a.number("pad");
    result.align = a.choice("align", aligns, Align::middle);
    result.along = a.choice("along", aligns, Align::start);
    result.columns = a.integer("columns", 1);
    // -1 marks a side that isn't given and leaves it unset in the result, while 0 counts as a
    // size. makeButton relies on the difference.
    const Size size = sizeOf(a, {-1, -1});
    if (size.width >= 0) result.width = size.width;
    if (size.height >= 0) result.height = size.height;
    return result;
}

template <Panel::Kind kind>
NodePtr makePanel(Attributes& a) {
    auto panel = make<Panel>(arrangement(a, kind));
    if (const std::string image = pictureName(a.text("image")); !image.empty()) {
        Node& background = panel->add<NineSlice>(image, kit().borders(image), Size{});
        background.setZ(-1);
        panel->setBackground(background);
    }
    // Flags such as this one count by being there, whatever their value.
    panel->setClipping(a.has("clip"));
    return panel;
}

NodePtr makeImage(Attributes& a) {
    const std::string image = pictureName(a.text("image"));
    const bool gray = a.has("gray");
    // A picture with borders in the kit is stretched to the size given, or else keeps its own;
    // another one gets the size as its room, 0 by 0 if none is given.
    if (kit().stretches(image)) {
        auto sprite = make<NineSlice>(image, kit().borders(image), sizeOf(a, images().get(image)->size()));
        sprite->setGray(gray);
        return sprite;
    }
    auto sprite = image.empty() ? make<Sprite>() : make<Sprite>(image);
    sprite->setGray(gray);
    sprite->setRoom(sizeOf(a, {0, 0}));
    return sprite;
}

NodePtr makeLabel(Attributes& a) {
    const TextStyle style = textStyle(a, kit().ink("plain"));
    const Size size = sizeOf(a, {0, 0});
    const bool wraps = a.has("wrap");
    // With wrap, a size of 200x40 is passed on as it is. Without it the label gets 0 by 40, and
    // 200 becomes the limit for its widest line.
    auto label = make<Label>(words(a), style, wraps ? size : Size{0, size.height});
    if (!wraps && size.width > 0) label->setWidestLine(size.width);
    return label;
}

NodePtr makeButton(Attributes& a) {
    Button::Skins skins = Button::skinsOf(pictureName(a.text("image")));
    if (a.has("pressed")) skins.pressed = Button::skinOf(pictureName(a.text("pressed")));
    if (a.has("off")) skins.disabled = Button::skinOf(pictureName(a.text("off")));
    skins.sink = a.number("sink", 4);
    auto button = make<Button>(std::move(skins));
    const Size size = sizeOf(a, button->size());
    // Reads the size a second time, now to learn whether a width was given at all.
    Panel::Arrangement inside = arrangement(a, Panel::Kind::spots);
    button->setArrangement(inside);
    button->setSize(size);
    // As wide as what stands on it.
    if (inside.padding > 0 && !inside.width) {
        // The width stays unset, but the height is fixed all the same: the one given, or else the
        // button's own.
        inside.height = size.height;
        button->setArrangement(inside);
    }

    const TextStyle style = textStyle(a, {255, 255, 255, 255});
    button->setTextStyle(style, a.number("margin", 12), a.number("lift", 3));
    if (const std::string text = words(a); !text.empty()) button->setText(text);
    button->setEnabled(!a.has("disabled"));
    button->setTakesEnter(a.has("enter"));
    return button;
}

NodePtr makeCheckBox(Attributes& a) {
    auto box = make<CheckBox>(pictureName(a.text("on", "kit/check_on")),
                              pictureName(a.text("image", "kit/check_off")));
    box->setSelected(a.has("selected"));
    return box;
}

NodePtr makeField(Attributes& a) {
    auto field = make<TextField>(sizeOf(a, {240, 44}));
    TextStyle style = textStyle(a, kit().ink("plain"));
    field->setStyle(style);
    field->setPlaceholder(words(a));
    field->setMaxLength(a.integer("max"));
    field->setSecret(a.has("secret"));
    field->setWraps(a.has("wrap"));
    return field;
}

NodePtr makeBar(Attributes& a) {
    auto bar = make<Bar>(pictureName(a.text("track", "kit/bar_track")),
                         pictureName(a.text("image", "kit/bar_green")), sizeOf(a, {120, 16}));
    bar->setPercent(a.number("percent"));
    return bar;
}

NodePtr makeRadial(Attributes& a) {
    auto radial = make<Meter>(pictureName(a.text("image")), Meter::Kind::radial);
    radial->setPercent(a.number("percent"));
    return radial;
}

const std::map<std::string, ScrollArea::Direction> directions = {
    {"down", ScrollArea::Direction::vertical},
    {"right", ScrollArea::Direction::horizontal},
    {"both", ScrollArea::Direction::both},
};

NodePtr makeList(Attributes& a) {
    auto list = make<List>(a.choice("way", directions, ScrollArea::Direction::vertical), a.number("gap", 8));
    // Taken over from the list, which was given its direction and gap above, and changed only in
    // part.
    Panel::Arrangement inside = list->content().arrangement();
    if (const int columns = a.integer("columns", 1); columns > 1) {
        inside.kind = Panel::Kind::grid;
        inside.columns = columns;
    }
    inside.padding = a.number("pad");
    list->content().setArrangement(inside);
    list->setSize(sizeOf(a, {200, 200}));
    return list;
}

NodePtr makePages(Attributes& a) {
    auto pages = make<PageView>();
    pages->setSize(sizeOf(a, {200, 200}));
    return pages;
}

NodePtr makeCards(Attributes& a) {
    auto cards = make<UIPageView>();
    Panel::Arrangement inside = cards->content().arrangement();
    inside.gap = a.number("gap");
    inside.padding = a.number("pad");
    cards->content().setArrangement(inside);
    cards->setSize(sizeOf(a, {400, 200}));
    return cards;
}

NodePtr makeColor(Attributes& a) {
    auto layer = make<ColorLayer>(a.color("color", {0, 0, 0, 255}), sizeOf(a, {0, 0}));
    layer->setPlacedByCorner(false);
    return layer;
}

using Maker = NodePtr (*)(Attributes&);
const std::map<std::string, Maker> makers = {
    {"panel", makePanel<Panel::Kind::spots>},
    {"row", makePanel<Panel::Kind::row>},
    {"column", makePanel<Panel::Kind::column>},
    {"grid", makePanel<Panel::Kind::grid>},
    {"image", makeImage},
    {"label", makeLabel},
    {"button", makeButton},
    {"check", makeCheckBox},
    {"field", makeField},
    {"bar", makeBar},
    {"radial", makeRadial},
    {"list", makeList},
    {"pages", makePages},
    {"cards", makeCards},
    {"color", makeColor},
};

// --- What all kinds share

// "right-10" stands 10 to the left of the right edge, "40" from the left or lower one.
void readEdge(Attributes& a, std::string_view value, Spot::Edge& edge, float& offset) {
    static const std::map<std::string, Spot::Edge, std::less<>> edges = {
        {"left", Spot::Edge::low},      {"bottom", Spot::Edge::low}, {"center", Spot::Edge::middle},
        {"middle", Spot::Edge::middle}, {"right", Spot::Edge::high}, {"top", Spot::Edge::high},
    };
    // The word ends at the first sign or digit: "right-10" gives "right" and -10, "center" gives
    // the offset 0, and "40" has an empty word, which means the low edge and isn't complained
    // about.
    const auto word = std::min(value.find_first_of("+-0123456789"), value.size());
    const auto found = edges.find(value.substr(0, word));
    edge = found == edges.end() ? Spot::Edge::low : found->second;
    if (found == edges.end() && word > 0)
        a.complain("left, center, right, bottom, middle, top or a number", std::string(value));
    offset = word < value.size() ? a.toNumber(value.substr(word), "a distance") : 0;
}

Spot readSpot(Attributes& a) {
    Spot spot;
    if (const std::string at = a.text("at"); !at.empty()) {
        // In "right-10,top-20" the part before the comma is horizontal, the other vertical.
        // Without a comma the vertical edge and offset stay at their defaults.
        const auto comma = std::min(at.find(','), at.size());
        readEdge(a, std::string_view(at).substr(0, comma), spot.horizontal, spot.offset.x);
        if (comma < at.size())
            readEdge(a, std::string_view(at).substr(comma + 1), spot.vertical, spot.offset.y);
    }
    spot.grow = a.number("grow");
    spot.fill = a.has("fill");
    spot.inset = a.number("inset");
    return spot;
}

// A text that grows later grows away from the edge at which it stands.
Point anchorFor(const Spot& spot) {
    // Needs the edges to count low, middle and high as 0, 1 and 2, which gives 0, 0.5 and 1. A
    // label at "right" thus has its anchor on its right side.
    const auto at = [](Spot::Edge edge) { return static_cast<float>(edge) / 2; };
    return {at(spot.horizontal), at(spot.vertical)};
}

// Runs after the maker, so what is set here without a condition replaces the maker's choice.
// Scale, tint and the touch settings are changed only where the line names them, and z falls back
// to the node's own.
void readCommon(Attributes& a, Node& node) {
    node.setTag(a.integer("tag"));
    node.setZ(a.integer("z", node.z()));
    node.setVisible(!a.has("hidden"));
    if (a.has("scale")) node.setScale(a.number("scale"));
    node.setRotation(a.number("turn"));
    node.setOpacity(a.number("opacity", 255));
    node.setOpacityPassedOn(true);
    node.setFlipped(a.has("flip"));
    if (a.has("tint")) node.setTint(a.color("tint", {}));
    if (a.has("touch")) node.setTouchEnabled(true);
    if (a.has("through")) node.setSwallowsTouches(false);
}

void build(const LayoutElement& element, Node& parent, const LayoutFile::Complain& complain);

void buildChildren(const LayoutElement& element, Node& node, const LayoutFile::Complain& complain) {
    auto* area = dynamic_cast<ScrollArea*>(&node);
    Node& inside = area ? static_cast<Node&>(area->content()) : node;
    for (const auto& child : element.children) build(child, inside, complain);
    // Waits until the children are all in the content, since they are what is arranged.
    if (area) area->arrange();
}

// `spot` is passed out because it concerns the node's place in its parent, which the caller knows.
// Null for an unknown kind, whose children are then skipped as well.
NodePtr makeNode(const LayoutElement& element, Spot& spot, const LayoutFile::Complain& complain) {
    const auto maker = makers.find(element.kind);
    if (maker == makers.end()) {
        complain(element.line, "there is no widget \"" + element.kind + "\"");
        return nullptr;
    }
    Attributes attributes(element, complain);
    // Lives until this function returns, so with "seldom" the pictures of the children, too, are
    // left unread until they are needed.
    std::optional<Unseen> pictures;
    if (attributes.has("seldom")) pictures.emplace();
    NodePtr node = maker->second(attributes);
    node->setName(element.name);
    readCommon(attributes, *node);
    spot = readSpot(attributes);
    if (element.kind == "label") node->setAnchor(anchorFor(spot));
    attributes.finish();
    buildChildren(element, *node, complain);
    return node;
}

void build(const LayoutElement& element, Node& parent, const LayoutFile::Complain& complain) {
    Spot spot;
    NodePtr made = makeNode(element, spot, complain);
    if (!made) return;
    Node& node = parent.adopt(std::move(made));
    // Spots are for panels. Under another parent the spot has been read, so that "at" isn't
    // reported as unknown, but it has no effect.
    if (auto* panel = dynamic_cast<Panel*>(&parent)) panel->setSpot(node, spot);
}

// A layout that is missing or broken is seen as such.
std::unique_ptr<Panel, Retire> makeStandIn(const std::string& file) {
    auto panel = make<Panel>(Panel::Arrangement{.padding = 20});
    panel->add<ColorLayer>(Color{239, 91, 108, 255}, Size{360, 60}).setPlacedByCorner(false);
    panel->add<Label>(file, TextStyle{.size = 16});
    return panel;
}

LayoutFile::Complain complainAbout(const std::string& file) {
    return [file](int line, const std::string& what) {
        logError(file + ":" + std::to_string(line) + ": " + what);
    };
}

}  // namespace

Panel& loadLayout(Node& parent, const std::string& file, int z) {
    const auto layout = kit().layoutOf(file);
    NodePtr root;
    Spot spot;
    if (layout && layout->root()) {
        // The temporary complainer lasts to the end of this statement, which is as long as the
        // Attributes refer to it.
        root = makeNode(*layout->root(), spot, complainAbout(file));
    }
    // A null root fails the cast too, so a missing file, a layout without a root, an unknown kind
    // and a root that isn't a panel all end here. For a missing file the kit has logged the error
    // already.
    if (!dynamic_cast<Panel*>(root.get())) {
        if (layout) logError(file + ": expected a panel, row, column, grid or window as its first element");
        root = makeStandIn(file);
    }
    auto& panel = static_cast<Panel&>(*root);
    panel.setName(file);
    parent.adopt(std::move(root), z);
    if (spot.fill) {
        // On a stage of 1280 by 720 an inset of 20 gives 1240 by 680, centred at 640, 360. Of the
        // root's spot only fill and inset are used here.
        const auto fit = [&panel, inset = spot.inset] {
            const Size size = stage().size();
            panel.setSize({size.width - 2 * inset, size.height - 2 * inset});
            panel.setPosition({size.width / 2, size.height / 2});
            panel.arrange();
        };
        fit();
        // The listener refers to the panel, so it is handed to the panel to own and doesn't
        // outlast it.
        panel.own(engine().resized.listen(fit));
    } else {
        panel.arrange();
    }
    return panel;
}

NodePtr makeFromLayout(const std::string& file, const std::string& pattern) {
    const auto layout = kit().layoutOf(file);
    const LayoutElement* const element = layout ? layout->pattern(pattern, complainAbout(file)) : nullptr;
    Spot spot;
    NodePtr made = element ? makeNode(*element, spot, complainAbout(file)) : nullptr;
    if (!made) {
        if (layout) logError(file + ": expected the pattern \"" + pattern + "\"");
        made = makeStandIn(file + " " + pattern);
    }
    made->setName(pattern);
    if (auto* panel = dynamic_cast<Panel*>(made.get())) panel->arrange();
    return made;
}

// For a root from one of the two functions above, the name is that of its file or pattern.
void reportMissing(const Node& root, const std::string& widget) {
    logError(root.name() + ": expected a widget " + widget + " of its kind, found none");
}

}  // namespace engine

/*
 * Reads the sizes and named objects of a tile map from XML and answers lookups by name.
 * readTileMap parses the text, checks the four sizes, then turns each object into a rectangle
 * whose y counts upwards and checks that too. The first failure goes through refuse, which logs
 * the reason and drops the whole map, so a caller gets a complete map or nothing.
 */
#include "engine/tilemap.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

#include "engine/log.h"

namespace engine {
namespace {

// Far beyond any map, and small enough that sizes can be multiplied.
constexpr int maximumTiles = 10'000;

std::optional<TileMap> refuse(const std::string& file, const std::string& why) {
    logError(file + " is no tile map: " + why);
    return std::nullopt;
}

// A file counts y from the top corner to an object's upper edge. Turned over here, once, for every map.
MapObject readObject(const pugi::xml_node& node, double mapHeight) {
    MapObject object;
    object.name = node.attribute("name").value();
    // Editors have written it under either name.
    object.type = node.attribute(node.attribute("type") ? "type" : "class").value();
    // A number that is missing reads as 0, so an object without width and height becomes a point,
    // which isPlace accepts.
    object.x = node.attribute("x").as_double();
    object.width = node.attribute("width").as_double();
    object.height = node.attribute("height").as_double();
    // The height must be read before this. In a map 320 points high, an object at y 64 with height
    // 32 gets 320 - 64 - 32 = 224.
    object.y = mapHeight - node.attribute("y").as_double() - object.height;
    // A value stands in the attribute or, without one, in the element's text. Of two properties
    // with one name the later wins.
    for (const auto property : node.child("properties").children("property")) {
        const auto value = property.attribute("value");
        object.properties[property.attribute("name").value()] = value ? value.value() : property.text().get();
    }
    return object;
}

bool isPlace(const MapObject& object) {
    // Not a number fails this comparison as well, and so does infinity.
    const auto finite = [](double number) { return std::abs(number) < 1e6; };
    return finite(object.x) && finite(object.y) && finite(object.width) && finite(object.height) &&
           object.width >= 0 && object.height >= 0;
}

template <class Named>
const Named* findNamed(const std::vector<Named>& all, std::string_view name) {
    // The pointer leads into the vector itself, so it holds only until that vector changes or
    // goes.
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const Named& one) { return one.name == name; });
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

const MapObject* MapGroup::find(std::string_view wanted) const {
    return findNamed(objects, wanted);
}

const MapGroup* TileMap::group(std::string_view wanted) const {
    return findNamed(groups, wanted);
}

std::optional<TileMap> readTileMap(std::string_view text, const std::string& file) {
    pugi::xml_document document;
    const auto parsed = document.load_buffer(text.data(), text.size());
    if (!parsed)
        return refuse(file, std::string(parsed.description()) + " at byte " + std::to_string(parsed.offset));
    const auto root = document.child("map");
    if (!root) return refuse(file, "it has no <map>");

    TileMap map;
    map.width = root.attribute("width").as_int();
    map.height = root.attribute("height").as_int();
    map.tileWidth = root.attribute("tilewidth").as_int();
    map.tileHeight = root.attribute("tileheight").as_int();
    // A size that is missing or no number was read as 0 and is refused here, before any object is
    // placed by the map's height.
    for (const int size : {map.width, map.height, map.tileWidth, map.tileHeight}) {
        if (size < 1 || size > maximumTiles) return refuse(file, "its sizes must be 1 to 10000");
    }
    for (const auto node : root.children("objectgroup")) {
        auto& group = map.groups.emplace_back();
        group.name = node.attribute("name").value();
        for (const auto child : node.children("object")) {
            auto object = readObject(child, double(map.height) * map.tileHeight);
            if (!isPlace(object))
                return refuse(file, "the object \"" + object.name + "\" has no sound rectangle");
            group.objects.push_back(std::move(object));
        }
    }
    return map;
}

}  // namespace engine

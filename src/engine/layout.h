#pragma once

#include <string>
#include <string_view>

#include "engine/node.h"
#include "engine/widgets/panel.h"

namespace engine {

// Makes the nodes that a layout file describes, as a child of `parent`, and gives their root. docs/layouts.md
// tells what can stand in such a file. A missing or broken one is told once, and shown as a plate with its
// name.
Panel& loadLayout(Node& parent, const std::string& file, int z = 0);

// Makes one of the patterns that the file defines, such as a row of its list.
NodePtr makeFromLayout(const std::string& file, const std::string& pattern);

// Tells which widget was missing in which layout.
void reportMissing(const Node& root, const std::string& widget);

// The widget of a layout that the program needs, by tag or by name. One that is missing is told, and stood in
// for by an unseen one, so that the rest of the window works.
template <class T, class Key>
T& widget(Node& root, const Key& key) {
    if (auto* found = dynamic_cast<T*>(root.find(key))) return *found;
    if constexpr (std::is_integral_v<Key>) {
        reportMissing(root, "with tag " + std::to_string(key));
    } else {
        reportMissing(root, "\"" + std::string(key) + "\"");
    }
    T& standIn = root.add<T>();
    standIn.setVisible(false);
    return standIn;
}

}  // namespace engine

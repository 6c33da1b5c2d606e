#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "engine/canvas.h"
#include "engine/frames.h"
#include "engine/node.h"

// People for measuring: they only walk.

inline std::vector<std::string> sheetsOfPeople() {
    std::vector<std::string> sheets;
    for (const auto* folder : {"doctor", "nurse", "cleaner", "patient"}) {
        for (const auto& file :
             std::filesystem::directory_iterator(std::string(GAME_ART "/model/") + folder)) {
            if (file.path().extension() == ".sheet")
                sheets.push_back(std::string("model/") + folder + "/" + file.path().stem().string());
        }
    }
    std::sort(sheets.begin(), sheets.end());
    return sheets;
}

inline engine::Frames animationOf(const std::string& sheet, const char* name) {
    return engine::Frames(sheet, std::filesystem::path(sheet).filename().string() + "_" + name);
}

// Draws itself, as the people in the hospital do.
class Walker : public engine::Node {
 public:
    explicit Walker(engine::Frames frames) : frames_(std::move(frames)) {}

    // To a place, in the pose of that step.
    void walk(engine::Point to, int step) {
        setPosition(to);
        frame_ = step / 5 % frames_.count();
    }
    void draw(engine::Canvas& canvas, const engine::Transform& world, float opacity) const override {
        // Who isn't on the screen needs no pictures.
        const engine::Size size = frames_.size();
        if (canvas.shows(world, {0, 0, size.width, size.height}))
            canvas.image(world, *frames_.at(frame_), {opacity});
    }

 private:
    engine::Frames frames_;
    int frame_ = 0;
};

// So many people on a node: everybody there is, and then some of them once more.
inline std::vector<Walker*> addWalkers(engine::Node& on, std::size_t count) {
    std::vector<Walker*> walkers;
    for (const char* way : {"run_a", "run_b", "idle_a", "idle_b", "work_a"}) {
        for (const std::string& sheet : sheetsOfPeople()) {
            const engine::Frames frames = animationOf(sheet, way);
            if (frames && walkers.size() < count) walkers.push_back(&on.add<Walker>(frames));
        }
    }
    return walkers;
}

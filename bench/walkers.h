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

// So many people on a node, of every kind there is; half of the kinds walk towards us and half away.
inline std::vector<Walker*> addWalkers(engine::Node& on, std::size_t count) {
    const std::vector<std::string> sheets = sheetsOfPeople();
    std::vector<Walker*> walkers;
    for (std::size_t i = 0; walkers.size() < count; ++i) {
        const std::size_t kind = i % sheets.size();
        if (const engine::Frames frames = animationOf(sheets[kind], kind % 2 ? "run_a" : "run_b"))
            walkers.push_back(&on.add<Walker>(frames));
    }
    return walkers;
}

/*
 * Checks that the art folder holds the pictures and animation frames that the shipped tables refer
 * to. The suite loads the tables once and its tests only read them. Two tests walk the parsed
 * rows: one compares the frame counts of the models with the names in their sheets, the other
 * builds picture paths out of ids and names. The third reads the raw .tsv files itself, picks
 * columns by their headings and looks the cells up among the files found in the art folder.
 * Failures are not fatal, so one run goes on through the remaining rows.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "data/characters.h"
#include "data/items.h"
#include "data/patients.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/staff.h"
#include "data/visitors.h"

namespace {

// What the tables name must have been drawn, or the player sees a plate with the name on it.
class Drawn : public testing::Test {
 protected:
    static void SetUpTestSuite() { loadTables(std::filesystem::path(GAME_RESOURCES) / "data"); }

    static void expectPicture(const std::string& name) {
        EXPECT_TRUE(std::filesystem::exists(art / (name + ".png"))) << "no picture " << name;
    }

    // The first word of a line is the frame's name; a line without a space counts whole, because
    // substr then runs to its end. A leading "res/" is cut since the path is joined to the art
    // folder. A sheet that can't be opened is reported here and gives an empty set, so the caller
    // goes on and misses its frames too.
    static std::set<std::string> framesOf(std::string sheet) {
        if (sheet.starts_with("res/")) sheet.erase(0, 4);
        std::ifstream file(art / (sheet + ".sheet"));
        EXPECT_TRUE(file) << "no sheet " << sheet;
        std::set<std::string> frames;
        for (std::string line; std::getline(file, line);) frames.insert(line.substr(0, line.find(' ')));
        return frames;
    }

    // Static, because the static helpers above use it without a test object.
    static inline const std::filesystem::path art = GAME_ART;
};

TEST_F(Drawn, EverybodyMovesAsTheTableOfModelsCounts) {
    for (const auto& model : LookRow::all()) {
        const std::string path(model.path);
        const auto frames = framesOf(path + std::string(model.file));
        const auto healed = framesOf(path + std::string(model.file_heal));
        // Frames count from 1, so a count of 12 asks for prefix_0001 to prefix_0012 and a count of
        // 0 asks for nothing. It stops at the first gap, which gives one failure for a short
        // sequence instead of one for each frame after it.
        const auto expect = [](const std::set<std::string>& sheet, const std::string& prefix, int count) {
            for (int i = 1; i <= count; ++i) {
                const std::string number = std::to_string(i);
                // Pads to four digits: 7 becomes 0007 and 12 becomes 0012. Counts have to stay
                // below 10000, as the unsigned difference would wrap with a fifth digit.
                const std::string frame = prefix + "_" + std::string(4 - number.size(), '0') + number;
                if (sheet.contains(frame)) continue;
                ADD_FAILURE() << "no frame " << frame;
                return;
            }
        };
        const std::string stem = std::string(model.action_file) + "_";
        const std::string healed_stem = std::string(model.action_file_heal) + "_";
        for (const char* side : {"_a", "_b"}) {
            const std::pair<const char*, int> actions[] = {
                {"run", model.action_run},   {"idle", model.action_idle}, {"clear", model.action_clear},
                {"work", model.action_work}, {"op", model.action_op},     {"drink", model.action_drink},
                {"die", model.action_die},   {"sit", model.action_sit},   {"jiaohua", model.action_argue}};
            for (const auto& [action, count] : actions) {
                expect(frames, stem + action + side, count);
            }
            // The healed sheet is asked for these two actions only, with the counts of the first
            // sheet.
            expect(healed, healed_stem + "run" + side, model.action_run);
            expect(healed, healed_stem + "idle" + side, model.action_idle);
        }
        // Outside the loop because these frames carry no side: the name goes straight from "cure"
        // to the number.
        expect(frames, stem + "cure", model.action_cure);
    }
}

TEST_F(Drawn, WhatTheTablesNameHasAPicture) {
    for (const auto& patient : PatientRow::all()) {
        expectPicture("model/image/patient_" + std::to_string(patient.image_id1));
        expectPicture("model/image/patient_" + std::to_string(patient.image_healed));
        expectPicture("handbook/handbook_" + std::to_string(patient.image_id1) + "_a");
    }
    // The column tp picks the word, so it has to be 1 to 3: a row with tp 2 and image 5 asks for
    // nurse_5. The empty text only fills place 0.
    constexpr const char* kinds[] = {"", "doctor", "nurse", "cleaner"};
    for (const auto& member : EmployeeRow::all()) {
        expectPicture("model/image/" + std::string(kinds[member.tp]) + "_" + std::to_string(member.image_id));
    }
    for (const auto& room : RoomTypeRow::all()) {
        expectPicture("img/build_" + std::to_string(room.id));
        expectPicture("store/store_" + std::to_string(room.id));
    }
    for (const auto& piece : GearRow::all()) {
        expectPicture("img/equip_" + std::to_string(piece.id));
    }
    for (const auto& paper : WallpaperRow::all()) {
        // The cell carries an extension, and expectPicture adds ".png" itself, so the name is cut
        // at its first dot. A name without a dot stays whole.
        expectPicture("img/" + std::string(paper.wallpaper_img.substr(0, paper.wallpaper_img.find('.'))));
    }
    for (const auto& buff : BuffRow::all()) {
        expectPicture("event/" + std::string(buff.image));
    }
    for (const auto& medal : MedalRow::all()) {
        const std::string picture(medal.image), light(medal.effect);
        expectPicture("achievement/achieve_badge/" + picture.substr(0, picture.find('.')));
        // The effect is an animation and not a single picture, so its name leads to a sheet, whose
        // first frame repeats that name.
        EXPECT_TRUE(framesOf("achievement/achieve_badge/" + light).contains(light + "_0001"));
    }
}

// A name that is put together while the game runs is found by no search of the source.
TEST_F(Drawn, EveryPictureThatATableNamesByItsFile) {
    namespace fs = std::filesystem;
    // Holds bare names without folder or extension, so a picture counts as drawn wherever it lies
    // below the art folder.
    std::set<std::string> drawn;
    for (const auto& file : fs::recursive_directory_iterator(art)) {
        drawn.insert(file.path().stem().string());
        // framesOf joins the art folder and adds ".sheet" itself, so both are taken off first:
        // art/a/b.sheet is passed as a/b.
        if (file.path().extension() == ".sheet")
            drawn.merge(framesOf((file.path().parent_path() / file.path().stem()).lexically_relative(art)));
    }
    // The whole heading has to match: "image" and "wallpaper_img" are taken, "image_id1" is not,
    // as it holds a number and not a file name.
    const std::regex names_pictures("img|image|effect|.*_(img|image)|png_name|who|what");
    // An empty cell at the very end of a line is not returned, so a row can be shorter than the
    // headings. The loop below therefore runs over the cells of the row.
    const auto cells = [](const std::string& line) {
        std::vector<std::string> cells;
        std::istringstream in(line);
        for (std::string cell; std::getline(in, cell, '\t');) cells.push_back(cell);
        return cells;
    };
    for (const auto& table : fs::directory_iterator(fs::path(GAME_RESOURCES) / "data")) {
        // It names staff and devices, which have a portrait each.
        if (table.path().extension() != ".tsv" || table.path().stem() == "adsshop") continue;
        std::ifstream file(table.path());
        std::string line;
        // The headings have to be taken off before the loop, which treats what follows as rows.
        std::getline(file, line);
        const auto columns = cells(line);
        while (std::getline(file, line)) {
            const auto row = cells(line);
            for (std::size_t i = 0; i < row.size(); ++i) {
                // A cell without a small letter, such as 0 or -1, names no file and is passed
                // over.
                const bool is_name = std::ranges::any_of(row[i], [](char c) { return c >= 'a' && c <= 'z'; });
                if (!is_name || !std::regex_match(columns[i], names_pictures)) continue;
                // Folder and extension are dropped as they were for the set, so a/b.png is looked
                // up as b.
                EXPECT_TRUE(drawn.contains(fs::path(row[i]).stem())) << table.path() << ": " << row[i];
            }
        }
    }
}

}  // namespace

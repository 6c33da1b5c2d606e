/*
 * Checks that frame puts a message's length before it, highest byte first, in two bytes for the
 * game and three for the server, and that FrameReader finds the messages again in any pieces.
 */
#include "net/frames.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

using std::string_literals::operator""s;

TEST(Frames, CarryTheirLengthAndNoMoreThanItHolds) {
    EXPECT_EQ(frame(Sender::game, "abc"), "\0\3abc"s);
    EXPECT_EQ(frame(Sender::server, "abc"), "\0\0\3abc"s);
    // The most that two bytes can tell; one more byte gives no frame.
    const std::string longest(65'535, 'x');
    EXPECT_EQ(frame(Sender::game, longest), "\xff\xff" + longest);
    EXPECT_EQ(frame(Sender::game, longest + "x"), std::nullopt);
}

TEST(Frames, AreFoundHoweverTheyArrive) {
    // The lengths are 1, 0 and 1 * 256 + 2 = 258. The last head promises two bytes that don't
    // come, so its three bytes stay waiting.
    const std::string sent = "\0\0\1a\0\0\0\0\1\2"s + std::string(258, 'b') + "\0\0\2"s;
    for (const std::size_t piece : {1, 2, 3, 7, 1000}) {
        FrameReader reader(Sender::server);
        std::vector<std::string> found;
        for (std::size_t place = 0; place < sent.size(); place += piece) {
            reader.add(std::string_view(sent).substr(place, piece));
            while (auto message = reader.next()) found.push_back(*message);
        }
        EXPECT_EQ(found, (std::vector<std::string>{"a", "", std::string(258, 'b')}));
        EXPECT_EQ(reader.waiting(), 3u);
    }
}

}  // namespace

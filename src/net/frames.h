#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// Every message travels behind its length, the high byte first: two bytes from the game, three from its
// server.
enum class Sender { game = 2, server = 3 };

// The message behind its length; nothing when it is too long for one.
std::optional<std::string> frame(Sender sender, std::string_view message);

// Finds the messages in what arrives in pieces.
class FrameReader {
 public:
    explicit FrameReader(Sender sender) : sender_(sender) {}

    void add(std::string_view bytes);
    // The oldest message that is here whole. Take them all: only then the memory of those before it is given
    // back.
    std::optional<std::string> next();
    // Bytes that wait for the rest of their message.
    std::size_t waiting() const { return bytes_.size() - taken_; }

 private:
    Sender sender_;
    std::string bytes_;
    std::size_t taken_ = 0;
};

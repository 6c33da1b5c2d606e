/*
 * Writes and reads messages behind their length; the value of Sender is the number of length
 * bytes.
 */
#include "net/frames.h"

std::optional<std::string> frame(Sender sender, std::string_view message) {
    const int length_bytes = static_cast<int>(sender);
    // With two bytes, 65535 still fits, while 65536 >> 16 is 1 and gives nothing.
    if (message.size() >> (8 * length_bytes) != 0) return std::nullopt;
    std::string framed;
    framed.reserve(length_bytes + message.size());
    for (int place = length_bytes - 1; place >= 0; --place) {
        framed += static_cast<char>(message.size() >> (8 * place) & 0xff);
    }
    return framed += message;
}

void FrameReader::add(std::string_view bytes) {
    bytes_ += bytes;
}

std::optional<std::string> FrameReader::next() {
    const std::size_t length_bytes = static_cast<std::size_t>(sender_);
    std::size_t length = 0;
    const bool has_length = waiting() >= length_bytes;
    for (std::size_t place = 0; has_length && place < length_bytes; ++place) {
        // Bytes 1 and 44 make 1 << 8 | 44 = 300. Without the cast, a byte from 128 up could be
        // negative and spoil the length.
        length = length << 8 | static_cast<unsigned char>(bytes_[taken_ + place]);
    }
    // has_length is tested first, because the unsigned subtraction would wrap round with fewer
    // bytes than a length needs.
    if (!has_length || waiting() - length_bytes < length) {
        // What was read goes only now, so that many messages in one piece are not moved many times.
        if (taken_ > 0) std::string(bytes_, taken_).swap(bytes_);
        taken_ = 0;
        return std::nullopt;
    }
    taken_ += length_bytes;
    std::string message = bytes_.substr(taken_, length);
    taken_ += length;
    return message;
}

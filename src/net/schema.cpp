/*
 * Messages become packed bytes, and bytes messages again, by the fields that a schema gives them.
 * Unpacked, a message is two records in a row: the package, with its tag and heading, then its own
 * fields. Encoding finds the message, writes both records into one string and packs it; decoding
 * unpacks, reads the package to learn which fields follow, and then reads those.
 */
#include "net/schema.h"

#include <utility>

#include "engine/files.h"
#include "framework/log.h"
#include "net/packing.h"

namespace {

constexpr std::size_t usual_size = 512;

}  // namespace

const Schema::Message* Schema::find(int tag) const {
    const auto found = by_tag_.find(tag);
    // The indexes hold positions, which stay right when the vector grows.
    return found == by_tag_.end() ? nullptr : &messages_[found->second];
}

const Schema::Message* Schema::find(std::string_view name) const {
    const auto found = by_name_.find(name);
    return found == by_name_.end() ? nullptr : &messages_[found->second];
}

std::optional<std::string> Schema::encode(int tag, const Value& fields, const Heading& heading) const {
    if (const auto* message = find(tag)) return encode(*message, fields, heading);
    logError("not sent: there is no message " + std::to_string(tag));
    return std::nullopt;
}

std::optional<std::string> Schema::encode(std::string_view name, const Value& fields,
                                          const Heading& heading) const {
    if (const auto* message = find(name)) return encode(*message, fields, heading);
    logError("not sent: there is no message " + std::string(name));
    return std::nullopt;
}

std::optional<std::string> Schema::encode(const Message& message, const Value& fields,
                                          const Heading& heading) const {
    std::string bytes;
    bytes.reserve(usual_size);
    Value package = {{"type", message.tag}};
    for (const auto& [name, value] : {std::pair("session", heading.session),
                                      {"money", heading.money},
                                      {"gems", heading.gems},
                                      {"time", heading.time}}) {
        // Zero is what a Heading starts with, so it costs no bytes: one with only session 7
        // travels as type and session.
        if (value != 0) package.set(name, value);
    }
    package_.encode(package, bytes);
    // A fault comes when the package is already in bytes, so the whole string is dropped rather
    // than packed.
    if (const auto fault = message.fields.encode(fields, bytes)) {
        logError("not sent: " + message.name + ": " + *fault);
        return std::nullopt;
    }
    return pack(bytes);
}

std::optional<Schema::Received> Schema::decode(std::string_view packed,
                                               const std::function<void(std::string_view)>& complain) const {
    const auto refuse = [&](const std::string& reason) {
        complain("received " + std::to_string(packed.size()) + " bytes that are no message: " + reason);
        return std::nullopt;
    };
    const auto unpacked = unpack(packed);
    if (!unpacked) return refuse("they end too early");
    // A view into unpacked, which has to outlive it; each decode below takes its record off the
    // front.
    std::string_view bytes = *unpacked;
    const auto package = package_.decode(bytes);
    // A tag may be 0, so what counts is whether the type is there, not its value.
    if (!package || !(*package)["type"].exists()) return refuse("they don't say which");
    const auto tag = (*package)["type"].integer();
    // Without the range check 4294967297 would shrink to 1 and find a message that nobody sent.
    const auto* message = std::in_range<int>(tag) ? find(static_cast<int>(tag)) : nullptr;
    if (!message) return refuse("there is no message " + std::to_string(tag));
    // A message without fields may come without its record.
    auto fields = bytes.empty() ? Value::table() : message->fields.decode(bytes);
    if (!fields) return refuse("the fields of " + message->name + " don't read");
    const auto number = [&](const char* name) { return (*package)[name].integer(); };
    // The message is a pointer into this schema, which must outlive what is returned.
    return Received{
        message, {number("session"), number("money"), number("gems"), number("time")}, std::move(*fields)};
}

// Goes the way of decode up to the tag, but quietly. Bytes that don't unpack or name no type are
// broken, not foreign, and give false; the fields aren't looked at.
bool Schema::isForeign(std::string_view packed) const {
    const auto unpacked = unpack(packed);
    if (!unpacked) return false;
    std::string_view bytes = *unpacked;
    const auto package = package_.decode(bytes);
    if (!package || !(*package)["type"].exists()) return false;
    const auto tag = (*package)["type"].integer();
    return std::in_range<int>(tag) && !find(static_cast<int>(tag));
}

std::optional<Schema> Schema::load(const std::filesystem::path& file) {
    if (const auto text = engine::readFile(file)) return parse(*text, file.filename().string());
    logError("cannot read " + file.string());
    return std::nullopt;
}

std::optional<Protocol> Protocol::load(const std::filesystem::path& resources) {
    // Both are read before either is checked, so faults in both files are logged in one run.
    auto c2s = Schema::load(resources / "proto/c2s.sproto");
    auto s2c = Schema::load(resources / "proto/s2c.sproto");
    if (!c2s || !s2c) return std::nullopt;
    return Protocol{std::move(*c2s), std::move(*s2c)};
}

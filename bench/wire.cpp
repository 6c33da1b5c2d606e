// How long the language of the wire takes: reading 100 KB of table-literal text must stay under 2 ms,
// encoding a request of 20 fields under 2 µs.
#include <string>

#include "figure.h"
#include "framework/serialize.h"
#include "net/schema.h"

namespace {

// A staff list, as the server sends it.
std::string staffList(std::size_t size) {
    Value staff = Value::table();
    std::string text;
    for (int member = 1; text.size() < size; ++member) {
        staff.set("m" + std::to_string(member), {{"m_id", "m" + std::to_string(member)},
                                                 {"name", "Dr. Ward"},
                                                 {"star", 12},
                                                 {"energy", 87.5},
                                                 {"salary", 1200},
                                                 {"room_id", "0"},
                                                 {"equip", Value::list({63105, 63205, 63305})}});
        // Writing out the whole list after each member would take longer and longer, so the text
        // is renewed at every 50th. The loop looks at that text, so the result has a multiple of
        // 50 members and is at least `size` long.
        if (member % 50 == 0) text = serialize(staff);
    }
    return text;
}

}  // namespace

int main(int, char**) {
    const std::string list = staffList(100'000);
    // Wrapped once out here, so that this isn't measured with the reading.
    const Value text = list;
    // Adds up sizes from both measurements, so that their results are used and the work can't be
    // left out as needless.
    std::size_t checked = 0;
    const double reading = bestOf(10, 10, [&] { checked += unserialize(text).size(); });

    // Ten strings, eight integers and two booleans make the 20 fields.
    const auto schema = Schema::parse(
        ".package { type 0 : integer session 1 : integer }\n"
        "wide 62 { request { f00 0 : string f01 1 : string f02 2 : string f03 3 : string f04 4 : string\n"
        "f05 5 : string f06 6 : string f07 7 : string f08 8 : string f09 9 : string f10 10 : integer\n"
        "f11 11 : integer f12 12 : integer f13 13 : integer f14 14 : integer f15 15 : integer f16 16 : "
        "integer\n"
        "f17 17 : integer f18 18 : boolean f19 19 : boolean } }",
        "wide");
    Value fields = Value::table();
    // Filled by declared type, before the measuring starts. The integers go from 10 * 9999 =
    // 99,990 to 17 * 9999 = 169,983, so none of them fits into 16 bits.
    for (const auto& field : schema->find(62)->fields.fields()) {
        if (field.type == FieldType::string) fields.set(field.name, "player_" + field.name);
        if (field.type == FieldType::integer) fields.set(field.name, field.number * 9999);
        if (field.type == FieldType::boolean) fields.set(field.name, true);
    }
    const double encoding =
        bestOf(10, 10'000, [&] { checked += schema->encode(62, fields, {.session = 7})->size(); });

    figure("reading 100 KB of table-literal text", reading, "ms", 2);
    // From milliseconds to microseconds: 0.0015 ms are shown as 1.5 us.
    figure("encoding a request of 20 fields", encoding * 1000, "us", 2);
    require(checked > 0, "nothing was read or encoded");
    return verdict();
}

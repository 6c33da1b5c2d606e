/*
 * Keeps one database line for each patient, so that a hospital that is built anew can be filled
 * with the same people. keep() writes a line, rows() reads the lines back as lists of text, and
 * read() turns such a list into a patient for restore(). Lines of contest patients are also copied
 * as one text into the device's store, on a timer, when the game goes to the background and when
 * the table is destroyed. restore() has to run before any such copying, because it may need the
 * copy left by the last run; the HaveComeBack record holds copying back until then.
 */
#include "app/people/patient_table.h"

#include <map>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/application.h"
#include "data/purposes.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "hospital/arrivals.h"
#include "hospital/diseases.h"

namespace {

using hospital::Hospital;
using hospital::Patient;
using hospital::Person;

std::string textOf(const std::vector<int>& rooms) {
    return serialize(Value::list(std::vector<Value>(rooms.begin(), rooms.end())));
}

// Whom a member of staff in full gear has cared for, no disease kills any more.
constexpr int cared_and_safe = 2;

// The time spent is kept in place of the moment of arrival, and in whole seconds, so a fraction of
// a second is lost with each keeping.
struct StoredPatient {
    std::string id, room;
    int model;
    Patient patient;
    hospital::Step spent;
};

// A row of the table is the list of its columns.
constexpr int columns = 24, event_column = 4;

// Columns are numbered from 0 in the order of the SELECT in rows(), while the list counts from 1:
// the model, column 2, is row[3]. A new column has to be added there, here and in the count of
// columns. Copies on a device have the same layout, so a changed order would misread them.
StoredPatient read(const Value& row) {
    const auto text = [&](int column) { return row[column + 1].text(); };
    const auto number = [&](int column) { return row[column + 1].whole(); };
    StoredPatient stored{text(0), text(1), number(2), {}, number(23) * hospital::seconds(1)};
    Patient& patient = stored.patient;
    patient.m = number(3);
    patient.event = static_cast<PatientEvent>(number(event_column));
    patient.needs = {number(5), number(6), number(7)};
    patient.p1 = number(8);
    patient.was_at_desk = number(9);
    patient.rate = number(10);
    patient.cost = number(11);
    patient.z = Land{number(12)};
    // One column holds two flags: 0 is not cared for, 1 is cared for, and 2 sets both is_cared and
    // not_dead.
    patient.is_cared = number(13) > 0;
    patient.not_dead = number(13) == cared_and_safe;
    for (const auto& [affix, level] : unserialize(text(14))) patient.affixes[affix.whole()] = level.whole();
    patient.needs_more = number(15);
    patient.needs_less = number(16);
    for (const auto& [place, room] : unserialize(text(17))) patient.rooms_done.push_back(room.whole());
    patient.has_read = number(18);
    patient.has_visited = number(19);
    patient.has_been_massaged = number(20);
    patient.has_seen_rabbit = number(21);
    patient.possessed = number(22) == hospital::ghost;
    return stored;
}

std::string traitsOf(const Patient& patient) {
    Value traits = Value::table();
    for (const auto& [affix, level] : patient.affixes) traits.set(affix, level);
    return serialize(traits);
}

// A contest goes on where the player has left it. Of those handed over, the server knows; of the day's,
// others come.
bool outlivesTheGame(PatientEvent event) {
    return !purposeOf(event).is_own;
}

// While the game loads, the device still has them from the last time.
struct HaveComeBack {
    static constexpr Reset reset = Reset::session;
    bool yes = false;
};

// The player's id is part of the key, so that two players on one device don't get each other's
// patients.
std::string keyOnDevice() {
    return app().player_id + "_patients";
}

}  // namespace

PatientTable::PatientTable()
    : database_(application().database),
      // Nobody says when a program is killed.
      saving_(engine::scheduler().every(5, [this] { keepOnDevice(); })),
      leaving_(engine::engine().toBackground.listen([this] { keepOnDevice(); })) {
    // The pair of pid and player_id is unique, and this is what lets INSERT OR REPLACE in keep()
    // rewrite a line where it would otherwise add a second one.
    database_.run(
        "CREATE TABLE IF NOT EXISTS test2 (id INTEGER PRIMARY KEY, pid TEXT, a1 INTEGER, a2 INTEGER, a3 "
        "INTEGER,"
        " z INTEGER, p1 INTEGER, m INTEGER, model INTEGER, x INTEGER, y INTEGER, rate INTEGER, event INTEGER,"
        " tm INTEGER, room_id TEXT, visitrecept INTEGER, cost INTEGER, readNum INTEGER, visit9 INTEGER,"
        " AnMo INTEGER, futi INTEGER, rabbitNum INTEGER, cared INTEGER, player_id TEXT,"
        " affixes TEXT, vod_add INTEGER, vod_reduce INTEGER, rooms_done TEXT, UNIQUE (pid, "
        "player_id))");
}

PatientTable::~PatientTable() {
    keepOnDevice();
}

void PatientTable::keepOnDevice() const {
    // Before restore() the table may still be empty, and going on would remove the very copy that
    // restore() is about to read.
    if (!app().record<HaveComeBack>().yes) return;
    engine::Store& store = engine::store();
    std::vector<Value> left = rows(outlivesTheGame);
    if (!left.empty() && !app().starts_over) {
        store.setText(keyOnDevice(), serialize(Value::list(std::move(left))));
    } else if (store.has(keyOnDevice())) {
        // Without this, contest patients who have left since the last copy would come back at the
        // next start. If there is no copy either, nothing has changed and the flush is left out.
        store.remove(keyOnDevice());
    } else {
        return;
    }
    store.flushBeside();
}

std::vector<Value> PatientTable::rows(bool (*is_meant)(PatientEvent)) const {
    std::vector<Value> all;
    database_.each(
        "SELECT pid, room_id, model, m, event, a1, a2, a3, p1, visitrecept, rate, cost, z, cared, affixes, "
        "vod_add,"
        " vod_reduce, rooms_done, readNum, visit9, AnMo, rabbitNum, futi, tm"
        " FROM test2 WHERE player_id = ? ORDER BY id",
        {app().player_id}, [&](const LocalDatabase::Row& row) {
            // The database row counts its columns from 0, so the number is used as it is, without
            // the 1 that read() adds.
            if (!is_meant(static_cast<PatientEvent>(row.integer(event_column)))) return;
            std::vector<Value> cells;
            for (int column = 0; column < columns; ++column) cells.emplace_back(row.text(column));
            all.push_back(Value::list(std::move(cells)));
        });
    return all;
}

// If the person is no longer in the hospital, nothing is written and an older line stays as it
// was; forget() is what removes it. An empty room is stored as "0", and restore() hands that text
// on unchanged.
void PatientTable::keep(const Hospital& hospital, hospital::Id who, const std::string& id,
                        const std::string& room) {
    const Person* const person = hospital.people.find(who);
    if (!person) return;
    const Patient& patient = hospital.patient(who);
    const Tile tile = person->walker.floor ? Tile{} : person->walker.tile;
    const std::string traits = traitsOf(patient);
    database_.run(
        "INSERT OR REPLACE INTO test2 (pid, player_id, a1, a2, a3, z, p1, m, model, x, y, rate, event, tm, "
        "room_id,"
        " visitrecept, cost, readNum, visit9, AnMo, futi, rabbitNum, cared, affixes, vod_add, vod_reduce, "
        "rooms_done)"
        " VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {id,
         app().player_id,
         patient.needs.mood,
         patient.needs.warmth,
         patient.needs.drink,
         static_cast<int>(patient.z),
         patient.p1,
         patient.m,
         person->model,
         tile.x,
         tile.y,
         patient.rate,
         static_cast<int>(patient.event),
         timeSpent(hospital, patient) / hospital::seconds(1),
         room.empty() ? "0" : room,
         patient.was_at_desk,
         patient.cost,
         patient.has_read,
         patient.has_visited,
         patient.has_been_massaged,
         patient.possessed ? static_cast<int>(hospital::ghost) : -1,
         patient.has_seen_rabbit,
         patient.not_dead ? cared_and_safe : static_cast<int>(patient.is_cared),
         traits,
         patient.needs_more,
         patient.needs_less,
         textOf(patient.rooms_done)});
}

// The copy on the device isn't touched here; it follows at the next keepOnDevice().
void PatientTable::forget(const std::string& id) {
    database_.run("DELETE FROM test2 WHERE pid = ? AND player_id = ?", {id, app().player_id});
}

void PatientTable::forgetAll() {
    database_.run("DELETE FROM test2 WHERE player_id = ?", {app().player_id});
}

void PatientTable::restore(Hospital& hospital, const Restored& restored) {
    // Who begins anew has nobody.
    if (app().starts_over) forgetAll();
    // All lines are read before the loop, since keep() rewrites them while it runs.
    std::vector<Value> all = rows([](PatientEvent) { return true; });
    // The program has just begun.
    if (all.empty() && !app().starts_over) {
        // The device's copy counts only if the table has no line for this player. After a mere
        // reload the lines in the table are newer, and they include the patients who aren't of a
        // contest.
        for (const auto& [place, row] : unserialize(engine::store().text(keyOnDevice()))) all.push_back(row);
    }
    // Set only once the copy has been read: from here on it may be overwritten or removed.
    app().record<HaveComeBack>().yes = true;
    for (const Value& row : all) {
        const StoredPatient one = read(row);
        const hospital::Id who = restorePatient(hospital, one.model, one.patient, one.spent);
        if (!who) continue;
        // Those who came from the device have no line yet. Without this one, the next
        // keepOnDevice() would find nobody and remove their copy.
        keep(hospital, who, one.id, one.room);
        restored(who, one.id, one.room);
    }
}

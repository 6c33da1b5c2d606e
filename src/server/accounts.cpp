// Who plays which hospital. A player belongs to an account, or to nobody: then the server leads them. An
// account has one or more hospitals, one of them current. There are two ways into it: the long random id that
// a guest's device, or the shop that the game came from, made up and nobody else knows; or a name with a
// password.
#include "server/accounts.h"

#include <sodium.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <stdexcept>
#include <string>

#include "engine/digest.h"
#include "server/connection.h"
#include "server/feature.h"
#include "server/fingerprint.h"
#include "server/hospital.h"
#include "server/kept_hospitals.h"
#include "server/newcomers.h"
#include "server/tutorial.h"

namespace server {
namespace {

using AccountId = std::int64_t;

// What the login's answers say.
constexpr const char* name_taken = "90001";
constexpr const char* signed_up = "90002";
constexpr const char* unknown_name = "90003";
constexpr const char* wrong_password = "90004";
constexpr const char* choose_hospital = "90004";  // where an id logs in, not a name
constexpr const char* logged_in = "90005";
constexpr const char* refused = "90006";

// An id that anybody could guess would be no secret.
constexpr std::size_t shortest_id = 16;
constexpr std::size_t longest_text = 256;

// Why somebody can't log in now: the text that the player reads, and for games that have none, in words.
struct Refusal {
    int text;
    const char* words;
};
constexpr Refusal too_many_hospitals{670037, "too many new hospitals from one place: come back later"};
constexpr Refusal too_many_tries{694500, "too many wrong passwords: come back in a few minutes"};
constexpr Refusal too_many_logins{694501, "too many players log in at this moment: come back in a minute"};
constexpr Refusal plays_elsewhere{606100, "the player has logged in on another device"};

// There is no way into this account: the server leads its players.
constexpr AccountId nobody = nobodys_account;
// One that doesn't exist yet.
constexpr AccountId new_account = 0;

// Of one account on this server. Nobody plays more, and all of them stand in one list.
constexpr std::size_t most_hospitals = 10;
// Ways into one account. A player has as many as shops that the game came from.
constexpr int most_ids = 20;

// --- Secrets. The database holds none that would let its reader log in.

// Slow on purpose: only ever beside the server. Nothing when there is no memory for it.
std::optional<std::string> hashed(const std::string& password) {
    if (sodium_init() < 0) throw std::runtime_error("there is no source of chance for passwords");
    std::array<char, crypto_pwhash_STRBYTES> hash;
    if (crypto_pwhash_str(hash.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        return std::nullopt;
    return hash.data();
}

// The same. Without memory, the library calls every password wrong: then it has none for a new hash either.
std::optional<bool> matches(const std::string& hash, const std::string& password) {
    if (crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0) return true;
    return hashed(password) ? std::optional(false) : std::nullopt;
}

constexpr const char* no_memory = "there is no memory to look at a password";

// --- Accounts and their hospitals.

// Where a line has had its share, guests who have only looked in make room for others from there.
bool mayFoundHospital(const Connection& connection) {
    Origin& origin = connection.origin;
    return origin.take(Share::new_hospitals, connection.world.now) ||
           forgetOnePassing(connection.world, origin.founded);
}

PlayerId newHospital(const Connection& connection, AccountId account) {
    World& world = connection.world;
    const PlayerId id = newPlayer(world);
    connection.origin.founded.push_back(id);
    world.database.run("UPDATE player SET account = ? WHERE id = ?", account, id);
    if (world.first_level > 1) putUpGrown(Player(world, id), world.first_level);
    welcomeNewcomer(Player(world, id));
    world.database.run("UPDATE account SET current = ? WHERE id = ?", id, account);
    return id;
}

AccountId newAccount(const Connection& connection) {
    const auto id =
        connection.world.database.first<AccountId>("INSERT INTO account (current) VALUES (0) RETURNING id");
    newHospital(connection, *id);
    return *id;
}

struct Owned {
    PlayerId player;
    std::string name;
    std::int64_t level;
};
std::vector<Owned> hospitalsOf(World& world, AccountId account) {
    return world.database.all<Owned>(
        "SELECT id, name, value FROM player JOIN hospital ON hospital.player = id"
        " JOIN record ON record.player = id AND key = 'hl' WHERE account = ? ORDER BY id",
        account);
}

Value listed(const std::vector<Owned>& hospitals) {
    std::vector<Value> list;
    for (const auto& [player, name, level] : hospitals) {
        list.push_back(
            {{"pid", std::to_string(player)}, {"name", name}, {"level", level}, {"new_account", 0}});
    }
    return Value::list(std::move(list));
}

// --- The login.

// One that nobody can log in to, because a damage of the file has taken whose it is. Such a file is opened by
// the game's own server alone, and there it is this player's.
std::optional<AccountId> ownerlessAccount(World& world) {
    if (!world.database.wasMended()) return std::nullopt;
    return world.database.first<AccountId>(
        "SELECT account FROM player WHERE account <> ? AND account NOT IN (SELECT account FROM device_login)"
        " AND account NOT IN (SELECT account FROM named_login) LIMIT 1",
        nobody);
}

// The current one. Should a damage of the file have taken that, it is another one or a new one; and one that
// has lost its record begins it anew.
PlayerId hospitalToPlay(const Connection& connection, AccountId account) {
    World& world = connection.world;
    if (const auto ownerless = ownerlessAccount(world))
        world.database.run("UPDATE player SET account = ? WHERE account = ?", account, *ownerless);
    const auto own = world.database.first<PlayerId>(
        "SELECT player.id FROM player JOIN hospital ON player = player.id JOIN account ON account.id = "
        "account"
        " WHERE account = ? ORDER BY player.id = current DESC LIMIT 1",
        account);
    if (!own) return newHospital(connection, account);
    const Player player(world, *own);
    if (held(player, Count::level) == 0) exchange(player, beginnings(), Reason::granted);
    return *own;
}

PlayerId enter(Connection& connection, AccountId account) {
    World& world = connection.world;
    // One game for an account: whoever plays another of its hospitals leaves as well.
    for (const Owned& hospital : hospitalsOf(world, account)) {
        if (hospital.player != connection.player()) pushOut(world, hospital.player);
    }
    const PlayerId id = hospitalToPlay(connection, account);
    helpOut(Player(world, id));
    exchange(Player(world, id), {{Count::logins, 1}}, Reason::none);
    connection.enter(id);
    connection.unbound.clear();
    return id;
}

// Each time its owner starts over it is another one.
int timesBegun(const Player& player) {
    return player.database.first<int>("SELECT begun FROM hospital WHERE player = ?", player.id).value_or(0);
}

void welcome(Connection& connection, AccountId account, bool is_new) {
    const Player player(connection.world, enter(connection, account));
    connection.send("login_response", {{"login_state", logged_in},
                                       {"login_pid", player.id},
                                       {"is_new", is_new},
                                       {"level", held(player, Count::level)},
                                       {"begun", timesBegun(player)}});
}

void turnAway(Connection& connection, const char* state) {
    connection.send("login_response", {{"login_state", state}});
}

std::optional<AccountId> accountWithId(World& world, const std::string& id) {
    return world.database.first<AccountId>("SELECT account FROM device_login WHERE id = ?", fingerprint(id));
}

void addId(World& world, const std::string& id, AccountId account) {
    world.database.run("INSERT INTO device_login VALUES (?, ?)", fingerprint(id), account);
}

void refuse(Connection& connection, const std::string& reason) {
    connection.send("login_response", {{"login_state", refused}, {"account_list", reason}});
}
void refuse(Connection& connection, const Refusal& why) {
    connection.send("login_response",
                    {{"login_state", refused}, {"account_list", why.words}, {"why", why.text}});
}

// Nothing for an account that may come.
std::optional<std::string> shutOutBecause(World& world, AccountId account) {
    return world.database.first<std::string>("SELECT reason FROM shut_out WHERE account = ? AND until > ?",
                                             account, world.now);
}

bool hasComeSince(World& world, AccountId account, std::int64_t then) {
    return std::ranges::any_of(hospitalsOf(world, account), [&](const Owned& hospital) {
        const auto game = world.online.find(hospital.player);
        return game != world.online.end() && game->second.came > then;
    });
}

void logInWithId(Connection& connection, const Value& request) {
    World& world = connection.world;
    const std::string id = request["id"].text(), device = request["mac"].text();
    if (id.size() < shortest_id || id.size() > longest_text)
        return refuse(connection, "the account's id is not safe");
    const auto known = accountWithId(world, id), guest = accountWithId(world, device);
    for (const auto& account : {known, guest}) {
        const auto why = account ? shutOutBecause(world, *account) : std::nullopt;
        if (why) return refuse(connection, *why);
    }
    // A computer that wakes has nobody before it: it pushes out no other device on which the player is now.
    const auto asleep = request["asleep"].integer();
    if (known && asleep && hasComeSince(world, *known, asleep)) return refuse(connection, plays_elsewhere);
    if (known) return welcome(connection, *known, false);

    // Somebody who has played on this device as a guest, and now comes with an account: the device's id,
    // which nobody else knows, opens the guest's hospitals to it.
    if (guest) {
        const auto own = hospitalsOf(world, *guest);
        Value offers = listed(own);
        if (own.size() < most_hospitals) offers.add({{"pid", "0"}, {"level", 1}, {"new_account", 1}});
        const PlayerId current = enter(connection, *guest);
        connection.unbound = id;
        return connection.send(
            "login_response",
            {{"login_state", choose_hospital}, {"login_pid", current}, {"account_list", std::move(offers)}});
    }
    if (!mayFoundHospital(connection)) return refuse(connection, too_many_hospitals);
    const auto ownerless = ownerlessAccount(world);
    const AccountId account = ownerless ? *ownerless : newAccount(connection);
    addId(world, id, account);
    welcome(connection, account, !ownerless);
}

// The hospital that shall belong to the account which has logged in for the first time: 0 for a new one.
bool bindTo(Connection& connection, PlayerId wanted) {
    World& world = connection.world;
    // Another device may have bound the account meanwhile.
    if (connection.unbound.empty() || !connection.player() || accountWithId(world, connection.unbound))
        return false;
    const AccountId account = Player(world, connection.player()).account();
    if (*world.database.first<int>("SELECT count(*) FROM device_login WHERE account = ?", account) >=
        most_ids)
        return false;
    const auto own = hospitalsOf(world, account);
    if (wanted == 0) {
        if (own.size() >= most_hospitals || !mayFoundHospital(connection)) return false;
        newHospital(connection, account);
    } else {
        if (std::ranges::find(own, wanted, &Owned::player) == own.end()) return false;
        world.database.run("UPDATE account SET current = ? WHERE id = ?", wanted, account);
    }
    addId(world, connection.unbound, account);
    return true;
}

void bind(Connection& connection, const Value& request) {
    if (!bindTo(connection, request["bind_id"].integer()))
        return connection.send("bind_account_resp", {{"ret", false}});
    connection.send("bind_account_resp", {{"ret", true}, {"account", connection.unbound}});
    connection.unbound.clear();
}

// --- Names and passwords. What travels as a password is its MD5 in hexadecimal, in either case.

struct Named {
    std::string name, password;
};
std::optional<Named> readNamed(const Value& name, const Value& password) {
    const auto isLetterOrDigit = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    };
    Named named{name.text(), password.text()};
    if (named.name.empty() || named.name.size() > longest_text || named.password.size() != 32 ||
        !std::ranges::all_of(named.name, isLetterOrDigit)) {
        return std::nullopt;
    }
    std::ranges::transform(named.password, named.password.begin(),
                           [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return named;
}

bool isTaken(World& world, const std::string& name) {
    return world.database.has("SELECT 1 FROM named_login WHERE name = ?", name);
}

void signUp(Connection& connection, const Value& request) {
    if (connection.waitsForAside()) return;
    const auto named = readNamed(request["account"], request["pwd"]);
    const std::string email = request["email"].text();
    if (!named || email.empty() || email.size() > longest_text)
        return connection.send("signup_response", {{"signup_state", refused}});
    if (isTaken(connection.world, named->name))
        return connection.send("signup_response", {{"signup_state", name_taken}});
    // A place first: nobody pays for what there was no room for.
    if (!connection.mayDoAside(new_account) || !mayFoundHospital(connection))
        return connection.send("signup_response", {{"signup_state", refused}});

    connection.doAside(new_account, [named = *named, email]() -> Aside::Then {
        return [named, email, password = hashed(named.password)](Connection& connection) {
            World& world = connection.world;
            if (!password) {
                world.complain(no_memory);
                return connection.send("signup_response", {{"signup_state", refused}});
            }
            const bool taken = isTaken(world, named.name);
            if (!taken) {
                world.database.run("INSERT INTO named_login VALUES (?, ?, ?, ?)", named.name, *password,
                                   email, newAccount(connection));
            }
            connection.send("signup_response", {{"signup_state", taken ? name_taken : signed_up}});
        };
    });
}

void logInWithName(Connection& connection, const Value& request) {
    if (connection.waitsForAside()) return;
    // A phone has looked itself, at what it was greeted with.
    if (request["version"].text() != connection.world.app_version)
        return connection.send("check_version_resp", {{"state", "1"}, {"rs", false}});
    struct Known {
        AccountId account;
        std::string password;
    };
    const auto named = readNamed(request["login_account"], request["login_pwd"]);
    if (!named) return turnAway(connection, unknown_name);
    const auto known = connection.world.database.first<Known>(
        "SELECT account, password FROM named_login WHERE name = ?", named->name);
    if (!known) return turnAway(connection, unknown_name);
    if (!connection.mayDoAside(known->account)) return refuse(connection, too_many_logins);
    if (!connection.origin.mayTry(known->account, connection.world.now))
        return refuse(connection, too_many_tries);

    connection.doAside(known->account, [known = *known, password = named->password]() -> Aside::Then {
        return [account = known.account, right = matches(known.password, password)](Connection& connection) {
            if (!right) {
                connection.world.complain(no_memory);
                return refuse(connection, too_many_logins);
            }
            if (!*right) return turnAway(connection, wrong_password);
            connection.origin.wasRight(account);
            if (const auto why = shutOutBecause(connection.world, account)) return refuse(connection, *why);
            welcome(connection, account, false);
        };
    });
}

// --- Several hospitals of one account.

void listHospitals(Player& player, const Value&) {
    player.send("resp_multi_account", {{"list", listed(hospitalsOf(player.world, player.account()))}});
}

// The game then connects anew, and logs in to the other hospital.
void changeHospital(Player& player, const Value& request) {
    const auto own = hospitalsOf(player.world, player.account());
    const auto wanted = std::ranges::find(own, request["wanted"].integer(), &Owned::player);
    if (wanted == own.end()) return player.send("resp_exchange_account", {{"ret", 1}});
    player.database.run("UPDATE account SET current = ? WHERE id = ?", wanted->player, player.account());
    player.send("resp_exchange_account", {{"ret", 0}});
}

const Feature accounts({
    .name = "accounts",
    .tables = {"CREATE TABLE account (id INTEGER PRIMARY KEY, current INTEGER NOT NULL);"
               "CREATE TABLE player (id INTEGER PRIMARY KEY, account INTEGER NOT NULL REFERENCES account);"
               "CREATE INDEX player_account ON player (account);"
               "CREATE TABLE device_login (id TEXT PRIMARY KEY, account INTEGER NOT NULL REFERENCES account)"
               " WITHOUT ROWID;"
               "CREATE TABLE named_login (name TEXT PRIMARY KEY COLLATE NOCASE, password TEXT NOT NULL,"
               " email TEXT NOT NULL, account INTEGER NOT NULL REFERENCES account) WITHOUT ROWID",
               // Nobody's.
               "INSERT INTO account VALUES (-1, 0)",
               "CREATE INDEX device_login_account ON device_login (account);"
               "CREATE INDEX named_login_account ON named_login (account)",
               "CREATE TABLE shut_out (account INTEGER PRIMARY KEY REFERENCES account ON DELETE CASCADE,"
               " until INTEGER NOT NULL, reason TEXT NOT NULL)"},
    .handlers = {{"signup", signUp},
                 {"login_account", logInWithName},
                 {"login", logInWithId},
                 {"bind_account", bind},
                 {"multi_account", listHospitals},
                 {"exchange_account", changeHospital}},
});

}  // namespace

PlayerId newPlayer(World& world) {
    // Not counted up: what a game remembers of a player on one server must not meet those of another.
    PlayerId id = 0;
    do {
        id = world.random.between(100'000'000, 999'999'999);
    } while (!world.database.run("INSERT OR IGNORE INTO player VALUES (?, ?)", id, nobody));
    found(Player(world, id));
    return id;
}

bool shutOut(const Player& player, std::int64_t until, const std::string& reason) {
    const AccountId account = player.account();
    if (account == nobody) return false;
    player.database.run("INSERT OR REPLACE INTO shut_out VALUES (?, ?, ?)", account, until, reason);
    for (const Owned& hospital : hospitalsOf(player.world, account)) {
        const auto game = player.world.online.find(hospital.player);
        if (until > player.now && game != player.world.online.end())
            player.world.close(game->second.connection);
    }
    return true;
}

bool staysOut(const Player& player, std::int64_t until) {
    return player.database.has("SELECT 1 FROM shut_out WHERE account = ? AND until >= ?", player.account(),
                               until);
}

std::string newPassword(const std::string& words) {
    const auto hash = hashed(engine::md5(words));
    if (!hash) throw std::runtime_error(no_memory);
    return *hash;
}

bool changePassword(World& world, const std::string& name, const std::string& hash) {
    return world.database.run("UPDATE named_login SET password = ? WHERE name = ?", hash, name) > 0;
}

void keepFromAccounts(const Player& player) {
    player.database.run("UPDATE player SET account = ?2 WHERE id = ?1 AND account <> ?2", player.id, nobody);
}

}  // namespace server

/*
 * Answers a fixed set of paths with JSON, built from settings and texts or from two tables in
 * web.db. answer() notes the date and calls the method that belongs to the path. Accounts and
 * devices are stored only as fingerprints, so a reader must derive its key just as the writer did:
 * records() like submitRecord(), identity() like checkIdentity(). Both writers draw on one
 * allowance for new rows and trim their table, while report() appends to a file under an allowance
 * of its own.
 */
#include "server/web_pages.h"

#include <fstream>
#include <map>
#include <string_view>

#include "data/identity.h"
#include "data/lang.h"
#include "engine/digest.h"
#include "framework/json.h"
#include "framework/text.h"
#include "server/fingerprint.h"

namespace server {
namespace {

// Far more than all honest players need, and what a dishonest one can fill.
constexpr std::size_t longest_record = 2000, longest_key = 260;
constexpr int records_an_account = 100;

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

// An identity-card number holds a day of birth, and its last character is computed from the others.
bool isIdentityNumber(const std::string& number) {
    constexpr int weights[] = {7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2};
    constexpr std::string_view last = "10X98765432";
    if (number.size() != 18) return false;
    int sum = 0;
    for (std::size_t i = 0; i < 17; ++i) {
        if (!isDigit(number[i])) return false;
        sum += (number[i] - '0') * weights[i];
    }
    // stoi meets nothing but digits here, as the loop has refused everything else. The day is held
    // against 31 whatever the month, and the year isn't checked.
    const int month = std::stoi(number.substr(10, 2)), day = std::stoi(number.substr(12, 2));
    // The remainder of the weighted sum by 11 picks the last character: 167 leaves 2, which picks
    // 'X', and a small x counts as the same.
    return month >= 1 && month <= 12 && day >= 1 && day <= 31 &&
           last[sum % 11] == (number[17] == 'x' ? 'X' : number[17]);
}

Value inEveryLanguage(int text) {
    Value texts = Value::table();
    for (const std::string_view code : languageCodes()) texts.set(std::string(code), getlang(text, code));
    return texts;
}

}  // namespace

// The database is opened with settings_, since the parameter has been moved from by then;
// settings_ must stay declared before database_.
WebPages::WebPages(Settings settings)
    : settings_(std::move(settings)),
      database_(Database::fileIn(settings_.data, "web.db"), settings_.damaged) {
    // The unique columns let an UPDATE meet one row at most. Neither table names a primary key, so
    // SQLite numbers the rows itself, and trimming goes by that rowid.
    database_.prepare("web",
                      {"CREATE TABLE record (account TEXT NOT NULL, key TEXT NOT NULL, text TEXT NOT NULL,"
                       " UNIQUE (account, key));"
                       "CREATE TABLE identity (device TEXT NOT NULL UNIQUE, pi TEXT NOT NULL)"});
}

std::optional<std::string> WebPages::answer(const WebRequest& request, double date) {
    date_ = date;
    static const std::map<std::string_view, std::string (WebPages::*)(const WebRequest&)> pages = {
        {"/server_list.json", &WebPages::serverList},
        {"/pravicy.json", &WebPages::terms},
        {"/vexa_notice/notice.json", &WebPages::welcome},
        {"/vexa_notice/server_notice.json", &WebPages::noNotice},
        {"/vexa_notice/server_notice_1.json", &WebPages::noNotice},
        {"/vexa_notice/server_notice_300.json", &WebPages::noNotice},
        {"/vexa_notice/maintain.json", &WebPages::noNotice},
        {"/vexa_request_record.cgi", &WebPages::records},
        {"/vexa_submit_record.cgi", &WebPages::submitRecord},
        {"/realName/idcardcn.php", &WebPages::checkIdentity},
        {"/isauthcn.php", &WebPages::identity},
        {"/qvberrors.php", &WebPages::report},
        {"/qvberrors/qvberrors.php", &WebPages::report},
        {"/qvblog.php", &WebPages::report},
    };
    const auto page = pages.find(request.path);
    if (page == pages.end()) return std::nullopt;
    return (this->*page->second)(request);
}

std::string WebPages::serverList(const WebRequest& request) {
    constexpr int next_door = 697701;
    std::string address = settings_.game_server.empty() ? request.host : settings_.game_server;
    // With the usual port the address stays bare. Otherwise an IPv6 address needs brackets to tell
    // its colons from the port's: "::1" with port 6000 becomes "[::1]:6000". Any colon counts as
    // IPv6, so game_server must not hold a port of its own.
    if (settings_.game_port != usual_port) {
        if (address.find(':') != std::string::npos) address = "[" + address + "]";
        address += ":" + std::to_string(settings_.game_port);
    }
    const Value server = {{"ip", address},
                          {"name", Value{{"cn", "阳光镇"}, {"tr", "陽光鎮"}, {"en", "Sunnytown"}}},
                          {"location", inEveryLanguage(next_door)}};
    const Value group = {{"area", Value::list({"CN"})}, {"list", Value::list({server})}};
    return writeJson({{"server", Value::list({group})},
                      {"latest", server},
                      {"versionIOS", settings_.app_version},
                      {"versionAndroid", settings_.app_version}});
}

std::string WebPages::terms(const WebRequest&) {
    constexpr int text = 670035;
    return writeJson({{"content", inEveryLanguage(text)}});
}

// Without a version: it hangs on the board, and never opens by itself.
std::string WebPages::welcome(const WebRequest&) {
    constexpr int title = 676080, text = 676081;
    return writeJson({{"title", inEveryLanguage(title)}, {"content", inEveryLanguage(text)}});
}

std::string WebPages::noNotice(const WebRequest&) {
    return writeJson({{"state", "0"}});
}

// The hospitals of an account, whose id is all that was sent, by their servers.
std::string WebPages::records(const WebRequest& request) {
    struct Record {
        std::string key, text;
    };
    Value all = Value::table();
    for (const Record& record : database_.all<Record>("SELECT key, text FROM record WHERE account = ?",
                                                      fingerprint(hexToString(request.sent())))) {
        all.set(record.key, record.text);
    }
    return writeJson(all);
}

std::string WebPages::submitRecord(const WebRequest& request) {
    const Value sent = parseJson(decodeUrl(request.sent()));
    const std::string account = hexToString(sent["account"].text()), key = sent["ip"].text(),
                      text = sent["record"].text();
    if (account.empty() || key.empty() || key.size() > longest_key || text.size() > longest_record)
        return writeJson({{"ret", false}});
    const std::string owner = fingerprint(account);
    // A known record is overwritten without touching the allowance; only a new one takes from it.
    // The INSERT selects no row once the account has 100, so nothing is stored and ret is false,
    // though updates still work.
    const bool stored =
        database_.run("UPDATE record SET text = ? WHERE account = ? AND key = ?", text, owner, key) ||
        (new_records_.take(1, date_) &&
         database_.run("INSERT INTO record SELECT ?1, ?2, ?3"
                       " WHERE (SELECT count(*) FROM record WHERE account = ?1) < ?4",
                       owner, key, text, records_an_account));
    // A new row gets the highest number and an update keeps its own, so the oldest by first
    // arrival go: with 2,000,000 allowed and 2,000,005 the highest, rows up to 5 are deleted.
    database_.run("DELETE FROM record WHERE rowid <= (SELECT max(rowid) FROM record) - ?",
                  settings_.most_records);
    return writeJson({{"ret", stored}});
}

// Whether a number can exist is all that can be told from here; whose it is, only the authorities know.
// Neither the number nor the name is kept.
std::string WebPages::checkIdentity(const WebRequest& request) {
    if (!isIdentityNumber(request.field("card"))) return writeJson({{"errcode", number_refused}});
    const std::string pi = engine::randomHex(16);
    if (const std::string device = request.field("id"); !device.empty()) {
        const std::string owner = fingerprint(device);
        // A repeated check replaces the device's former pi. An unknown device needs one from the
        // allowance that submitRecord() uses as well; when that is spent, pi is still given but
        // not stored, as it is without a device id.
        if (!database_.run("UPDATE identity SET pi = ? WHERE device = ?", pi, owner) &&
            new_records_.take(1, date_))
            database_.run("INSERT INTO identity VALUES (?, ?)", owner, pi);
        database_.run("DELETE FROM identity WHERE rowid <= (SELECT max(rowid) FROM identity) - ?",
                      settings_.most_records);
    }
    const Value result = {{"status", identity_verified}, {"pi", pi}};
    return writeJson({{"errcode", check_ran}, {"data", Value{{"result", result}}}});
}

std::string WebPages::identity(const WebRequest& request) {
    const auto pi = database_.first<std::string>("SELECT pi FROM identity WHERE device = ?",
                                                 fingerprint(request.field("id")));
    return writeJson(pi ? Value{{"pi", *pi}} : Value::table());
}

// A line for each, in a file for whoever looks after the game.
std::string WebPages::report(const WebRequest& request) {
    if (settings_.data.empty()) return "{}";
    Value report = {{"player", request.field("pid")}};
    for (const char* kind : {"msg", "err", "log"}) {
        if (std::string text = request.field(kind); !text.empty()) report.set(kind, std::move(text));
    }
    const std::string line = writeJson(report) + "\n";
    // Counted in bytes, and before the disk is touched: what goes beyond is dropped, and the
    // sender gets the same answer.
    if (!reported_bytes_.take(static_cast<double>(line.size()), date_)) return "{}";
    const auto file = settings_.data / "reports.log";
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    // A missing file sets error and is created below. With 8 MiB allowed, 8,388,600 bytes and a
    // line of 20 would pass 8,388,608, so the file first takes the place of the older one; if that
    // fails, the line is still appended to it.
    if (!error && size + line.size() > settings_.longest_reports)
        std::filesystem::rename(file, settings_.data / "reports.old.log", error);
    std::ofstream(file, std::ios::app) << line;
    return "{}";
}

}  // namespace server

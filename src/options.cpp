/*
 * Turns the words of the command line into Options, or throws BadOption at the first that doesn't
 * fit. One table holds the options, each with its name, the shape of its value, its help and the
 * function that stores it; reading and the help page both go through it. For each option the
 * reader finds the row, fetches the value, asks whether the game or the server would heed it, and
 * only then stores it. What depends on several options waits until all words are read.
 */
#include "options.h"

#include <arpa/inet.h>

#include <charconv>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <string_view>
#include <vector>

#include "app/language.h"

namespace {

// The whole word must be a number from lowest to highest, both included; otherwise value stays as
// it was. A leading space or plus sign is refused, and the locale plays no part. Value and bounds
// must have one type, which is why the table writes 1000.0 and std::uint64_t{0}.
template <class Number>
void read(const std::string& word, Number& value, Number lowest, Number highest) {
    Number read{};
    const auto end = std::from_chars(word.data(), word.data() + word.size(), read);
    const bool fits = read >= lowest && read <= highest;  // "nan" does not
    if (end.ec != std::errc() || end.ptr != word.data() + word.size() || !fits) {
        throw BadOption("\"" + word + "\" is not a number that fits here");
    }
    value = read;
}

void readSize(const std::string& word, Options& options) {
    const auto x = word.find('x');
    if (x == std::string::npos) throw BadOption("a size looks like 1280x720");
    // "1280x720" is cut at the first x into 1280 and 720. A missing half is an empty word and a
    // second x stays in the height, so read refuses both.
    read(word.substr(0, x), options.width, 320, 7680);
    read(word.substr(x + 1), options.height, 200, 4320);
}

// Without an hour it is the morning of that day, when all that it brings has begun.
void readDate(const std::string& word, Options& options) {
    std::tm day{};
    // "2026-12-21" becomes "2026-12-21T08:00", so one format serves both forms. The seconds, which
    // it doesn't name, stay 0 from day{}.
    const std::string moment = word.find('T') == std::string::npos ? word + "T08:00" : word;
    const char* const end = ::strptime(moment.c_str(), "%Y-%m-%dT%H:%M", &day);
    // strptime gives null where the text doesn't match, else the place where it stopped: anything
    // left over, such as seconds, is refused too.
    if (!end || *end) throw BadOption("a date looks like 2026-12-21 or 2026-12-21T18:30");
    // Takes the date as UTC; mktime would take it for the machine's own zone.
    options.date = ::timegm(&day);
}

// What comes over a network has to come from a server that proves who it is.
void readWeb(std::string word, Options& options) {
    const bool own = word.starts_with("http://127.0.0.1:") || word.starts_with("http://localhost:");
    if (!own && !word.starts_with("https://")) throw BadOption("\"" + word + "\" must begin with https://");
    while (word.ends_with('/')) word.pop_back();
    options.web = std::move(word);
}

void readAddress(const std::string& word, Options& options) {
    // Only a place to write to: its 16 bytes have room for the 4 of IPv4 too. The word itself is
    // kept, and host names such as localhost don't pass.
    in6_addr bytes;
    if (::inet_pton(AF_INET, word.c_str(), &bytes) != 1 && ::inet_pton(AF_INET6, word.c_str(), &bytes) != 1)
        throw BadOption("\"" + word + "\" is no address like 127.0.0.1 or ::1");
    options.address = word;
}

void readPlatform(const std::string& word, Options& options) {
    for (const char* known : {"android", "ios", "windows"}) {
        if (word == known) options.platform = word;
    }
    // The loop stores the word only when it is known, so a difference here means that it wasn't.
    if (options.platform != word) throw BadOption("\"" + word + "\" is not android, ios or windows");
}

void readLanguage(const std::string& word, Options& options) {
    std::string all;
    for (const auto& language : languages) {
        if (word == language.code) options.language = word;
        all += " " + std::string(language.code);
    }
    if (options.language != word) throw BadOption("\"" + word + "\" is none of" + all);
}

struct Option {
    const char* name;
    // What follows it; empty for a switch.
    const char* value;
    const char* help;
    // Gets an empty text for a switch, and may throw BadOption for a value.
    std::function<void(Options&, const std::string&)> take;
};

// The help page shows the rows in this order. The highest --port is 65534 because the web server
// takes the port after it.
const std::vector<Option> all = {
    {"--help", "", "this page", [](Options& o, const std::string&) { o.help = true; }},
    {"--full-screen", "", "fill the screen, as F11 does",
     [](Options& o, const std::string&) { o.fullScreen = true; }},
    {"--size", "WxH", "the window's size (960x640)",
     [](Options& o, const std::string& w) { readSize(w, o); }},
    {"--language", "CODE", "the language that the game starts in (the one chosen last, or the system's)",
     [](Options& o, const std::string& w) { readLanguage(w, o); }},
    {"--data", "DIR", "the folder for what is stored (~/.local/share/sunny-hospital)",
     [](Options& o, const std::string& w) { o.data = w; }},
    {"--server", "HOST[:PORT]", "play on this server, not on the one inside the game",
     [](Options& o, const std::string& w) { o.server = w; }},
    {"--web", "URL", "where updates and the list of servers come from, not the game itself",
     [](Options& o, const std::string& w) { readWeb(w, o); }},
    {"--platform", "NAME", "the device to be: android, ios, windows (android)",
     [](Options& o, const std::string& w) { readPlatform(w, o); }},
    {"--channel", "NAME", "the shop that the game came from (demo)",
     [](Options& o, const std::string& w) { o.channel = w; }},
    {"--speed", "N", "how fast the clock goes, against the server inside the game (1)",
     [](Options& o, const std::string& w) { read(w, o.speed, 0.01, 1000.0); }},
    {"--headless", "", "without a window, as fast as it goes",
     [](Options& o, const std::string&) { o.headless = true; }},
    {"--seconds", "N", "end after so many seconds of the game's time",
     [](Options& o, const std::string& w) { read(w, o.seconds, 0.0, 1e9); }},
    {"--picture", "FILE", "save what the player sees at the end",
     [](Options& o, const std::string& w) { o.picture = w; }},
    {"--script", "FILE", "let a script play; docs/playing.md tells how to write one",
     [](Options& o, const std::string& w) { o.script = w; }},
    {"--seed", "N", "the same chances each time",
     [](Options& o, const std::string& w) { read(w, o.seed, std::uint64_t{0}, ~std::uint64_t{0}); }},
    {"--date", "YYYY-MM-DD[THH:MM]", "when the game begins, and the server inside it, in UTC (now)",
     [](Options& o, const std::string& w) { readDate(w, o); }},
    {"--layout", "FILE", "show one window alone, with sample texts",
     [](Options& o, const std::string& w) { o.layout = w; }},
    {"--widget", "NAME", "show one of the shared widgets alone; \"all\" names them",
     [](Options& o, const std::string& w) { o.widget = w; }},
    {"--port", "N", "the port on which the server listens (52718); its web server takes the next one",
     [](Options& o, const std::string& w) { read(w, o.port, 1, 65534); }},
    {"--address", "ADDRESS",
     "where the server is reached: 127.0.0.1 by this machine alone (by all its addresses)",
     [](Options& o, const std::string& w) { readAddress(w, o); }},
    {"--neighbours", "N", "how many hospitals the game server leads itself, 0 to 60 (60)",
     [](Options& o, const std::string& w) { read(w, o.neighbours, 0, 60); }},
    {"--letter", "FILE", "have the game server send this letter to all players (docs/server.md)",
     [](Options& o, const std::string& w) { o.letter = w; }},
};

// What would do nothing is refused: whoever says it counts on it.
void expectHeard(const Option& option, bool by_server) {
    const std::string name = option.name;
    if (by_server && (name == "--speed" || name == "--date"))
        throw BadOption("the game server goes by this machine's clock: it has no " + name);
    if (!by_server && (name == "--port" || name == "--address" || name == "--letter"))
        throw BadOption(name + " is for the game server: ./play server " + name + " " + option.value +
                        (name == "--port" ? "; a game finds it with --server HOST:N" : ""));
}

std::filesystem::path dataFolder() {
    // getenv gives null for what isn't set, and a std::string can't be made from that. Unset and
    // empty count the same here.
    const auto set = [](const char* name) -> std::string {
        const char* value = std::getenv(name);
        return value ? value : "";
    };
    if (const std::string folder = set("XDG_DATA_HOME"); !folder.empty()) return folder + "/sunny-hospital";
    return set("HOME") + "/.local/share/sunny-hospital";
}

}  // namespace

Options readOptions(int count, const char* const* words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        // Only as the first word, so that it is settled which of the two runs before any option is
        // judged.
        if (i == 1 && word == "server") {
            options.serverOnly = true;
            continue;
        }
        const Option* found = nullptr;
        for (const Option& option : all) {
            if (word == option.name) found = &option;
        }
        if (!found) throw BadOption("there is no option \"" + word + "\"; --help names them all");
        std::string value;
        // Moves i on to the value, so the loop goes on behind it. A word with -- in front counts
        // as the next option: "--size --headless" is refused, while "-5" gets through to the
        // option's own check.
        if (found->value[0]) {
            // A script may have lost its words.
            if (++i == count || !words[i][0] || std::string_view(words[i]).starts_with("--"))
                throw BadOption(word + " needs " + found->value);
            value = words[i];
        }
        expectHeard(*found, options.serverOnly);
        // An option given twice is taken twice: after "--speed 2 --speed 5" the speed is 5.
        found->take(options, value);
    }
    // Options come in any order, so this can be judged only after the last.
    if (options.platform == "windows" && !options.web.empty() && options.server.empty())
        throw BadOption("--platform windows shows no list of servers: name yours with --server");
    if (options.data.empty()) options.data = dataFolder();
    return options;
}

std::string optionsHelp() {
    std::string text =
        "./play [options]             the game\n"
        "./play server [options]      the game server alone: --port, --address, --data, --neighbours,\n"
        "                             --letter\n\n";
    for (const Option& option : all) {
        std::string left = std::string("  ") + option.name + " " + option.value;
        // Fills the left column to 29 characters, as wide as in the usage lines above, with at
        // least one space before the help: "  --size WxH" has 12 and gets 17 more.
        left.resize(std::max<std::size_t>(left.size() + 1, 29), ' ');
        text += left + option.help + "\n";
    }
    return text;
}

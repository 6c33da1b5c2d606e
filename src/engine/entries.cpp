/*
 * Turns a map of texts into lines and back. Writing escapes keys and values, so that a bare tab or
 * line break can only be a divider; reading splits at these first and unescapes the pieces
 * afterwards. A closing line tells a finished text from a shortened one.
 */
#include "engine/entries.h"

namespace engine {
namespace {

constexpr std::string_view lastLine = "end";

std::string escaped(std::string_view text) {
    std::string out;
    for (const char c : text) {
        switch (c) {
            case '\n':
                out += "\\n";
                break;
            case '\t':
                out += "\\t";
                break;
            case '\\':
                out += "\\\\";
                break;
            default:
                out += c;
        }
    }
    return out;
}

std::string unescaped(std::string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A backslash at the very end has nothing to escape and stays as it is.
        if (text[i] == '\\' && i + 1 < text.size()) {
            const char c = text[++i];
            out += c == 'n' ? '\n' : c == 't' ? '\t' : c;
        } else {
            out += text[i];
        }
    }
    return out;
}

}  // namespace

std::string writeEntries(const Entries& entries) {
    std::string text;
    for (const auto& [key, value] : entries) text += escaped(key) + '\t' + escaped(value) + '\n';
    text += lastLine;
    text += '\n';
    return text;
}

Entries readEntries(std::string_view text, bool& whole) {
    Entries entries;
    whole = true;
    // What stands behind the last line break was cut off: half a value is worse than none.
    for (auto end = text.find('\n'); end != text.npos; end = text.find('\n')) {
        const auto line = text.substr(0, end);
        text.remove_prefix(end + 1);
        // The tab is looked for first, so an entry with the key "end" isn't taken for the last
        // line.
        if (const auto tab = line.find('\t'); tab != line.npos) {
            entries[unescaped(line.substr(0, tab))] = unescaped(line.substr(tab + 1));
        } else if (line == lastLine) {
            // Whatever follows the last line is left unread, but then the text isn't whole.
            whole = whole && text.empty();
            return entries;
        } else {
            whole = false;
        }
    }
    whole = false;
    return entries;
}

}  // namespace engine

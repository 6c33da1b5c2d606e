/*
 * Takes an HTTP request apart as its bytes come in. add() collects them until the blank line that
 * ends the head, lets readHead() fill in the request and the size of the body, and then waits for
 * that many bytes; it returns unfinished, complete or the status of a refusal. The path is decoded
 * at once, while query and body stay encoded until field() looks for a name.
 */
#include "server/web_request.h"

#include <curl/curl.h>

#include <algorithm>
#include <charconv>
#include <memory>

namespace server {
namespace {

// Takes away everything up to the separator, and gives it.
std::string_view cutOff(std::string_view& text, std::string_view separator) {
    // Without a separator the whole text is the piece, and nothing is left: "a=1&b=2" gives "a=1"
    // and then "b=2".
    const auto end = std::min(text.find(separator), text.size());
    const auto piece = text.substr(0, end);
    text.remove_prefix(std::min(end + separator.size(), text.size()));
    return piece;
}

bool equalWords(std::string_view one, std::string_view other) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
    return std::ranges::equal(one, other, {}, lower, lower);
}

std::string_view trimmed(std::string_view text) {
    while (text.starts_with(' ') || text.starts_with('\t')) text.remove_prefix(1);
    while (text.ends_with(' ') || text.ends_with('\t')) text.remove_suffix(1);
    return text;
}

// "host", "host:80" and "[::1]:80" as "host" and "::1".
std::string hostOf(std::string_view text) {
    if (text.starts_with('[')) return std::string(text.substr(1, text.find(']') - 1));
    return std::string(text.substr(0, text.find(':')));
}

}  // namespace

std::string decodeUrl(std::string_view text) {
    // curl takes a length of 0 as a request to measure the text itself, and a string_view need not
    // end in a zero.
    if (text.empty()) return {};
    int length = 0;
    const std::unique_ptr<char, decltype(&curl_free)> decoded(
        curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length), curl_free);
    return decoded ? std::string(decoded.get(), static_cast<std::size_t>(length)) : "";
}

std::string WebRequest::field(std::string_view name) const {
    for (std::string_view rest : {std::string_view(query), std::string_view(body)}) {
        while (!rest.empty()) {
            std::string_view value = cutOff(rest, "&");
            if (cutOff(value, "=") != name) continue;
            std::string text(value);
            // Done before decoding, so that an encoded plus survives: "a+b%2Bc" becomes "a b+c".
            std::ranges::replace(text, '+', ' ');
            return decodeUrl(text);
        }
    }
    return {};
}

int WebRequestReader::add(std::string_view bytes) {
    received_ += bytes;
    if (!has_head_) {
        const auto end = received_.find("\r\n\r\n");
        if (std::min(end, received_.size()) > longest_head) return 431;
        if (end == received_.npos) return unfinished;
        if (const int wrong = readHead(std::string_view(received_).substr(0, end))) return wrong;
        has_head_ = true;
        // What remains is the start of the body, and from now on received_ holds nothing else.
        received_.erase(0, end + 4);
    }
    if (received_.size() < body_size_) return unfinished;
    request_.body = received_.substr(0, body_size_);
    return complete;
}

// 0, or what is wrong.
int WebRequestReader::readHead(std::string_view head) {
    std::string_view first = cutOff(head, "\r\n");
    request_.method = cutOff(first, " ");
    std::string_view address = cutOff(first, " ");
    if (!first.starts_with("HTTP/1.") || !address.starts_with('/')) return 400;
    // Split before decoding, so that an encoded question mark stays part of the path.
    request_.path = decodeUrl(cutOff(address, "?"));
    request_.query = address;

    while (!head.empty()) {
        std::string_view value = cutOff(head, "\r\n");
        const std::string_view name = cutOff(value, ":");
        value = trimmed(value);
        if (equalWords(name, "Host")) request_.host = hostOf(value);
        // The end of a body is known only from Content-Length, so one sent in chunks would pass
        // for empty.
        if (equalWords(name, "Transfer-Encoding")) return 501;
        if (!equalWords(name, "Content-Length")) continue;
        const auto read = std::from_chars(value.data(), value.data() + value.size(), body_size_);
        // The whole value must be a number: "12x", an empty one and one too large for body_size_
        // are refused.
        if (read.ec != std::errc() || read.ptr != value.data() + value.size()) return 400;
        if (body_size_ > longest_body) return 413;
    }
    return 0;
}

}  // namespace server

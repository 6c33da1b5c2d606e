#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace server {

// What a game, or a browser, asks of the web server.
struct WebRequest {
    std::string method;
    // Decoded, from the first "/" on.
    std::string path;
    // As it came, without the "?".
    std::string query;
    // The machine that was asked, as the asker calls it, without the port.
    std::string host;
    std::string body;

    // What was sent along: the body, or else the query.
    const std::string& sent() const { return body.empty() ? query : body; }
    // A field of the query, or else of the form in the body, decoded; empty when there is none.
    std::string field(std::string_view name) const;
};

// The characters behind "%C3%A9"; what is no such pair of digits stays as it is.
std::string decodeUrl(std::string_view text);

// Puts a request together from what arrives.
class WebRequestReader {
 public:
    static constexpr std::size_t longest_head = 32 << 10, longest_body = 64 << 10;
    static constexpr int unfinished = 0, complete = 200;

    // `complete`, `unfinished`, or the status that tells the asker what is wrong with it.
    int add(std::string_view bytes);
    const WebRequest& request() const { return request_; }

 private:
    int readHead(std::string_view head);

    WebRequest request_;
    std::string received_;
    std::size_t body_size_ = 0;
    bool has_head_ = false;
};

}  // namespace server

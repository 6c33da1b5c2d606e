/*
 * Answers a request and then closes its connection. Received bytes go to hear(), which collects
 * them in the visitor's reader until the request is complete or refused; answer() then looks for a
 * document, and after that for a page. Pages are queued whole, documents piece by piece: feed()
 * adds what the connection has room for, and later updates go on from there. The callbacks and
 * update() share visitors_, keyed by connection, and now_, which stands for the time until the
 * next update.
 */
#include "server/web.h"

#include <algorithm>
#include <cerrno>
#include <stdexcept>
#include <string>
#include <system_error>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

namespace server {
namespace {

constexpr std::uintmax_t piece = 64 << 10;
constexpr engine::SocketServer::Limits limits = {.connections = 500, .unsent = 1 << 20};

// How long somebody may take to ask, and to fetch the next piece. The system keeps some megabytes for each,
// so that a slow line seems to rest.
constexpr double seconds_to_ask = 10, seconds_to_fetch = 120;

const char* meaning(int status) {
    switch (status) {
        case 200:
            return "OK";
        case 404:
            return "Not Found";
        case 405:
            return "Method Not Allowed";
        case 413:
            return "Content Too Large";
        case 431:
            return "Request Header Fields Too Large";
        case 500:
            return "Internal Server Error";
        case 501:
            return "Not Implemented";
        default:
            return "Bad Request";
    }
}

}  // namespace

// The callbacks reach into visitors_ and now_, which are declared after sockets_ and so are built
// later: none of them may run before the constructor's body.
Web::Web(Settings settings)
    : settings_(std::move(settings)),
      pages_(settings_.pages),
      sockets_({.connected = [this](Id id, const std::string&) { visitors_[id].since = now_; },
                .received = [this](Id id, std::string_view bytes) { hear(id, bytes); },
                .closed = [this](Id id) { visitors_.erase(id); },
                .full = [this] { makePlace(); }},
               limits) {
    if (!sockets_.listen(settings_.port))
        throw std::system_error(
            errno, std::system_category(),
            "nobody can reach port " + std::to_string(settings_.port) + ", which the web server needs");
}

void Web::update(double date) {
    // Set before the sockets run, as their callbacks read it: a new visitor's time limit starts
    // from this date and not from the last update's.
    now_ = date;
    sockets_.update(date);
    for (auto& [id, visitor] : visitors_) {
        if (visitor.left > 0) feed(id, visitor);
        // Arriving bytes don't renew since, so a request has ten seconds from the connection on,
        // however steadily it trickles in; a document's 120 seconds start anew with each piece
        // that feed() queues.
        if (now_ - visitor.since > (visitor.document.is_open() ? seconds_to_fetch : seconds_to_ask))
            sockets_.close(id);
    }
}

void Web::wait(double seconds) const {
    engine::SocketServer::wait({&sockets_}, seconds);
}

// All may come from one address, that of the server in front: whoever has fetched nothing for longest gives
// way.
void Web::makePlace() {
    const auto idle =
        std::ranges::min_element(visitors_, {}, [](const auto& visitor) { return visitor.second.since; });
    if (idle == visitors_.end()) return;
    const Id id = idle->first;
    visitors_.erase(idle);
    sockets_.drop(id);
}

void Web::hear(Id id, std::string_view bytes) {
    Visitor& visitor = visitors_.at(id);
    if (visitor.document.is_open()) return;
    const int status = visitor.reader.add(bytes);
    if (status == WebRequestReader::unfinished) return;
    if (status == WebRequestReader::complete) return answer(id, visitor.reader.request());
    sendPage(id, status, {});
}

void Web::answer(Id id, const WebRequest& request) {
    if (request.method != "GET" && request.method != "POST") return sendPage(id, 405, {});
    // A document hides a page of the same path. The slash in front, which readHead() insists on,
    // is taken off to make the name relative to the folder.
    if (sendDocument(id, request.path.substr(1))) return;
    try {
        const auto page = pages_.answer(request, now_);
        sendPage(id, page ? 200 : 404, page.value_or(""));
    } catch (const std::exception& error) {
        engine::logError(request.path + " failed: " + error.what());
        sendPage(id, 500, {});
    }
}

bool Web::sendDocument(Id id, const std::string& name) {
    if (settings_.documents.empty() || !engine::staysInside(name)) return false;
    const auto path = settings_.documents / name;
    std::error_code error;
    // An empty one is still to be written, perhaps with this very answer.
    if (!std::filesystem::is_regular_file(path, error) || std::filesystem::is_empty(path, error))
        return false;
    Visitor& visitor = visitors_.at(id);
    visitor.document.open(path, std::ios::binary);
    // The length is settled here and announced in the head; feed() counts it down, so what is
    // appended to the file later is not sent.
    visitor.left = std::filesystem::file_size(path, error);
    if (!visitor.document || error) return false;
    sendHead(id, 200, visitor.left);
    feed(id, visitor);
    return true;
}

void Web::sendPage(Id id, int status, std::string_view text) {
    sendHead(id, status, text.size());
    sockets_.send(id, text);
    sockets_.close(id);
}

void Web::sendHead(Id id, int status, std::uintmax_t size) {
    sockets_.send(id, "HTTP/1.1 " + std::to_string(status) + " " + meaning(status) + "\r\nContent-Length: " +
                          std::to_string(size) + "\r\nCache-Control: no-cache\r\nConnection: close\r\n\r\n");
}

void Web::feed(Id id, Visitor& visitor) {
    std::vector<char> bytes(piece);
    // At most one piece is added to less than one waiting, so the queue stays below 128 KiB, under
    // the limit of 1 MiB. A document of 150,000 bytes goes as 65,536, 65,536 and 18,928, over
    // several updates if the line is slow.
    while (visitor.left > 0 && sockets_.unsent(id) < piece) {
        visitor.document.read(bytes.data(), static_cast<std::streamsize>(std::min(piece, visitor.left)));
        const auto count = static_cast<std::uintmax_t>(visitor.document.gcount());
        sockets_.send(id, {bytes.data(), count});
        visitor.since = now_;
        // Nothing more, though more was announced: the visitor sees that it is not whole.
        visitor.left = count > 0 ? visitor.left - count : 0;
    }
    if (visitor.left == 0) sockets_.close(id);
}

}  // namespace server

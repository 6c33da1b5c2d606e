/*
 * Sends web requests through one curl multi handle and hands out their answers inside update(). A
 * request becomes a Transfer in a map of ids; curl fills it through plain callbacks that note
 * bytes and flags and call nobody else. Each update() first lets curl work and marks what has
 * finished or run out of time, then goes over the ids and tells the callers, who may cancel or
 * send requests while being told. Registrations refer to the map weakly, by id, so they may
 * outlive the Http object.
 */
#include "engine/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <map>

namespace engine {
namespace {

using Easy = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
using List = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

// One request on its way. It is handed to curl by its address, so it never moves.
struct Transfer {
    Transfer(HttpRequest request, std::function<void(const HttpResponse&)> done)
        : request(std::move(request)), done(std::move(done)) {}

    HttpRequest request;
    std::function<void(const HttpResponse&)> done;
    HttpResponse response;
    // The engine's time at the first update.
    std::optional<double> start;
    bool connected = false, finished = false, tooLarge = false;
    std::uint64_t reported = 0;
    // curl writes its detailed reason here while it works. It starts empty because finish() takes
    // an empty text to mean that there is none.
    char reason[CURL_ERROR_SIZE] = "";
    // Declared before `easy`, so they are destroyed after it: curl doesn't copy these lists and
    // may refer to them until the handle is cleaned up.
    List headers{nullptr, curl_slist_free_all}, connectTo{nullptr, curl_slist_free_all};
    Easy easy{curl_easy_init(), curl_easy_cleanup};
};

// Takes a whole chunk or none of it, so the body never outgrows the limit and the subtraction
// can't wrap. With a limit of 10 and 8 bytes there, a chunk of 3 is refused because 3 > 2. To curl
// this is a mere write error; `tooLarge` tells finish() the real cause.
std::size_t receive(char* bytes, std::size_t, std::size_t count, void* pointer) {
    auto& transfer = *static_cast<Transfer*>(pointer);
    auto& body = transfer.response.body;
    if (count > transfer.request.sizeLimit - body.size()) {
        transfer.tooLarge = true;
        return CURL_WRITEFUNC_ERROR;
    }
    body.append(bytes, count);
    return count;
}

// curl calls this once a connection stands, just before it sends the request. From then on, the
// connect timeout no longer applies.
int connected(void* pointer, char*, char*, int, int) {
    static_cast<Transfer*>(pointer)->connected = true;
    return CURL_PREREQFUNC_OK;
}

void append(List& list, const std::string& line) {
    // The list is released first: curl returns the same head for a list that isn't empty, and
    // reset() would otherwise free what it has just been given.
    list.reset(curl_slist_append(list.release(), line.c_str()));
}

// Sends what is meant for the address's host, and nothing else, to another machine.
void redirect(Transfer& transfer) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, transfer.request.url.c_str(), 0) != CURLUE_OK) return;
    if (curl_url_get(url.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) return;
    const auto& address = transfer.request.address;
    const bool v6 = address.find(':') != address.npos;
    // The form is host:port:address:port. Both ports stay empty, so any port matches and is kept.
    // An IPv6 address needs brackets, as its own colons would be taken for separators.
    append(transfer.connectTo, std::string(host) + "::" + (v6 ? "[" + address + "]" : address) + ":");
    curl_free(host);
    curl_easy_setopt(transfer.easy.get(), CURLOPT_CONNECT_TO, transfer.connectTo.get());
}

void prepare(Transfer& transfer, const std::string& authorities) {
    CURL* easy = transfer.easy.get();
    const auto& request = transfer.request;
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    // Redirects are limited as well, so that a server can't lead a request to another kind of
    // address, such as a local file.
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    // The connection to the game server takes no proxy either.
    curl_easy_setopt(easy, CURLOPT_PROXY, "");
    // A cancelled request doesn't wait for the answer to "where is that host?".
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
    // Seen from what the server announces; receive() counts what it doesn't.
    curl_easy_setopt(easy, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(request.sizeLimit));
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.reason);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, receive);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, connected);
    curl_easy_setopt(easy, CURLOPT_PREREQDATA, &transfer);
    if (!authorities.empty()) curl_easy_setopt(easy, CURLOPT_CAINFO, authorities.c_str());
    if (request.body) {
        // curl reads the body from where it lies, without a copy, so it has to stay in the
        // Transfer unchanged. The explicit size lets it contain zero bytes.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body->data());
        // Without this, curl first asks large requests whether they are welcome, and waits a second for an
        // answer.
        append(transfer.headers, "Expect:");
    }
    for (const auto& [name, value] : request.headers) append(transfer.headers, name + ": " + value);
    // Set after the last append, because the first one creates the head of the list. Without any
    // headers this is null, and curl sends its usual ones.
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer.headers.get());
    if (!request.address.empty()) redirect(transfer);
}

HttpError errorOf(CURLcode code) {
    switch (code) {
        case CURLE_OK:
            return HttpError::none;
        case CURLE_URL_MALFORMAT:
        case CURLE_UNSUPPORTED_PROTOCOL:
            return HttpError::badRequest;
        case CURLE_COULDNT_RESOLVE_HOST:
            return HttpError::hostNotResolved;
        case CURLE_COULDNT_CONNECT:
            return HttpError::connectFailed;
        case CURLE_OPERATION_TIMEDOUT:
            return HttpError::timeout;
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_SSL_CACERT_BADFILE:
            return HttpError::insecure;
        default:
            return HttpError::broken;
    }
}

// Only records the outcome. The caller hears of it in tell(), when curl is no longer at work.
void finish(Transfer& transfer, HttpError error, std::string message) {
    transfer.finished = true;
    transfer.response.error = error;
    transfer.response.message = std::move(message);
    // Half an answer is none.
    if (error != HttpError::none) transfer.response.body.clear();
}

void finish(Transfer& transfer, CURLcode code) {
    long status = 0;
    curl_easy_getinfo(transfer.easy.get(), CURLINFO_RESPONSE_CODE, &status);
    transfer.response.status = static_cast<int>(status);
    // Asked before errorOf(), which would call the write error from receive() a broken connection.
    if (transfer.tooLarge || code == CURLE_FILESIZE_EXCEEDED) {
        return finish(transfer, HttpError::tooLarge,
                      "more than " + std::to_string(transfer.request.sizeLimit) + " bytes");
    }
    auto error = errorOf(code);
    // It was sent all the same: the server answered with something else, or led to somewhere else.
    if (error == HttpError::badRequest && transfer.connected) error = HttpError::broken;
    const std::string reason = *transfer.reason ? transfer.reason : curl_easy_strerror(code);
    finish(transfer, error, code == CURLE_OK ? "" : reason);
}

void checkTime(Transfer& transfer, double now) {
    // The clock starts at the first update, as send() isn't told the time. If that is at 100 with
    // the default limits, a request without a connection ends at 110, and one with a connection at
    // 120.
    if (!transfer.start) transfer.start = now;
    const double passed = now - *transfer.start;
    if (passed >= transfer.request.timeout) {
        finish(transfer, HttpError::timeout, "no whole answer in time");
    } else if (!transfer.connected && passed >= transfer.request.connectTimeout) {
        finish(transfer, HttpError::timeout, "no connection in time");
    }
}

}  // namespace

struct Http::Transfers {
    explicit Transfers(const std::string& authorities) : authorities(authorities) {}
    ~Transfers() {
        while (!all.empty()) remove(all.begin()->first);
    }

    std::uint64_t start(HttpRequest request, std::function<void(const HttpResponse&)> done) {
        const auto id = nextId++;
        // The map holds pointers, so the Transfer stays where it is while others come and go; curl
        // keeps its address from here on.
        auto& transfer = *(all[id] = std::make_unique<Transfer>(std::move(request), std::move(done)));
        prepare(transfer, authorities);
        curl_easy_setopt(transfer.easy.get(), CURLOPT_PRIVATE, &transfer);
        // This only queues the request. Its callbacks come from a later perform(), never from
        // inside send().
        curl_multi_add_handle(multi.get(), transfer.easy.get());
        return id;
    }

    void remove(std::uint64_t id) {
        const auto found = all.find(id);
        // An id is never used twice, so a registration that ends after its request was answered
        // finds nothing here and does no harm.
        if (found == all.end()) return;
        // Taken out first: what `done` holds may cancel further requests when it goes.
        const auto removed = all.extract(found);
        // The handle must leave the multi handle before it is cleaned up, which happens when
        // `removed` goes at the end.
        curl_multi_remove_handle(multi.get(), removed.mapped()->easy.get());
    }

    void perform(double now) {
        int running = 0;
        curl_multi_perform(multi.get(), &running);
        while (const auto message = curl_multi_info_read(multi.get(), &running)) {
            if (message->msg != CURLMSG_DONE) continue;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            finish(*transfer, message->data.result);
        }
        // Comes after curl's messages, so an answer that was completed in this very update counts,
        // even if its time has just run out.
        for (auto& [id, transfer] : all) {
            if (!transfer->finished) checkTime(*transfer, now);
        }
    }

    // Whoever is told may cancel this request or others, and send new ones.
    void tell(std::uint64_t id) {
        if (!all.contains(id)) return;
        if (auto& transfer = *all.at(id); transfer.response.body.size() > transfer.reported) {
            transfer.reported = transfer.response.body.size();
            curl_off_t expected = 0;
            curl_easy_getinfo(transfer.easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
            // A copy, since the callback may cancel this request and so destroy the Transfer that
            // holds the function. For the same reason, the id is looked up again afterwards.
            const auto progress = transfer.request.progress;
            if (progress)
                progress(transfer.reported, static_cast<std::uint64_t>(std::max<curl_off_t>(expected, 0)));
        }
        if (!all.contains(id) || !all.at(id)->finished) return;
        const auto done = std::move(all.at(id)->done);
        const auto response = std::move(all.at(id)->response);
        // Removed before `done` is called: ending the registration in there finds nothing to
        // cancel, and busy() no longer counts this request.
        remove(id);
        if (done) done(response);
    }

    std::string authorities;
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), curl_multi_cleanup};
    std::map<std::uint64_t, std::unique_ptr<Transfer>> all;
    std::uint64_t nextId = 1;
};

Http::Http(const std::string& authorities) : transfers_(std::make_shared<Transfers>(authorities)) {}
Http::~Http() = default;

Registration Http::send(HttpRequest request, std::function<void(const HttpResponse&)> done) {
    const auto id = transfers_->start(std::move(request), std::move(done));
    return Registration([transfers = std::weak_ptr(transfers_), id] {
        if (const auto all = transfers.lock()) all->remove(id);
    });
}

void Http::tell(HttpRequest request) {
    transfers_->start(std::move(request), nullptr);
}

void Http::update(double now) {
    // The last callback may drop this object.
    const auto transfers = transfers_;
    transfers->perform(now);
    // The ids are copied because callbacks change the map. What they send isn't in this list and
    // has its turn in the next update.
    std::vector<std::uint64_t> ids;
    for (const auto& [id, transfer] : transfers->all) ids.push_back(id);
    for (const auto id : ids) transfers->tell(id);
}

bool Http::busy() const {
    return !transfers_->all.empty();
}

std::string encodeUrl(std::string_view text) {
    // curl takes a length of 0 as a request to measure the text itself, but a string_view needn't
    // end with a zero.
    if (text.empty()) return {};
    const std::unique_ptr<char, decltype(&curl_free)> encoded(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    return encoded ? encoded.get() : "";
}

}  // namespace engine

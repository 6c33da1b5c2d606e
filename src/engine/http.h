#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/registration.h"

namespace engine {

struct HttpRequest {
    // http or https.
    std::string url;
    // With a body it is a POST, without one a GET.
    std::optional<std::string> body{};
    std::vector<std::pair<std::string, std::string>> headers{};
    // Connects to this address and asks nobody for the host's. The certificate must still be the host's.
    std::string address{};
    // Seconds until the connection stands, and until everything has arrived.
    double connectTimeout = 10, timeout = 20;
    // A longer answer is a failure. Few words are expected where nothing else is said.
    std::size_t sizeLimit = 1u << 20;
    // Bytes so far, and bytes in all: 0 while the server hasn't said.
    std::function<void(std::uint64_t received, std::uint64_t expected)> progress{};
};

// The numbers go into logs and reports: none ever changes its meaning.
enum class HttpError {
    none = 0,
    badRequest = 1,
    connectFailed = 2,
    timeout = 3,
    // The server couldn't prove to be the one that was asked for.
    insecure = 4,
    // The connection broke, or what came was no whole answer.
    broken = 5,
    hostNotResolved = 6,
    tooLarge = 7,
};

struct HttpResponse {
    HttpError error = HttpError::none;
    // In plain words; empty without an error.
    std::string message;
    // 0 when no answer came.
    int status = 0;
    std::string body;

    bool ok() const { return error == HttpError::none && status == 200; }
};

// Asks web servers. Everything goes on and completes inside update().
class Http {
 public:
    // Certificates are checked against the system's authorities, or against those in a file.
    explicit Http(const std::string& authorities = {});
    ~Http();

    // Ending the registration cancels the request, and `done` is not called any more. It is called once in
    // every other case, never inside send().
    Registration send(HttpRequest request, std::function<void(const HttpResponse&)> done);
    // Reports and the like: nobody waits for an answer, and whoever sent it may be gone.
    void tell(HttpRequest request);

    // Once a frame, with the engine's time in seconds.
    void update(double now);
    // Servers take their time whatever the speed of the game: while this is true, a turned clock should wait.
    bool busy() const;

 private:
    struct Transfers;
    std::shared_ptr<Transfers> transfers_;
};

// A text as it may stand in the query of an address, or in the body of a form.
std::string encodeUrl(std::string_view text);

}  // namespace engine

/*
 * Runs the HTTP client against small servers in the same process and thread. The servers are built
 * on SocketServer: one sends prepared bytes for each path, the other speaks TLS with a certificate
 * made on the spot. Nothing moves by itself, so each test updates server and client in turn until
 * an answer is there. Time is a number handed to Http::update, which lets timeouts be tested
 * without waiting. The cases cover framing, redirects, size limits, failed connections, cancelling
 * from within callbacks and the check of certificates.
 */
#include "engine/http.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <map>

#include "engine/files.h"
#include "engine/socket.h"
#include "patience.h"
#include "temporary_folder.h"

namespace {

using engine::Http;
using engine::HttpError;
using engine::HttpRequest;
using engine::HttpResponse;
using engine::SocketServer;

// Says to each path exactly what a test has written for it, sound or not.
class Web {
 public:
    // Port 0 lets the system choose a free one, which url() then asks the server for.
    Web() { EXPECT_TRUE(server.listen(0)); }

    std::string url(const std::string& path, const std::string& host = "127.0.0.1") const {
        return "http://" + host + ":" + std::to_string(server.port()) + path;
    }

    // Both sides work until `reached`. The clock stands still unless a test moves it.
    void until(Http& http, const std::function<bool()>& reached) {
        for (Patience patience; !reached();) {
            // A failed ASSERT leaves only this function, and the caller goes on. That is why ask()
            // copes with an answer that never came.
            ASSERT_FALSE(patience.ends());
            server.update(0);
            http.update(now);
        }
    }

    HttpResponse ask(HttpRequest request) {
        Http http;
        std::optional<HttpResponse> answer;
        const auto asked =
            http.send(std::move(request), [&](const HttpResponse& response) { answer = response; });
        until(http, [&] { return answer.has_value(); });
        EXPECT_FALSE(http.busy());
        return answer.value_or(HttpResponse());
    }

    // The key is the path just as it stands in the request, so a blank has to be written as %20.
    std::map<std::string, std::string> pages;
    // Whole requests, as they came.
    std::vector<std::string> asked;
    // In seconds, and passed to each Http::update by until().
    double now = 0;

 private:
    // A request may come in several pieces. They are gathered for each connection until the head
    // and the announced body are complete.
    void receive(SocketServer::Id id, std::string_view bytes) {
        auto& request = requests_[id] += bytes;
        const auto head = request.find("\r\n\r\n");
        if (head == std::string::npos) return;
        const auto length = request.find("Content-Length: ");
        // Without the header, find gives npos, which is not below head, so the body counts as
        // empty. The same goes for a match inside the body. 16 is the length of "Content-Length:
        // ".
        const auto body = length < head ? std::stoul(request.substr(length + 16)) : 0;
        if (request.size() < head + 4 + body) return;
        // Takes what lies between the first two blanks. In "GET /length HTTP/1.1" they are at 3
        // and 11, so 7 characters from 4 on. Starting the second search at 5 is past the first
        // blank for both GET and POST.
        const auto path = request.substr(request.find(' ') + 1, request.find(' ', 5) - request.find(' ') - 1);
        // Empties the buffer of this connection too, so that another request on it starts afresh.
        asked.push_back(std::exchange(request, {}));
        // An unknown path creates an empty page: nothing is sent and the connection closes.
        const auto& page = pages[path];
        server.send(id, page);
        // A page ending in "..." leaves the connection open, like a server that has more to say
        // but does not go on.
        if (!page.ends_with("...")) server.close(id);
    }

    std::map<SocketServer::Id, std::string> requests_;

 public:
    // Declared last, because its callback uses the members above: it is created after them and
    // destroyed before them.
    SocketServer server{{.received = [this](auto id, std::string_view bytes) { receive(id, bytes); }}};
};

TEST(Http, TellsAWholeAnswerFromEverythingElse) {
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    const struct {
        std::string name, page;
        HttpError error;
        int status;
        std::string body;
    } cases[] = {
        {"length", ok + "Content-Length: 5\r\n\r\nhello", HttpError::none, 200, "hello"},
        {"chunks", ok + "Transfer-Encoding: chunked\r\n\r\n3\r\nhel\r\n2\r\nlo\r\n0\r\n\r\n", HttpError::none,
         200, "hello"},
        {"until it closes", ok + "\r\nhello", HttpError::none, 200, "hello"},
        {"more than announced", ok + "Content-Length: 2\r\n\r\nhello", HttpError::none, 200, "he"},
        {"not found", "HTTP/1.1 404 No\r\nContent-Length: 2\r\n\r\nno", HttpError::none, 404, "no"},
        {"moved", "HTTP/1.1 302 Moved\r\nLocation: /length\r\nContent-Length: 2\r\n\r\nxx", HttpError::none,
         200, "hello"},
        {"cut", ok + "Content-Length: 50\r\n\r\nhello", HttpError::broken, 200, ""},
        {"cut chunk", ok + "Transfer-Encoding: chunked\r\n\r\n30\r\nhel", HttpError::broken, 200, ""},
        {"bad chunk", ok + "Transfer-Encoding: chunked\r\n\r\nzz\r\nhel", HttpError::broken, 200, ""},
        {"nothing", "", HttpError::broken, 0, ""},
        {"no http", "hello", HttpError::broken, 0, ""},
        {"in circles", "HTTP/1.1 302 Moved\r\nLocation: /in%20circles\r\n\r\n", HttpError::broken, 302, ""},
        {"to a file", "HTTP/1.1 302 Moved\r\nLocation: file:///etc/passwd\r\n\r\n", HttpError::broken, 302,
         ""},
        {"large", ok + "Content-Length: 5000\r\n\r\n...", HttpError::tooLarge, 200, ""},
        {"endless", ok + "\r\n" + std::string(5000, 'x') + "...", HttpError::tooLarge, 200, ""},
    };
    Web web;
    // Escapes blanks so that the names of the cases can serve as paths. The redirect of "in
    // circles" leads back to its own escaped path.
    const auto path = [](std::string name) {
        for (auto blank = name.find(' '); blank != name.npos; blank = name.find(' '))
            name.replace(blank, 1, "%20");
        return "/" + name;
    };
    // All pages have to be there before the first request, since "moved" leads to the page of
    // another case.
    for (const auto& one : cases) web.pages[path(one.name)] = one.page;
    for (const auto& one : cases) {
        // With the limit of 1000, "large" fails by its announced 5000 although only three bytes
        // follow. "endless" announces nothing and fails by what really arrives.
        const auto answer = web.ask({.url = web.url(path(one.name)), .sizeLimit = 1000});
        EXPECT_EQ(answer.error, one.error) << one.name << ": " << answer.message;
        EXPECT_EQ(answer.message.empty(), one.error == HttpError::none) << one.name;
        // The status is kept even when the body fails: a cut answer still has 200, but its body is
        // empty. Where no valid head came, the status is 0.
        EXPECT_EQ(answer.status, one.status) << one.name;
        EXPECT_EQ(answer.body, one.body) << one.name;
    }
}

TEST(Http, FailsWithoutAServer) {
    Web web;
    // A label in a host name may have at most 63 characters, and .invalid is reserved, so this
    // name can never be resolved.
    const std::string noHost = "http://" + std::string(70, 'a') + ".invalid/";
    EXPECT_EQ(web.ask({.url = noHost}).error, HttpError::hostNotResolved);
    EXPECT_EQ(web.ask({.url = "http://127.0.0.1:1/"}).error, HttpError::connectFailed);
    // Only http and https with a host are accepted. Other addresses are refused as bad requests,
    // not as failed connections.
    for (const auto url : {"file:///etc/passwd", "ftp://127.0.0.1/", "http://", ""}) {
        EXPECT_EQ(web.ask({.url = url}).error, HttpError::badRequest) << url;
    }
}

TEST(Http, SendsBodyAndHeadersToTheAddressItIsGiven) {
    Web web;
    web.pages["/report"] = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
    // The long tail makes the body too big to count on its arriving in one piece.
    const std::string body = "msg=" + engine::encodeUrl("{\"a\":1} 中~") + std::string(5000, 'x');
    const auto answer = web.ask({.url = web.url("/report", "game.invalid"),
                                 .body = body,
                                 .headers = {{"X-Kind", "report"}},
                                 .address = "127.0.0.1"});
    EXPECT_TRUE(answer.ok()) << answer.message;
    ASSERT_EQ(web.asked.size(), 1u);
    const auto& request = web.asked.front();
    // No method was given, so it is the body that makes this a POST. The comparison stops before
    // the port, which differs from run to run.
    EXPECT_TRUE(request.starts_with("POST /report HTTP/1.1\r\nHost: game.invalid:")) << request;
    EXPECT_NE(request.find("\r\nX-Kind: report\r\n"), std::string::npos);
    EXPECT_TRUE(request.ends_with(body));
    EXPECT_TRUE(body.starts_with("msg=%7B%22a%22%3A1%7D%20%E4%B8%AD~x"));
}

TEST(Http, GivesUpByTheEnginesClock) {
    Web web;
    web.pages["/slow"] = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhello...";
    Http http;
    std::vector<HttpError> errors;
    std::pair<std::uint64_t, std::uint64_t> progress;
    const auto keep = [&](const HttpResponse& response) { errors.push_back(response.error); };
    const auto slow = http.send({.url = web.url("/slow"),
                                 .timeout = 20,
                                 .progress =
                                     [&](auto received, auto all) {
                                         progress = {received, all};
                                     }},
                                keep);
    // This server never begins with the handshake.
    const auto secure = http.send({.url = "https" + web.url("/slow").substr(4), .connectTimeout = 5}, keep);
    // Both connections must stand before the clock moves. The 8 bytes received are "hello...", out
    // of the 100 announced.
    web.until(http, [&] { return progress.first == 8 && web.server.connections() == 2; });
    EXPECT_EQ(progress.second, 100u);
    EXPECT_TRUE(errors.empty());
    web.now += 5;
    http.update(web.now);
    // At 5 seconds only the connection without a handshake is given up. The other one is connected
    // already and has its 20 seconds for the whole request.
    EXPECT_EQ(errors, std::vector{HttpError::timeout});
    // 5 + 14.9 = 19.9 is still in time; another 0.2 makes 20.1 and ends the slow request.
    web.now += 14.9;
    http.update(web.now);
    EXPECT_EQ(errors.size(), 1u);
    web.now += 0.2;
    http.update(web.now);
    EXPECT_EQ(errors, (std::vector{HttpError::timeout, HttpError::timeout}));
    EXPECT_FALSE(http.busy());
}

// Whoever is told may end other requests, begin new ones, or drop the whole client.
TEST(Http, MayBeEndedFromInside) {
    Web web;
    web.pages["/page"] = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";
    web.pages["/slow"] = "HTTP/1.1 200 OK\r\n\r\n...";
    auto http = std::make_unique<Http>();
    const auto never = [](const HttpResponse&) { FAIL(); };
    // Declared before the requests, because the callbacks assign or end them while the requests
    // run.
    engine::Registration inProgress, second, third;
    auto cancelled = http->send({.url = web.url("/slow")}, never);
    inProgress =
        http->send({.url = web.url("/slow"), .progress = [&](auto, auto) { inProgress.end(); }}, never);
    int answers = 0;
    // Within one callback this ends another request and starts a new one, so the client must bear
    // changes to its list of requests while it is going through it.
    const auto first = http->send({.url = web.url("/page")}, [&](const HttpResponse&) {
        ++answers;
        cancelled.end();
        second = http->send({.url = web.url("/page")}, [&](const HttpResponse&) { ++answers; });
    });
    // Not being busy shows that the two ended requests are gone as well, not just that they kept
    // quiet.
    web.until(*http, [&] { return answers == 2 && !http->busy(); });
    // Still running when the client is dropped below, and must not be told anything even then.
    const auto unheard = http->send({.url = web.url("/slow")}, never);
    third = http->send({.url = web.url("/page")}, [&](const HttpResponse&) {
        ++answers;
        http.reset();
    });
    // The callback destroys the client from inside its own update(), so the pointer is checked
    // anew before each round.
    while (http) {
        web.server.update(0);
        http->update(0);
    }
    EXPECT_EQ(answers, 3);
}

// --- certificates ---

template <class Object, void (*free)(Object*)>
struct Free {
    // The function to call is part of the type, so the smart pointers below need no deleter passed
    // to them.
    void operator()(Object* object) const { free(object); }
};
using Key = std::unique_ptr<EVP_PKEY, Free<EVP_PKEY, EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Free<X509, X509_free>>;

// Signed by itself, for one host name.
Certificate certify(const std::string& host, EVP_PKEY* key) {
    Certificate certificate(X509_new());
    // Versions count from zero, so 2 means X.509 version 3, the one that allows extensions.
    X509_set_version(certificate.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
    // Valid from an hour ago until an hour from now, so a fresh one is never too young.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key);
    // Points into the certificate, which keeps ownership. The entry added to it is therefore the
    // subject's, and using it as issuer too makes the certificate self-signed.
    const auto name = X509_get_subject_name(certificate.get());
    const auto text = reinterpret_cast<const unsigned char*>(host.c_str());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    // Clients compare the host with this alternative name. The certificate receives a copy, so the
    // extension is freed here.
    const auto names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("DNS:" + host).c_str());
    X509_add_ext(certificate.get(), names, -1);
    X509_EXTENSION_free(names);
    // Comes last, since the signature covers everything that was set before.
    X509_sign(certificate.get(), key, EVP_sha256());
    return certificate;
}

// Answers every request over TLS with "ok".
class SecureWeb {
 public:
    explicit SecureWeb(const std::string& host)
        : key_(EVP_EC_gen("P-256")), certificate_(certify(host, key_.get())) {
        SSL_CTX_use_certificate(context_.get(), certificate_.get());
        SSL_CTX_use_PrivateKey(context_.get(), key_.get());
        EXPECT_TRUE(server.listen(0));
    }

    // Lets a test hand this certificate to the client as one to trust.
    void writeCertificate(const std::filesystem::path& path) const {
        const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "w"),
                                                                   std::fclose);
        PEM_write_X509(file.get(), certificate_.get());
    }

 private:
    using Session = std::unique_ptr<SSL, Free<SSL, SSL_free>>;

    void connect(SocketServer::Id id) {
        auto& session = sessions_[id] = Session(SSL_new(context_.get()));
        // TLS runs over two memory buffers instead of a socket: receive() fills one and empties
        // the other. The session takes ownership of both.
        SSL_set_bio(session.get(), BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
        SSL_set_accept_state(session.get());
    }

    void receive(SocketServer::Id id, std::string_view bytes) {
        const auto session = sessions_.at(id).get();
        BIO_write(SSL_get_rbio(session), bytes.data(), static_cast<int>(bytes.size()));
        char buffer[16384];
        // SSL_read also carries the handshake forward and gives a positive number only once
        // decrypted data is there. Until then no answer is written.
        if (SSL_read(session, buffer, sizeof buffer) > 0) {
            constexpr std::string_view answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";
            SSL_write(session, answer.data(), answer.size());
        }
        // Runs after each piece of input, not only after an answer, because the server's part of
        // the handshake also lands in this buffer and the client waits for it.
        for (int count; (count = BIO_read(SSL_get_wbio(session), buffer, sizeof buffer)) > 0;) {
            server.send(id, {buffer, static_cast<std::size_t>(count)});
        }
    }

    Key key_;
    Certificate certificate_;
    std::unique_ptr<SSL_CTX, Free<SSL_CTX, SSL_CTX_free>> context_{SSL_CTX_new(TLS_server_method())};
    std::map<SocketServer::Id, Session> sessions_;

 public:
    // Comes after the sessions and the context that its callbacks use, and so is destroyed before
    // them.
    SocketServer server{{.connected = [this](auto id, const std::string&) { connect(id); },
                         .received = [this](auto id, std::string_view bytes) { receive(id, bytes); }}};
};

// A request to an address that was looked up elsewhere still trusts only the host that it is meant for.
TEST(Http, ChecksTheCertificateOfTheHostAtAnyAddress) {
    const TemporaryFolder folder;
    SecureWeb web("game.invalid");
    web.writeCertificate(folder / "trusted.pem");
    // The server is the same in all three cases. First host and authority match, then the host is
    // not the one in the certificate, and last the certificate is not among the trusted ones.
    const struct {
        std::string host, authorities;
        HttpError error;
    } cases[] = {{"game.invalid", folder / "trusted.pem", HttpError::none},
                 {"other.invalid", folder / "trusted.pem", HttpError::insecure},
                 {"game.invalid", "", HttpError::insecure}};
    for (const auto& one : cases) {
        // Each case gets a new client, because the trusted authorities are given when it is made.
        Http http(one.authorities);
        std::optional<HttpResponse> answer;
        const auto url = "https://" + one.host + ":" + std::to_string(web.server.port()) + "/";
        const auto asked = http.send({.url = url, .address = "127.0.0.1"},
                                     [&](const HttpResponse& response) { answer = response; });
        while (!answer) {
            web.server.update(0);
            http.update(0);
        }
        EXPECT_EQ(answer->error, one.error) << one.host << ": " << answer->message;
        EXPECT_EQ(answer->body, one.error == HttpError::none ? "ok" : "");
    }
}

}  // namespace

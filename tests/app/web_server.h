#pragma once

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/socket.h"

// A web server that answers what a test has written for each path, and writes down what it was asked.
class WebServer {
 public:
    WebServer() { EXPECT_TRUE(server.listen(0)); }

    std::string address(const std::string& host = "127.0.0.1") const {
        return "http://" + host + ":" + std::to_string(server.port());
    }
    // How often a path was asked for.
    int asked(std::string_view path) const {
        int count = 0;
        for (const std::string& request : requests) {
            const std::string_view rest = std::string_view(request).substr(request.find(' ') + 1);
            if (rest.starts_with(path) && (rest[path.size()] == ' ' || rest[path.size()] == '?')) ++count;
        }
        return count;
    }

    std::map<std::string, std::string> pages;
    // What the other paths say; without it, they are not there.
    std::string answer;
    // Paths that never answer.
    std::set<std::string> silent;
    // Whole, as they came.
    std::vector<std::string> requests;

    engine::SocketServer server{{.received = [this](auto id, std::string_view bytes) { reply(id, bytes); }}};

 private:
    void reply(engine::SocketServer::Id id, std::string_view request) {
        requests.emplace_back(request);
        const auto begin = request.find(' ') + 1;
        const std::string path(request.substr(begin, request.find_first_of(" ?", begin) - begin));
        if (silent.contains(path)) return;
        const auto page = pages.find(path);
        const bool found = page != pages.end() || !answer.empty();
        const std::string& text = page == pages.end() ? answer : page->second;
        server.send(id, std::string("HTTP/1.1 ") + (found ? "200 OK" : "404 Not Found") +
                            "\r\nConnection: close\r\nContent-Length: " + std::to_string(text.size()) +
                            "\r\n\r\n" + text);
        server.close(id);
    }
};

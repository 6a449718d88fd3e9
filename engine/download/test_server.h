// For tests: a web server that does as it is told, well or badly.
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>
#include <string>
#include <thread>

// Answers requests on this machine, one after the other; `answer` gets the path asked for.
class Server {
public:
    using Send = std::function<bool(const std::string&)>;  // false when the other side has gone

    explicit Server(std::function<void(const std::string& path, const Send& send)> answer) {
        ::setenv("no_proxy", "127.0.0.1", 1);
        sockaddr_in where{};
        where.sin_family = AF_INET;
        where.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof where;
        EXPECT_EQ(::bind(listener, reinterpret_cast<sockaddr*>(&where), size), 0);
        EXPECT_EQ(::listen(listener, 8), 0);
        ::getsockname(listener, reinterpret_cast<sockaddr*>(&where), &size);
        port = ntohs(where.sin_port);
        worker = std::thread([this, answer] {
            for (int client; (client = ::accept(listener, nullptr, nullptr)) >= 0; ::close(client)) {
                char request[4096] = "";
                if (::recv(client, request, sizeof request - 1, 0) <= 0) continue;
                const std::string line(request);
                answer(line.substr(4, line.find(' ', 4) - 4), [client](const std::string& text) {
                    return ::send(client, text.data(), text.size(), MSG_NOSIGNAL) > 0;
                });
            }
        });
    }
    ~Server() {
        ::shutdown(listener, SHUT_RDWR);
        worker.join();
        ::close(listener);
    }
    std::string address(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(port) + path;
    }

private:
    const int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    int port = 0;
    std::thread worker;
};

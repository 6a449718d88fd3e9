#include "engine/download/download.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <thread>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {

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

void wait(const Download& download) {
    const auto end = Clock::now() + 20s;
    while (!download.done() && Clock::now() < end)
        std::this_thread::sleep_for(1ms);
    ASSERT_TRUE(download.done());
}

}  // namespace

TEST(Download, TellsProgressAndHandsOverTheWholeFile) {
    std::atomic<bool> goOn = false;
    const Server server([&](const std::string& path, const Server::Send& send) {
        if (path == "/moved") {
            send(
                "HTTP/1.1 302 Found\r\nLocation: /file\r\nContent-Length: 4\r\nConnection: "
                "close\r\n\r\ngone");
            return;
        }
        send("HTTP/1.1 200 OK\r\nContent-Length: 400\r\n\r\n" + std::string(100, 'a'));
        while (!goOn)
            std::this_thread::sleep_for(1ms);
        send(std::string(300, 'b'));
    });
    const Download download(server.address("/moved"));
    while (download.progress() == 0 && !download.done())
        std::this_thread::sleep_for(1ms);
    EXPECT_FLOAT_EQ(download.progress(), 0.25f);
    EXPECT_FALSE(download.done());
    goOn = true;
    wait(download);
    EXPECT_EQ(download.error(), "");
    EXPECT_EQ(download.body(), std::string(100, 'a') + std::string(300, 'b'));
    EXPECT_EQ(download.progress(), 1);
}

TEST(Download, FailsWithoutAFile) {
    const std::string secret = testing::TempDir() + "armourer-secret-" + std::to_string(::getpid());
    std::ofstream(secret) << "secret";
    const Server server([&](const std::string& path, const Server::Send& send) {
        if (path == "/missing") send("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone");
        if (path == "/cut") send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
        if (path == "/to-disk")
            send("HTTP/1.1 302 Found\r\nLocation: file://" + secret + "\r\nContent-Length: 0\r\n\r\n");
        if (path == "/endless" && send("HTTP/1.1 200 OK\r\n\r\n")) {
            while (send(std::string(1000, 'x'))) {
            }
        }
        if (path == "/stalled") {
            send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
            std::this_thread::sleep_for(1500ms);
        }
        if (path == "/dripping" && send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n")) {
            while (send("x"))
                std::this_thread::sleep_for(100ms);
        }
    });
    const DownloadLimits limits{.largestSize = 100000, .stalledSeconds = 1, .totalSeconds = 2};
    for (const char* path : {"/missing", "/cut", "/to-disk", "/endless", "/stalled", "/dripping"}) {
        const Download download(server.address(path), limits);
        wait(download);
        EXPECT_NE(download.error(), "") << path;
        EXPECT_EQ(download.body(), "") << path;
    }
    const Download fromDisk("file://" + secret);
    wait(fromDisk);
    EXPECT_EQ(fromDisk.body(), "secret");
    ::unlink(secret.c_str());
}

TEST(Download, GoesAwayWithoutWaitingForTheServer) {
    std::atomic<bool> goOn = false;
    const Server server([&](const std::string&, const Server::Send&) {
        while (!goOn)
            std::this_thread::sleep_for(1ms);
    });
    auto download = std::make_unique<Download>(server.address("/"));
    std::this_thread::sleep_for(100ms);
    const auto start = Clock::now();
    download.reset();
    EXPECT_LT(Clock::now() - start, 100ms);
    goOn = true;
}

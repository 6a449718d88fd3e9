/*
 * Runs downloads against a local server whose answers are complete, broken, endless or missing.
 * Where the moment matters, an atomic flag holds the server back while the test looks at the
 * download. The flag is declared before the server, whose destructor joins the thread that reads
 * it.
 */
#include "engine/download/download.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <fstream>

#include "engine/download/test_server.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {

// Gives up after 20 seconds, so that a download that hangs fails the test instead of blocking it.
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
            // The server closes each connection after its answer, so curl must open another for
            // /file. The text "gone" may show up neither in the body nor in the progress.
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
    // 100 of the promised 400 bytes; the rest waits for `goOn`.
    EXPECT_FLOAT_EQ(download.progress(), 0.25f);
    EXPECT_FALSE(download.done());
    goOn = true;
    wait(download);
    EXPECT_EQ(download.error(), "");
    EXPECT_EQ(download.body(), std::string(100, 'a') + std::string(300, 'b'));
    EXPECT_EQ(download.progress(), 1);
}

TEST(Download, FailsWithoutAFile) {
    // The process number keeps test runs at the same time from sharing the file.
    const std::string secret = testing::TempDir() + "armourer-secret-" + std::to_string(::getpid());
    std::ofstream(secret) << "secret";
    const Server server([&](const std::string& path, const Server::Send& send) {
        if (path == "/missing") send("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone");
        if (path == "/cut") send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
        // The file exists and can be read, so this fails only because the redirect is refused;
        // `fromDisk` below reads the same file directly.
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
    // /endless passes 100000 bytes with its 101st piece, and /stalled is silent for 1.5 seconds,
    // longer than the 1 allowed. /dripping sends a byte every 0.1 seconds and so never stalls, but
    // its 100 bytes would need about 10 seconds and meet the total of 2.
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
    // Time for the worker to connect and begin waiting for an answer.
    std::this_thread::sleep_for(100ms);
    const auto start = Clock::now();
    download.reset();
    EXPECT_LT(Clock::now() - start, 100ms);
    // Lets the answer return; otherwise the server's destructor would wait for its thread for
    // ever.
    goOn = true;
}

#include "testing/aside.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <system_error>
#include <thread>

#include "engine/audio/voices.h"
#include "engine/base/files.h"

namespace {

int toOriginal = -1;            // in a copy
constexpr char kAnswer = '\0';  // what the attempt tells comes after it

void writeAll(int pipe, const std::string& text) {
    for (size_t written = 0; written < text.size();) {
        const ssize_t more = write(pipe, text.data() + written, text.size() - written);
        if (more <= 0) return;
        written += static_cast<size_t>(more);
    }
}

// A copy gets only this thread, but also the locks that others at work hold just then: it would wait for them
// for ever. Letters that are drawn start threads that go on for some milliseconds.
void waitForOtherThreads() {
    const auto areAtWork = [] {
        const std::filesystem::directory_iterator threads("/proc/self/task");
        return std::count_if(begin(threads), end(threads), [](const auto& thread) {
                   const std::string state = readFile(thread.path() / "stat").value_or("");
                   return state.find(") S") == std::string::npos && !state.empty();
               }) > 1;
    };
    for (int trials = 0; areAtWork(); ++trials) {
        if (trials == 10000) throw std::logic_error("Another thread goes on: the process can't be copied.");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

}  // namespace

void tellIfCrashed(const std::string& next) {
    if (toOriginal >= 0) writeAll(toOriginal, next);
}

std::string tryAside(const std::function<std::string()>& attempt) {
    int ends[2];
    if (pipe(ends) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
    waitForOtherThreads();
    std::fflush(nullptr);  // else the copy would write it again
    const pid_t copy = fork();
    if (copy < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (copy == 0) {
        close(ends[0]);
        Voices::areOff = true;
        toOriginal = ends[1];
        try {
            writeAll(ends[1], kAnswer + attempt());
        } catch (const std::exception& failure) {
            writeAll(ends[1], std::string("it threw: ") + failure.what());
        }
        std::fflush(nullptr);
        _exit(0);  // without the destructors and the report of leaks, which are the original's
    }
    close(ends[1]);
    std::string told;
    char buffer[4096];
    for (ssize_t read_ = 0; (read_ = read(ends[0], buffer, sizeof buffer)) > 0;)
        told.append(buffer, static_cast<size_t>(read_));
    close(ends[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    const size_t answer = told.find(kAnswer);
    if (answer != std::string::npos) told.erase(0, answer + 1);
    return status == 0 ? told : told + " it crashed, status " + std::to_string(status);
}

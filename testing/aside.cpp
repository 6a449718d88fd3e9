#include "testing/aside.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <system_error>

#include "engine/audio/voices.h"

namespace {

void writeAll(int pipe, const std::string& text) {
    for (size_t written = 0; written < text.size();) {
        const ssize_t more = write(pipe, text.data() + written, text.size() - written);
        if (more <= 0) return;
        written += static_cast<size_t>(more);
    }
}

}  // namespace

std::string tryAside(const std::function<std::string()>& attempt) {
    int ends[2];
    if (pipe(ends) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
    std::fflush(nullptr);  // else the copy would write it again
    const pid_t copy = fork();
    if (copy < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (copy == 0) {
        close(ends[0]);
        Voices::areOff = true;
        try {
            writeAll(ends[1], attempt());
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
    return status == 0 ? told : told + " it crashed, status " + std::to_string(status);
}

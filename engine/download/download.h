// Fetching a file from the network, or from the disk by its address, while the program goes on.
#pragma once

#include <memory>
#include <string>

struct DownloadLimits {
    size_t largestSize = 32 << 20;  // bytes
    int stalledSeconds = 30;        // longest wait for more of the file
    int totalSeconds = 600;
};

// Starts at once, from an http, https or file address. Given up when the object goes.
class Download {
public:
    explicit Download(const std::string& address, const DownloadLimits& limits = {});
    ~Download();

    bool done() const;
    // From 0, as long as nothing has arrived, to 1.
    float progress() const;

    // Once done: what went wrong, empty when all went well; and the whole file.
    const std::string& error() const;
    const std::string& body() const;

private:
    struct Transfer;
    std::unique_ptr<Transfer> transfer;
};

/*
 * Runs one libcurl transfer on a worker thread, started by the constructor of Transfer. The worker
 * alone writes `body` and `error` and sets `done` last, so the owner may read those two only after
 * it has seen `done`. Meanwhile the owner can ask for the atomic `progress`. Destruction sets
 * `cancelled`, wakes the worker and joins it.
 */
#include "engine/download/download.h"

#include <curl/curl.h>

#include <atomic>
#include <chrono>
#include <thread>

using Clock = std::chrono::steady_clock;

// Works on a thread of its own: reading the certificates alone would take longer than a frame.
struct Download::Transfer {
    const DownloadLimits limits;
    std::string body;
    std::string error;
    std::atomic<float> progress = 0;
    std::atomic<bool> done = false;
    std::atomic<bool> cancelled = false;

    // A multi handle for a single request, because its poll can be woken from another thread.
    CURLM* const transfers = curl_multi_init();
    CURL* const request = curl_easy_init();
    char reason[CURL_ERROR_SIZE] = "";
    // Counts from the construction, so a slow connection can use up the longest wait too.
    Clock::time_point lastArrival = Clock::now();
    std::thread worker;

    Transfer(const std::string& address, const DownloadLimits& given);
    ~Transfer();
    void run();
    static size_t receive(const char* bytes, size_t one, size_t count, Transfer* self);
};

Download::Transfer::Transfer(const std::string& address, const DownloadLimits& given) : limits(given) {
    curl_easy_setopt(request, CURLOPT_URL, address.c_str());
    curl_easy_setopt(request, CURLOPT_PROTOCOLS_STR, "http,https,file");
    // Narrower than for the first address: a redirect must not lead to a file on the disk.
    curl_easy_setopt(request, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(request, CURLOPT_MAXREDIRS, 10L);
    // Otherwise the page that comes with a 404 would pass for the file.
    curl_easy_setopt(request, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(request, CURLOPT_TIMEOUT, static_cast<long>(limits.totalSeconds));
    curl_easy_setopt(request, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request, CURLOPT_QUICK_EXIT, 1L);  // else giving up waits for the name look-up
    curl_easy_setopt(request, CURLOPT_ERRORBUFFER, reason);
    curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, &Transfer::receive);
    curl_easy_setopt(request, CURLOPT_WRITEDATA, this);
    curl_multi_add_handle(transfers, request);
    // Last, as the worker uses the handles and options set above.
    worker = std::thread(&Transfer::run, this);
}

Download::Transfer::~Transfer() {
    cancelled = true;
    // Ends a poll that could otherwise last up to 200 ms; the join must then come before the
    // clean-up of the handles the worker uses.
    curl_multi_wakeup(transfers);
    worker.join();
    curl_multi_remove_handle(transfers, request);
    curl_easy_cleanup(request);
    curl_multi_cleanup(transfers);
}

void Download::Transfer::run() {
    const std::chrono::seconds longestWait(limits.stalledSeconds);
    int running = 1;
    while (running && !cancelled && error.empty()) {
        curl_multi_perform(transfers, &running);
        // Returns after 200 ms even when nothing happens, so that the check below also runs on a
        // silent connection.
        if (running) curl_multi_poll(transfers, nullptr, 0, 200, nullptr);
        if (running && Clock::now() - lastArrival > longestWait)
            error = "Nothing arrived for " + std::to_string(limits.stalledSeconds) + " seconds";
    }
    int others = 0;
    const CURLMsg* end = curl_multi_info_read(transfers, &others);
    // When `receive` broke off the transfer, its own reason stays instead of curl's general write
    // error.
    if (end && end->data.result != CURLE_OK && error.empty())
        error = *reason ? reason : curl_easy_strerror(end->data.result);
    if (error.empty())
        progress = 1;
    else
        body.clear();
    done = true;
}

size_t Download::Transfer::receive(const char* bytes, size_t, size_t count, Transfer* self) {
    // Returning less than `count` makes curl end the transfer with an error.
    if (self->cancelled) return 0;
    if (self->body.size() + count > self->limits.largestSize) {
        self->error = "The file is larger than " + std::to_string(self->limits.largestSize) + " bytes";
        return 0;
    }
    self->body.append(bytes, count);
    self->lastArrival = Clock::now();
    curl_off_t total = 0;
    curl_easy_getinfo(self->request, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    // A server need not tell the size. What has arrived then still shows as progress.
    const auto whole = total > 0 ? static_cast<size_t>(total) : self->limits.largestSize;
    // With 100 of 400 bytes this is 0.25; with no size told and a limit of 32 MiB, 8 MiB give 0.25
    // as well.
    self->progress = static_cast<float>(self->body.size()) / static_cast<float>(whole);
    return count;
}

Download::Download(const std::string& address, const DownloadLimits& limits)
    : transfer(std::make_unique<Transfer>(address, limits)) {}

Download::~Download() = default;

bool Download::done() const {
    return transfer->done;
}
float Download::progress() const {
    return transfer->progress;
}
const std::string& Download::error() const {
    return transfer->error;
}
const std::string& Download::body() const {
    return transfer->body;
}

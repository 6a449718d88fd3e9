// How pictures are brought to the display. A menu changes them; the main loop applies them.
#pragma once

struct DisplayOptions {
    int samples = 0;             // for each pixel: 0, 2, 4 or 8
    bool isDrawnByCard = false;  // and not by the processor, to which every sample is work
    int syncInterval = 0;        // 1 waits for the display
};

inline DisplayOptions& displayOptions() {
    static DisplayOptions options;
    return options;
}

// How pictures are brought to the display. A menu changes them; the main loop applies them.
#pragma once

struct DisplayOptions {
    int samples = 0;       // for each pixel: 0, 2, 4 or 8
    int syncInterval = 0;  // 1 waits for the display
};

inline DisplayOptions& displayOptions() {
    static DisplayOptions options;
    return options;
}

// The drawing viewer: fetches the drawing of the current weapon and lets the user look at it from near.
#pragma once

#include <memory>

#include "engine/download/download.h"
#include "engine/scene/audio_source.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"

// On the picture, which lies in a view that moves it.
class zoomMaps : public Component {
public:
    FIELD(float, zoomSensity, 1, kAbove0);
    FIELD(const Clip*, soundClick);
    FIELD(Object*, btnReload);
    FIELD(Text*, txtProgress);

    // Scales of the picture; set when it arrives.
    Vec2 minScale{0}, maxScale{0}, newScale{0};
    DownloadLimits limits;

    zoomMaps();

    void ReloadMap();
    void CloseMap();

    void sceneStart() override;
    void frameUpdate() override;

private:
    void LoadImage();  // a step of it, once a frame
    void beginDownload();
    void onWaitingTimeTooLong();
    void onImgDownloadError();
    void showPicture(Image picture);
    void zoomBy(float change);

    RawPicture* img = nullptr;
    std::unique_ptr<Download> www;  // while it runs
    bool waitingTimeEnds = false;
    int tries = 0;
};

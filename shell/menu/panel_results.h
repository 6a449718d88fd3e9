// The results panel of the main menu: best times, points and medals with the current weapon.
#pragma once

#include "engine/scene/component.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"

class PanelResults : public Component {
public:
    FIELD(Object*, btnLeaderboardsA);
    FIELD(Object*, btnLeaderboardsD);
    FIELD(Object*, btnLeaderboardsDA);
    FIELD(Object*, txtGPGlimits);  // in place of those, for weapons without leaderboards
    FIELD(Object*, GPG_loggedIn);
    FIELD(Object*, GPG_loggedOut);
    FIELD(Text*, txtSyncStatus);

    FIELD(Text*, txtAssemblingResult);
    FIELD(Text*, txtDisasseblingResult);
    FIELD(Text*, txtDissAssResult);
    FIELD(Text*, txtAssemblingPoints);
    FIELD(Text*, txtDisasseblingPoints);
    FIELD(Text*, txtDissAssPoints);
    FIELD(Text*, txtOverallPoints);
    FIELD(Text*, txtOverallPoints2);
    FIELD(Text*, txtAssemblingForGoldTime);
    FIELD(Text*, txtDisasseblingForGoldTime);
    FIELD(Text*, txtDissAssForGoldTime);
    FIELD(Text*, txtAssemblingForGoldPoints);
    FIELD(Text*, txtDisasseblingForGoldPoints);
    FIELD(Text*, txtDissAssForGoldPoints);

    // The medals in the panel, on the buttons that start the modes, and on the one that leads to them.
    FIELD(PictureView*, imgAssemblingResult);
    FIELD(PictureView*, imgDisasseblingResult);
    FIELD(PictureView*, imgDissAssResult);
    FIELD(PictureView*, imgAResGameBtn);
    FIELD(PictureView*, imgDResGameBtn);
    FIELD(PictureView*, imgDAResGameBtn);
    FIELD(PictureView*, imgAResBtn);
    FIELD(PictureView*, imgDResBtn);
    FIELD(PictureView*, imgDAResBtn);
    FIELD(const Picture*, medalGold);
    FIELD(const Picture*, medalSilver);
    FIELD(const Picture*, medalBronze);
    FIELD(const Picture*, medalNomedal);
    FIELD(const Picture*, medalNoresult);

    // Once, when the menu starts.
    void OnStart();
    // Show the current weapon's results.
    void redrawResultPanel();
    void RedrawOverallPoints();

    void physicsUpdate() override;
};

// The first scene: settles the language and, where the program's data lie in a file of their own, looks for
// that file before all else.
#pragma once

#include "engine/base/settings.h"
#include "engine/ui/text.h"

class ChooseLang : public Component {
public:
    FIELD(Text*, errorText);
    FIELD(Object*, grpAndroidPermissions);  // the message with the button below
    FIELD(Object*, btnCheckPermissions);

    bool isSplittedAndroidBuild = isSettingOn("splitBuild");

    ChooseLang();

    void tryStartOnAndroid();
    void RequestPermissions();

    void sceneStart() override;
    void frameUpdate() override;

private:
    std::string findObstacle() const;
};

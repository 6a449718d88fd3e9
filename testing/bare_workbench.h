// A workbench without a game, for tests of what lies on it.
#pragma once

#include "core/parts/workbench.h"

class BareWorkbench : public Workbench {
public:
    void bar(DetailController*, Condition) override {}
    int hindrancesFor(const DetailController&) const override { return 0; }
    void describeOnce() override {}
    void hasReached(const DetailController&, int) override {}
    Fingers* fingers() const override { return nullptr; }
    std::vector<Box> coveredPicture() const override { return {}; }
    void turnPictureOver(float) override {}
};

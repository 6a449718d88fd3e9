// What a bolt carrier keeps together: the bolt, its cam pin, the firing pin, and the pin that retains that.
// They go into the loose carrier in this order, and come out the other way round.
#pragma once

#include <utility>
#include <vector>

#include "core/mechanisms/fire_control/carried_striker.h"

struct CarrierGroup {
    DetailDetachable* carrier;
    DetailDetachable* bolt;
    DetailDetachable* camPin;
    CarriedStriker* striker;
    DetailDetachable* strikerPin;

    // Write that order into the tables of the parts.
    void describeOrder() const;
    // The carrier may go into the weapon: with its bolt complete, or with none. The firing pin may come
    // later.
    Condition isReady() const;
    // When no finger takes each of them.
    std::vector<std::pair<DetailController*, Condition>> barred() const;
};

// What a phone does for the program, as far as a desktop can: going to the background, permissions, and the
// expansion file. The settings tell how this device answers.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class PhoneBridge {
public:
    // Send the program to the background; it keeps running.
    void moveTaskToBack();
    // How the window goes out of sight; without it the program stays where it is.
    std::function<void()> minimise;

    bool isPermissionGranted(const std::string& permission) const;
    // One of the two is called.
    void requestPermission(const std::string& permission, std::function<void()> granted,
                           std::function<void()> denied);

    // Whether the device can tell where expansion files lie, where that is, and the program's own one there.
    bool hasExpansionLocator() const;
    std::optional<std::filesystem::path> expansionFolder() const;
    std::optional<std::filesystem::path> mainExpansionFile() const;

private:
    bool asked = false;
};

std::unique_ptr<PhoneBridge>& phoneBridge();

// The program's window: makes the drawing surface, and turns what the system reports into `input()`. F11 lets
// it fill the screen, and makes it a window again.
#pragma once

#include <memory>
#include <string>

struct Image;

struct WindowOptions {
    std::string title;
    int width = 1280;
    int height = 720;
    bool isUnseen = false;  // only to draw pictures: needs no display
    bool fillsScreen = false;
};

class Window {
public:
    // Throws std::runtime_error with one clear line when there is no display, or none that can draw.
    explicit Window(const WindowOptions& options);
    ~Window();

    // Take in what happened since the last call. Where that is more than a step of the game, for the picture
    // took long, say how many steps are left: the mouse and fingers then move evenly over them. False once
    // the user closed the window.
    bool pollEvents(int stepsLeft = 1);
    // Show what was drawn.
    void present();
    // Whether it no longer shows that, since the last call: it was covered, or has another size.
    bool hasLostPicture();
    // Wait for the display at each present (1) or not (0).
    void setSyncInterval(int interval);
    // Nobody sees it: it was minimised.
    bool isPutAway() const;
    bool fillsScreen() const;
    // The user switched to another program, or came back.
    bool hasFocus() const;
    void minimise();
    // What stands for the program in the window's frame and in the system's lists.
    void setIcon(const Image& picture);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

// One short buzz of the device, if it can.
void vibrate();

// Hand an address to the desktop's browser. Only web pages and pages of the store (http, https, market) are
// opened.
void openLink(const std::string& address);

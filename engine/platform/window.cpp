#include "engine/platform/window.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/base/image.h"
#include "engine/platform/input.h"

namespace {

constexpr float kGravity = 9.80665f;
constexpr float kBuzzStrength = 0.6f;
constexpr Uint32 kBuzzMilliseconds = 60;
constexpr int kMouseButtons[] = {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT};

constexpr const char* kNoDisplay =
    "There is no display to open a window on. Start the program from a desktop session.";
constexpr const char* kNoDriver =
    "This display can't draw with OpenGL ES 3: its graphics driver is missing or too old. On Debian, the "
    "package "
    "libgl1-mesa-dri has one for most computers.";

[[noreturn]] void fail(const char* what, const std::string& why) {
    SDL_Quit();
    throw std::runtime_error(std::string(what) + " (" + why + ")");
}

// A function of the X library; null where there is none.
template <class Function>
Function* inDisplayLibrary(const char* name) {
    static void* const library = dlopen("libX11.so.6", RTLD_LAZY);
    return library ? reinterpret_cast<Function*>(dlsym(library, name)) : nullptr;
}

// At an error, as of a missing driver, the X library would end the program at once. Without that, whoever
// asked for something learns that there is none.
void surviveDisplayErrors() {
    using Handler = int(void* display, void* error);
    const auto set = inDisplayLibrary<Handler*(Handler*)>("XSetErrorHandler");
    if (set) set([](void*, void*) { return 0; });
}

// On a bare X server there is none: a window gets what it asks for itself, but nobody lets it fill the
// screen.
bool hasWindowManager() {
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return true;
    const auto open = inDisplayLibrary<void*(const char* name)>("XOpenDisplay");
    void* display = open ? open(nullptr) : nullptr;
    if (!display) return true;
    const auto nameOf = inDisplayLibrary<unsigned long(void*, const char* name, int ifKnown)>("XInternAtom");
    const auto ownerOf = inDisplayLibrary<unsigned long(void*, unsigned long name)>("XGetSelectionOwner");
    const bool isThere = ownerOf(display, nameOf(display, "WM_S0", 0)) != 0;
    inDisplayLibrary<int(void*)>("XCloseDisplay")(display);
    return isThere;
}

// The library falls back to a picture that nobody sees; only who asks for that (a test) shall get it.
bool hasDisplay() {
    return std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen" || SDL_getenv("SDL_VIDEODRIVER");
}

// The room on a display that has too little for the window and its frame. The system then fills it with both.
std::optional<SDL_Rect> displayToFill(const WindowOptions& options) {
    constexpr int kFrame = 40;  // few titles are higher
    SDL_Rect room;
    if (options.isUnseen || SDL_GetDisplayUsableBounds(0, &room) != 0) return {};
    const bool fits = options.width <= room.w && options.height + kFrame <= room.h;
    return fits ? std::nullopt : std::optional(room);
}

Button* mouseButton(int number) {
    switch (number) {
        case SDL_BUTTON_LEFT:
            return &input().left;
        case SDL_BUTTON_RIGHT:
            return &input().right;
        case SDL_BUTTON_MIDDLE:
            return &input().middle;
        default:
            return nullptr;
    }
}

Button* buttonOf(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN && event.type != SDL_KEYUP) return mouseButton(event.button.button);
    const SDL_Keycode key = event.key.keysym.sym;
    return key == SDLK_ESCAPE || key == SDLK_AC_BACK ? &input().escape : nullptr;
}

bool hasChanged(const Button& button) {
    return button.down || button.up;
}

bool isMove(const SDL_Event& event) {
    return event.type == SDL_MOUSEMOTION || event.type == SDL_FINGERMOTION;
}

}  // namespace

struct Window::Inside {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    SDL_Sensor* accelerometer = nullptr;
    bool open = true;
    bool wasMaximised = false;  // before it filled the screen
    SDL_Rect before{};          // where it was then, if nobody else knows that
    bool hasLostPicture = false;
    // An event that had to wait for the next frame.
    std::optional<SDL_Event> waiting;
    bool hasMouseMoved = false;  // in this frame
    int movesLeft = 0;           // for this frame
    // The system numbers fingers as it likes; the program counts them from 0.
    std::map<SDL_FingerID, int> fingers;
    // Buttons of the mouse that were held when the focus was lost, and those of them that are up since.
    Uint32 heldWhenLost = 0;
    Uint32 upSince = 0;

    void measure();
    void fillScreenOrNot();
    Vec2 fromWindow(int x, int y) const;
    bool press(Button* button, bool isDown);
    bool letGoOfMouse();
    void pressUntold();
    bool touch(const SDL_TouchFingerEvent& event);
    // False when the event has to wait for the next frame: a press, a drag and its release never share one.
    bool take(const SDL_Event& event);
    int countMoves() const;
};

void Window::Inside::fillScreenOrNot() {
    const bool isFilling = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    const bool isManaged = hasWindowManager();
    const auto put = [this](const SDL_Rect& place) {
        SDL_SetWindowSize(window, place.w, place.h);
        SDL_SetWindowPosition(window, place.x, place.y);
    };
    if (!isFilling) wasMaximised = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
    if (!isFilling && !isManaged) {
        SDL_GetWindowSize(window, &before.w, &before.h);
        SDL_GetWindowPosition(window, &before.x, &before.y);
        SDL_Rect screen;
        if (SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &screen) == 0) put(screen);
    }
    SDL_SetWindowFullscreen(window, isFilling ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (isFilling && wasMaximised) SDL_MaximizeWindow(window);
    if (isFilling && !isManaged) put(before);
}

// Those that are still to be taken.
int Window::Inside::countMoves() const {
    int moves = waiting && isMove(*waiting) ? 1 : 0;
    for (const SDL_EventType kind : {SDL_MOUSEMOTION, SDL_FINGERMOTION})
        moves += std::max(SDL_PeepEvents(nullptr, 0, SDL_PEEKEVENT, kind, kind), 0);
    return moves;
}

void Window::Inside::measure() {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    input().screen = Vec2(width, height);
}

// The window counts in points from the top left; a point may be several pixels.
Vec2 Window::Inside::fromWindow(int x, int y) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 screen = input().screen;
    return {(x + 0.5f) * screen.x / width, screen.y - (y + 0.5f) * screen.y / height};
}

bool Window::Inside::press(Button* button, bool isDown) {
    if (!button || button->held == isDown) return true;
    if (hasChanged(*button)) return false;
    button->held = isDown;
    (isDown ? button->down : button->up) = true;
    return true;
}

// The user goes to another program: nobody will tell when the buttons are let go there.
bool Window::Inside::letGoOfMouse() {
    bool isDone = true;
    for (const int number : kMouseButtons) {
        Button& button = *mouseButton(number);
        if (!button.held) continue;
        isDone &= press(&button, false);
        button.cancelled = !button.held;
        heldWhenLost |= SDL_BUTTON(number);
    }
    return isDone;
}

// The library still takes these buttons for pressed, and says nothing of their next press.
void Window::Inside::pressUntold() {
    heldWhenLost &= SDL_GetMouseState(nullptr, nullptr);
    upSince &= heldWhenLost;
    if (!heldWhenLost) return;
    SDL_Point mouse;
    const Uint32 pressed = SDL_GetGlobalMouseState(&mouse.x, &mouse.y);
    SDL_Rect picture;
    SDL_GetWindowPosition(window, &picture.x, &picture.y);
    SDL_GetWindowSize(window, &picture.w, &picture.h);
    if (!SDL_PointInRect(&mouse, &picture)) upSince &= ~pressed;  // that press is meant for another program
    const bool hasFocus = SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS;
    for (const int number : kMouseButtons) {
        const bool isAgain = hasFocus && (upSince & pressed & SDL_BUTTON(number));
        if (isAgain && press(mouseButton(number), true)) heldWhenLost &= ~SDL_BUTTON(number);
    }
    upSince |= heldWhenLost & ~pressed;
}

bool Window::Inside::touch(const SDL_TouchFingerEvent& event) {
    std::vector<Touch>& touches = input().touches;
    const Vec2 position = Vec2(event.x, 1 - event.y) * input().screen;
    if (event.type == SDL_FINGERDOWN) {
        int free = 0;
        while (std::ranges::any_of(touches, [&](const Touch& t) { return t.fingerId == free; }))
            free++;
        fingers[event.fingerId] = free;
        touches.push_back({.fingerId = free, .position = position});
        return true;
    }
    const auto finger = fingers.find(event.fingerId);
    if (finger == fingers.end()) return true;
    const auto known = std::ranges::find(touches, finger->second, &Touch::fingerId);
    if (known == touches.end()) return true;
    // However long a frame takes, a finger is seen where it comes down, on its way, and then as it leaves.
    if (known->phase == Touch::began) return false;
    if (event.type == SDL_FINGERUP) {
        if (known->phase == Touch::moved) return false;
        known->phase = Touch::ended;
        fingers.erase(finger);
    } else {
        known->phase = Touch::moved;
    }
    known->delta += position - known->position;
    known->position = position;
    return true;
}

bool Window::Inside::take(const SDL_Event& event) {
    if (isMove(event) && movesLeft-- <= 0) return false;
    switch (event.type) {
        case SDL_QUIT:
            open = false;
            return true;
        case SDL_WINDOWEVENT:
            measure();
            hasLostPicture = true;
            return event.window.event != SDL_WINDOWEVENT_FOCUS_LOST || letGoOfMouse();
        case SDL_MOUSEMOTION:  // the same of the mouse: nor does it leave before its release is seen
            if (hasChanged(input().left) || hasChanged(input().right) || hasChanged(input().middle))
                return false;
            input().mousePosition = fromWindow(event.motion.x, event.motion.y);
            hasMouseMoved = true;
            return true;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.type == SDL_MOUSEBUTTONUP && hasMouseMoved) return false;
            if (!press(buttonOf(event), event.type == SDL_MOUSEBUTTONDOWN)) return false;
            input().mousePosition = fromWindow(event.button.x, event.button.y);
            return true;
        case SDL_MOUSEWHEEL:
            input().wheel += event.wheel.preciseY;
            return true;
        case SDL_KEYDOWN:
            if (event.key.keysym.sym == SDLK_F11 && !event.key.repeat) fillScreenOrNot();
            [[fallthrough]];
        case SDL_KEYUP:
            return press(buttonOf(event), event.type == SDL_KEYDOWN);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return touch(event.tfinger);
        default:
            return true;
    }
}

Window::Window(const WindowOptions& options) : inside(std::make_unique<Inside>()) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (options.isUnseen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    surviveDisplayErrors();
    if (SDL_Init(SDL_INIT_VIDEO) != 0) fail(kNoDisplay, SDL_GetError());
    if (!options.isUnseen && !hasDisplay())
        fail(kNoDisplay, "neither DISPLAY nor WAYLAND_DISPLAY leads to one");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const std::optional<SDL_Rect> display = displayToFill(options);
    const bool beginsFilling = options.fillsScreen && hasWindowManager();
    inside->window = SDL_CreateWindow(
        options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        display ? display->w : options.width, display ? display->h : options.height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
            (display ? SDL_WINDOW_MAXIMIZED : 0) | (beginsFilling ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
    if (!inside->window) fail(kNoDriver, SDL_GetError());
    inside->wasMaximised = display.has_value();
    inside->context = SDL_GL_CreateContext(inside->window);
    if (!inside->context) fail(kNoDriver, SDL_GetError());
    if (options.fillsScreen && !beginsFilling) inside->fillScreenOrNot();

    // What the device can feel and shake; most desktops have neither.
    SDL_InitSubSystem(SDL_INIT_SENSOR);
    for (int i = 0; i < SDL_NumSensors() && !inside->accelerometer; i++) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) inside->accelerometer = SDL_SensorOpen(i);
    }
    input().handheld = SDL_IsTablet() || std::string_view(SDL_GetPlatform()) == "Android";
    input().mousePresent = !input().handheld;
    input().feelsTilt = input().handheld && inside->accelerometer;
    inside->measure();
}

Window::~Window() {
    SDL_GL_DeleteContext(inside->context);
    SDL_DestroyWindow(inside->window);
    SDL_Quit();
}

bool Window::pollEvents(int stepsLeft) {
    SDL_Event event;
    inside->hasMouseMoved = false;
    SDL_PumpEvents();
    inside->movesLeft = (inside->countMoves() + stepsLeft - 1) / stepsLeft;
    if (inside->waiting && inside->take(*inside->waiting)) inside->waiting.reset();
    while (!inside->waiting && SDL_PollEvent(&event)) {
        if (!inside->take(event)) inside->waiting = event;
    }
    inside->pressUntold();
    float metres[3];
    if (inside->accelerometer && SDL_SensorGetData(inside->accelerometer, metres, 3) == 0)
        input().acceleration = Vec3(metres[0], metres[1], metres[2]) / -kGravity;
    return inside->open;
}

void Window::present() {
    SDL_GL_SwapWindow(inside->window);
}

bool Window::hasLostPicture() {
    return std::exchange(inside->hasLostPicture, false);
}

void Window::setSyncInterval(int interval) {
    SDL_GL_SetSwapInterval(interval);
}

bool Window::isPutAway() const {
    return SDL_GetWindowFlags(inside->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}

bool Window::fillsScreen() const {
    return SDL_GetWindowFlags(inside->window) & SDL_WINDOW_FULLSCREEN;
}

bool Window::hasFocus() const {
    return SDL_GetWindowFlags(inside->window) & SDL_WINDOW_INPUT_FOCUS;
}

void Window::minimise() {
    SDL_MinimizeWindow(inside->window);
}

void Window::setIcon(const Image& picture) {
    Image copy = picture;
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(copy.pixels.data(), copy.width, copy.height, 32,
                                                           copy.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(inside->window, icon);
    SDL_FreeSurface(icon);
}

void openLink(const std::string& address) {
    constexpr std::string_view kKinds[] = {"http://", "https://", "market://"};
    if (std::ranges::any_of(kKinds, [&](std::string_view kind) { return address.starts_with(kind); }))
        SDL_OpenURL(address.c_str());
}

void vibrate() {
    static SDL_Haptic* const motor = [] {
        SDL_Haptic* found = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 ? SDL_HapticOpen(0) : nullptr;
        return found && SDL_HapticRumbleInit(found) == 0 ? found : nullptr;
    }();
    if (motor) SDL_HapticRumblePlay(motor, kBuzzStrength, kBuzzMilliseconds);
}

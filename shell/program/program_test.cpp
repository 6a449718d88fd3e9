// The real program in a window of its own display, used with a real pointer.
#include "shell/program/program.h"

#include <SDL.h>
#include <gmock/gmock.h>
#include <signal.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/base/files.h"
#include "engine/platform/input.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "start/init.h"
#include "testing/finger.h"

#ifdef __SANITIZE_ADDRESS__
// The graphics driver has been unloaded when the leak checker looks, which then can't tell whose leaks it
// finds.
extern "C" int __lsan_is_turned_off() {
    return 1;
}
#endif

namespace {

using testing::HasSubstr;

// Gives each test an X server of its own and moves the pointer with xdotool, a separate process,
// so that a click passes through the server and SDL before the program sees it. The program made
// by start() runs in the test's own thread and waits for the test to call goOn, mostly through
// waitUntil.
class ProgramTest : public UserTest {
protected:
    void SetUp() override {
        // Both numbers come through one pipe: the shell prints the process number of Xvfb, and
        // Xvfb itself, by -displayfd 1, the display it has chosen. With -noreset the server
        // doesn't start afresh whenever its last client leaves, as each xdotool does.
        FILE* started =
            ::popen("Xvfb -noreset -displayfd 1 -screen 0 1280x720x24 2>/dev/null & echo $!", "r");
        int number = -1;
        ASSERT_EQ(std::fscanf(started, "%d %d", &display, &number), 2) << "there is no display";
        ::pclose(started);
        ::setenv("DISPLAY", (std::string(":") + std::to_string(number)).c_str(), 1);
        ::setenv("SDL_VIDEODRIVER", "x11", 1);
        ::setenv("LANGUAGE", "en", 1);
        ::setenv("ARMOURER_HOME", folder.c_str(), 1);
        UserTest::SetUp();
    }
    void TearDown() override {
        // The window has to close while its display is still there.
        program.reset();
        input() = Input();
        UserTest::TearDown();
        // Still 0 if SetUp read nothing, and kill(0, ...) would end the test's own process group.
        if (display > 0) ::kill(display, SIGTERM);
        for (const char* name : {"DISPLAY", "SDL_VIDEODRIVER", "LANGUAGE", "ARMOURER_HOME"})
            ::unsetenv(name);
    }

    // Start the program, and let it come to the menu.
    void start() {
        // Static, so it outlives a program that ran earlier in this process; the second start
        // would otherwise not be like a fresh one.
        Init::isInited = false;
        program = std::make_unique<Program>("first");
        waitUntil([&] { return find("txtVersion") && !textOf("txtVersion").empty(); });
    }
    // What it returns lives only as long as the scene. goOn may open another, so look it up again
    // after waiting.
    Object* find(const std::string& name) { return program->scene().find(name); }
    const std::string& textOf(const char* name) { return find(name)->get<Text>()->text; }

    // The condition is asked before the first goOn, so one that already holds costs no step. A
    // failed ASSERT leaves only this function: the caller goes on.
    template <class Condition>
    void waitUntil(Condition holds) {
        const auto begin = std::chrono::steady_clock::now();
        while (!holds()) {
            ASSERT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(60))
                << "it never happened";
            ASSERT_TRUE(program->goOn());
        }
    }

    // The middle of a widget, in units from the middle of the screen.
    static Vec2 middleOf(const Object& widget) {
        const Rect* rect = widget.get<Rect>();
        const Object* around = widget.parent();
        // Parents without a Rect are passed over, and their own position isn't counted.
        while (around && !around->get<Rect>())
            around = around->parent();
        const Vec2 room = around ? around->get<Rect>()->extent() : canvasSize();
        const Vec2 anchor = anchorNamed(rect->anchor).value_or(Vec2(0));
        // In a room of 1000 units a widget of 200 with an anchor of 0.5 gets 0.5 * 800 = 400: its
        // edge, 100 further on, touches that of the room.
        const Vec2 place = anchor * (room - rect->extent()) + Vec2(widget.localPosition());
        return around ? middleOf(*around) + place : place;
    }

    // Click on the middle of a widget.
    void click(const std::string& name) {
        SCOPED_TRACE(name);
        Object* widget = find(name);
        ASSERT_TRUE(widget && widget->isActive());
        const float atRest = program->scene().time() + 0.25f;  // panels slide in
        waitUntil([&] { return program->scene().time() >= atRest; });
        const Vec2 at = input().screen / 2.0f + middleOf(*widget) * pixelsPerUnit();
        // Here y grows upwards, for xdotool downwards: on a screen 720 high, a widget 100 pixels
        // above the middle has y = 460 and is clicked at 260.
        use("mousemove " + std::to_string(std::lround(at.x)) + " " +
            std::to_string(std::lround(input().screen.y - at.y)));
        use("mousedown 1");
        // Releases the button only after the program has taken in the press.
        waitUntil([] { return input().left.held; });
        use("mouseup 1");
        waitUntil([] { return !input().left.held; });
    }

    static bool fillsScreen() {
        // SDL_WINDOW_FULLSCREEN_DESKTOP contains this bit too, so both kinds of full screen count.
        return SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN;
    }

    // The folder with this program, and the real one.
    static std::filesystem::path builtIn() {
        return std::filesystem::read_symlink("/proc/self/exe").parent_path();
    }

    // What the program writes when it is started from the command line.
    static std::string answerTo(const std::string& variables, const std::string& said) {
        // The shell sets the variables for this one command and splits what is said into words.
        // Error output joins the same pipe.
        FILE* started = ::popen(
            (variables + " " + (builtIn() / "armourer").string() + " " + said + " 2>&1").c_str(), "r");
        std::string answer;
        // Read to the end before closing, or the program could be cut off while it still writes.
        for (int c = std::fgetc(started); c != EOF; c = std::fgetc(started))
            answer += static_cast<char>(c);
        ::pclose(started);
        return answer;
    }

    std::unique_ptr<Program> program;

    static void use(const std::string& command) { ASSERT_EQ(std::system(("xdotool " + command).c_str()), 0); }

private:
    int display = 0;  // the server's process
};

TEST_F(ProgramTest, TellsWhatCanBeSaidAndWhatIsMissing) {
    for (const char* said : {"--help", "-h", "nonsense", "pm nonsense"}) {
        const std::string answer = answerTo("DISPLAY=", said);
        for (const char* part : {"Weapons:", " pm ", "Modes:", " tutorial_detach\n"})
            EXPECT_THAT(answer, HasSubstr(part)) << said;
    }
    EXPECT_THAT(answerTo("DISPLAY=", "pm detaching nonsense"), HasSubstr("'nonsense' is a word too many"));
    // Capitals are accepted: the complaint is about the display, no longer about the words.
    EXPECT_THAT(answerTo("DISPLAY=", "PM Detaching"), HasSubstr("Start the program from a desktop session"));
    EXPECT_THAT(answerTo("LIBGL_DRIVERS_PATH=/missing", ""), HasSubstr("graphics driver is missing"));
}

// Started as users start it, but in place of the sound card a file takes what is played.
TEST_F(ProgramTest, IsHeard) {
    const std::string settings = folder / "openal.conf", heard = folder / "heard.wav";
    std::ofstream(settings) << "drivers = wave\nsample-type = int16\n[wave]\nfile = " << heard;
    // All that ./play does, but for the building.
    const std::string play = "\"$(sed '/^build /d; s,build/play," + builtIn().string() + ",' play)\"";
    // exec keeps the process number that echo has printed, so the kill at the end reaches what the
    // shell has become. ALSOFT_DRIVERS has to go because it would override the driver named in the
    // settings.
    FILE* started = ::popen(("echo $$; exec env -u ALSOFT_DRIVERS ALSOFT_CONF=" + settings + " bash -c " +
                             play + " ./play pm firing >/dev/null 2>&1")
                                .c_str(),
                            "r");
    int process = 0;
    ASSERT_EQ(std::fscanf(started, "%d", &process), 1);

    const auto loudest = [&] {
        constexpr size_t kHeader = 128;
        const std::string file = readFile(heard).value_or("");
        int most = 0;
        // Starts behind the header, whose bytes could pass for loud samples. A file that doesn't
        // exist yet counts as silence.
        for (size_t i = kHeader; i + 1 < file.size(); i += 2) {
            int16_t sample = 0;
            std::memcpy(&sample, &file[i], sizeof sample);
            // abs works on int here, so even -32768 has a positive counterpart.
            most = std::max(most, std::abs(sample));
        }
        return most;
    };
    constexpr int kClick = 1500;
    // The first clicks may come before the window does, hence the repetition: up to 200 rounds of
    // half a second.
    for (int i = 0; i < 200 && loudest() < kClick; ++i)
        use("mousemove 1088 48 mousedown 1 sleep 0.2 mouseup 1 sleep 0.3");  // on X-ray
    EXPECT_GT(loudest(), kClick);
    ::kill(process, SIGTERM);
    ::pclose(started);
}

TEST_F(ProgramTest, UserTakesAWeaponApartAndFindsTheResultInTheMenu) {
    start();
    click("catPistols");
    click("pm_btn");
    EXPECT_EQ(Prefs::currentWeapon, Prefs::pm);
    click("catPistols");
    click("btnTimed");
    click("btnDettaching");
    waitUntil([&] { return program->scene().findOne<GameController>(); });

    // The finger acts on the scene directly, without pointer or goOn.
    Finger finger(program->scene());
    const auto* game = program->scene().findOne<GameController>();
    for (const TutorClip& clip : game->tutor_animation->detachingClips())
        ASSERT_EQ(finger.play(clip), "");
    EXPECT_EQ(game->gameState, GameController::win);
    // What the finger left in the global input would otherwise reach the program's next step.
    input() = Input();
    program->goOn();
    EXPECT_TRUE(find("ResultPanel")->isActive());

    waitUntil([&] { return !find("objJustEnded")->isActive(); });
    click("btnMainMenu");
    // The search is repeated each time, as the panel is found only once the menu's scene has
    // replaced the game's.
    waitUntil([&] { return find("panelResults") && find("panelResults")->isActive(); });
    Prefs::WeaponPrefs& pm = Prefs::GetCurrWeaponPrefs();
    EXPECT_GT(pm.result.disassembling, 0);
    // stof reads the number at the start and ignores what follows it.
    EXPECT_EQ(std::stof(textOf("txtDisasseblingResult")), pm.result.disassembling);
    EXPECT_NE(find("imgDisasseblingResult")->get<PictureView>()->picture->name, "medal-no-result");

    click("tglPrefs");
    click("tglGloss");
    click("tglTableTexture1");
    SDL_Event event{};
    event.key.type = SDL_KEYDOWN;
    event.key.keysym.sym = SDLK_F11;
    // Goes straight into SDL's queue, from which the next goOn takes it, without the X server.
    SDL_PushEvent(&event);
    waitUntil(fillsScreen);
    // Makes sure that Program::step has run since the change, for it is what stores how the window
    // was left.
    program->goOn();
    // Ended before the next one is made: its destructor clears phoneBridge()->minimise and
    // drawAside, which the new program sets in its constructor.
    program.reset();
    startOn("home");
    start();
    EXPECT_FALSE(find("tglGloss")->get<Toggle>()->isOn());
    EXPECT_TRUE(find("tglTableTexture1")->get<Toggle>()->isOn());
    EXPECT_EQ(textOf("txtWeapon"), "Makarov PM");
    EXPECT_TRUE(fillsScreen()) << "as it was left";
}

}  // namespace

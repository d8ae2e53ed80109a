#include "Engine/System/Host.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <array>
#include <emscripten.h>
#include <emscripten/html5.h>
#include <epoxy/gl.h>

#include "Base/Log.h"
#include "Engine/System/Application.h"
#include "Engine/Ui/Controls/InputField.h"

namespace Ordovan::Engine::Host {

namespace {

using std::chrono::steady_clock;

std::shared_ptr<Application> running;
/// A phone's screen may ask for more frames than the game wants to draw.
steady_clock::time_point nextFrame;

/// Since the last frame. Another card may have come by now, which holds nothing of ours.
bool hasLostGraphics = false;

/// The page's own field, as it was left last.
struct Writing {
    const InputField* Field = nullptr;
    Rectangle Place;
    std::string Text;
} written;

/// An error that nobody handles ends the game, as it does elsewhere: the page tells so, with this as the reason.
void RunFrame() {
    try {
        running->RunFrame();
    } catch (const std::exception& error) {
        Log::Exception("OV System", error.what());
        throw;
    }
}

void RunDueFrame() {
    // Screens are never quite punctual, and the frame after this would be late.
    constexpr std::chrono::milliseconds Early{4};
    if (steady_clock::now() + Early >= nextFrame) {
        RunFrame();
    }
}

}  // namespace

/// For the page's find(): the pixels of a control that the player could press now, after scrolling there if need be.
/// Null without one.
extern "C" EMSCRIPTEN_KEEPALIVE const Rectangle* PlaceOfControl(const char* name) {
    static Rectangle place;
    const Selectable* control = running ? running->Ui.FindControl(name) : nullptr;
    if (!control || !control->IsInteractable()) {
        return nullptr;
    }
    running->Ui.Show(*control);
    place = control->ScreenBounds();
    return running->Ui.IsWithinReach(*control) ? &place : nullptr;
}

extern "C" EMSCRIPTEN_KEEPALIVE void CarryOut(const std::function<void()>* work) {
    (*work)();
}

/// For a hidden page, to which browsers give no frames.
extern "C" EMSCRIPTEN_KEEPALIVE void RunUnseenFrame() {
    RunFrame();
}

PlatformKind Kind() {
    return PlatformKind::Browser;
}

bool HasOnlyFingers() {
    return EM_ASM_INT({ return matchMedia('(pointer: coarse)').matches; });
}

void Run(std::shared_ptr<Application> application) {
    running = std::move(application);
    emscripten_set_main_loop(RunDueFrame, 0, false);
    // A hidden page gets no more frames, and may never be shown again: the game must hear of it now.
    const auto onVisibility = [](int, const EmscriptenVisibilityChangeEvent* event, void*) -> EM_BOOL {
        if (event->hidden) {
            running->RunFrame();
        }
        return EM_TRUE;
    };
    emscripten_set_visibilitychange_callback(nullptr, false, onVisibility);
    // Only who answers gets another card.
    const auto onGraphicsLost = [](int, const void*, void*) -> EM_BOOL { return hasLostGraphics = true; };
    emscripten_set_webglcontextlost_callback("#canvas", nullptr, false, onGraphicsLost);
    // Keyboard, clipboard and full screen are only for pages that ask while a finger or a button is let go.
    const auto onTouchEnd = [](int, const EmscriptenTouchEvent*, void*) -> EM_BOOL {
        running->CatchUp();
        EM_ASM({ Module.openKeyboard(); });
        return EM_FALSE;
    };
    const auto onMouseUp = [](int, const EmscriptenMouseEvent*, void*) -> EM_BOOL {
        running->CatchUp();
        return EM_FALSE;
    };
    // What is typed after such a key is already meant for the next field.
    const auto onKeyUp = [](int, const EmscriptenKeyboardEvent*, void*) -> EM_BOOL {
        if (written.Field) {
            running->CatchUp();
        }
        return EM_FALSE;
    };
    emscripten_set_keyup_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, nullptr, false, onKeyUp);
    emscripten_set_touchend_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, nullptr, false, onTouchEnd);
    emscripten_set_mouseup_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, nullptr, false, onMouseUp);
}

void SleepUntil(steady_clock::time_point time) {
    nextFrame = time;
}

std::string PageServer() {
    std::array<char, 320> address{};
    EM_ASM({ stringToUTF8(Module.findServer(), $0, $1); }, address.data(), address.size());
    return address.data();
}

std::string Notices() {
    return "notices.txt";
}

bool Copy(const std::string& text) {
    return EM_ASM_INT({ return Module.copy(UTF8ToString($0)); }, text.c_str());
}

void HushSoundLibraries() {}
void BringKeyboard(const InputField* field) {
    if (!field) {
        if (std::exchange(written, {}).Field) {
            EM_ASM({ Module.endWriting(); });
        }
        return;
    }
    const Rectangle place = field->ScreenBounds();
    if (written.Field != field || written.Place != place) {
        const Rectangle text = field->TextArea().ScreenBounds();
        const float letters = field->TextLabel().Style().Size * field->Root().Scale();
        EM_ASM({ Module.placeField($0, $1, $2, $3, $4, $5, $6); }, place.X, place.Y, place.Width, place.Height,
               text.X - place.X, letters, field->IsPassword());
    }
    // What the player has just written is left alone: they may be further by now.
    if (written.Field != field || written.Text != field->GetText()) {
        const auto [start, end] = field->Selected();
        EM_ASM({ Module.fillField(UTF8ToString($0), $1, $2); }, field->GetText().c_str(), start, end);
    }
    written = {field, place, field->GetText()};
}

std::optional<TextEvent> TakeWriting() {
    static std::array<char, 4096> text;
    TextEvent::Selection selected;
    const bool isNew = EM_ASM_INT(
        {
            const change = Module.takeWriting();
            if (change) {
                stringToUTF8(change.text, $0, $1);
                HEAPU32[$2 >> 2] = change.start;
                HEAPU32[($2 >> 2) + 1] = change.end;
            }
            return change != null;
        },
        text.data(), text.size(), &selected);
    if (!isNew) {
        return std::nullopt;
    }
    written.Text = text.data();
    return TextEvent{.Text = written.Text, .Whole = selected};
}

bool CanFillScreen() {
    return EM_ASM_INT({ return !!document.fullscreenEnabled; });
}

bool FillsScreen(SDL_Window*) {
    return EM_ASM_INT({ return !!document.fullscreenElement; });
}

bool FillScreen(SDL_Window*, bool on) {
    EM_ASM({ Module.fillScreen(!!$0); }, on);
    return true;
}

bool Resize(SDL_Window*, int, int) {
    return false;
}

void GuardBattle(bool isOn) {
    static bool isGuarded = false;
    if (std::exchange(isGuarded, isOn) != isOn) {
        EM_ASM({ Module.keepBattle(!!$0); }, isOn);
    }
}

void GoOnUnseen(bool isOn) {
    static bool goesOn = false;
    if (std::exchange(goesOn, isOn) != isOn) {
        EM_ASM({ Module.letGoOn(!!$0); }, isOn);
    }
}

bool KeepsFiles() {
    return EM_ASM_INT({ return Module.keepsFiles(); });
}

bool HasFile(const std::filesystem::path& file) {
    if (std::filesystem::exists(file)) {
        return true;
    }
    EM_ASM({ Module.fetchFile(UTF8ToString($0)); }, file.c_str());
    return false;
}

std::string GraphicsName() {
    // The plain name says only "WebGL".
    constexpr GLenum UnmaskedRenderer = 0x9246;
    const auto context = emscripten_webgl_get_current_context();
    const bool isTold = emscripten_webgl_enable_extension(context, "WEBGL_debug_renderer_info");
    const auto* name = reinterpret_cast<const char*>(glGetString(isTold ? UnmaskedRenderer : GL_RENDERER));
    return name ? name : "";
}

bool HasGraphics() {
    return !std::exchange(hasLostGraphics, false) &&
           !emscripten_is_webgl_context_lost(emscripten_webgl_get_current_context());
}

bool Draw(const std::function<void()>& work) {
    // Without a card, some browsers make no shaders, which emscripten doesn't expect: then its scripts fail.
    return EM_ASM_INT(
        {
            try {
                _CarryOut($0);
                return true;
            } catch (error) {
                if (!GLctx.isContextLost()) {
                    throw error;
                }
                return false;
            }
        },
        &work);
}

double SecondsAsleep() {
    return 0;
}

}  // namespace Ordovan::Engine::Host

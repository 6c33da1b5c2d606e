#include "engine/window.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/keyboard.h"
#include "engine/passed_keys.h"
#include "engine/stage.h"
#include "engine/surface.h"
#include "engine/widgets/form.h"
#include "engine/widgets/scroll.h"

namespace engine {

constexpr std::chrono::milliseconds atRest(150);

namespace {

// What the system's input method is putting together.
struct Composition {
    std::string text;
    // What a field kept of it when it closed. It comes once more as soon as the next one is open.
    std::string kept;
};

}  // namespace

struct Window::Device {
    SDL_Window* window = nullptr;
    // Where the window's own pixels can't be reached, a renderer shows the picture: it always sends all of
    // it.
    SDL_Renderer* renderer = nullptr;
    SDL_Texture* texture = nullptr;
    int textureWidth = 0, textureHeight = 0;
    // What the window shows is lost: it was covered, or has another size.
    bool lost = true;
    bool typing = false;
    // The mouse was let go over another window: of the next press, only the end is told.
    bool pressUntold = false;
    Composition composition;
    std::optional<PassedKeys> passedKeys;
    // Of the part that the game fills, in pixels: as it is, since when, and as the game draws it.
    std::pair<int, int> size, drawnSize;
    std::chrono::steady_clock::time_point sizeSince;

    ~Device() {
        if (texture) SDL_DestroyTexture(texture);
        if (renderer) SDL_DestroyRenderer(renderer);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // In pixels.
    SDL_Point pixels() const {
        SDL_Point size{1, 1};
        if (renderer) {
            SDL_GetRendererOutputSize(renderer, &size.x, &size.y);
        } else if (const SDL_Surface* screen = SDL_GetWindowSurface(window)) {
            size = {screen->w, screen->h};
        }
        return size;
    }
    // The part of the window that the game fills. Whatever it shows is 960 by 640 points large at least: a
    // window that is too high for its width has bars above and below.
    SDL_Rect filledPart() const {
        const SDL_Point whole = pixels();
        const int filled = std::clamp(whole.y, 1, std::max(whole.x * 2 / 3, 1));
        return {0, (whole.y - filled) / 2, std::max(whole.x, 1), filled};
    }
    void showWhole(const Canvas& canvas);
    void showParts(const Canvas& canvas, const std::vector<PixelBox>& parts);
    void render(const Canvas& canvas, const std::vector<PixelBox>& parts);
};

bool hasScreen() {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // What is left when there is nothing else; whoever asks for it knows why.
    const bool found =
        std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen" || SDL_getenv("SDL_VIDEODRIVER");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return found;
}

namespace {

// With its title above it. What stands over the edges can't be reached, not even to make the window smaller.
bool fitsOnScreen(int width, int height) {
    constexpr int title = 40;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return true;
    return width <= room.w && height + title <= room.h;
}

}  // namespace

Window::Window(const Settings& settings) : device_(std::make_unique<Device>()) {
    // The mouse is a finger already: fingers are not to come again as a mouse.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    // Whole sentences are put together, not ten characters.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // The window's own pixels, not a copy in a graphics card that may not be there.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (settings.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    device_->window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                       settings.width, settings.height, flags);
    if (!device_->window) throw std::runtime_error(SDL_GetError());
    SDL_SetWindowMinimumSize(device_->window, 480, 320);
    // It begins with the window, and would open the input method's choices over the game.
    SDL_StopTextInput();
    if (const Surface icon{IMG_Load(files().find("kit/icon_home.png").c_str())})
        SDL_SetWindowIcon(device_->window, icon.get());
    if (!SDL_GetWindowSurface(device_->window)) {
        device_->renderer = SDL_CreateRenderer(device_->window, -1, SDL_RENDERER_PRESENTVSYNC);
        if (!device_->renderer)
            device_->renderer = SDL_CreateRenderer(device_->window, -1, SDL_RENDERER_SOFTWARE);
        if (!device_->renderer) throw std::runtime_error(SDL_GetError());
    }
    // Not with its flags: under Wayland the first picture would have the old size, for which some screens end
    // the game.
    if (!settings.fullScreen && !fitsOnScreen(settings.width, settings.height))
        SDL_MaximizeWindow(device_->window);
}

Window::~Window() = default;

float Window::scale() const {
    return static_cast<float>(device_->filledPart().h) / 640;
}

Size Window::sizeInPoints() const {
    return {static_cast<float>(device_->filledPart().w) / scale(), 640};
}

namespace {

// The mouse is a finger, too. Those of a touch screen come after it: their own ids may begin with 0.
constexpr int mouse = 0, firstFinger = 1;

// What is pressed together with Ctrl. Where a key writes another script, it counts as the Latin letter on it.
SDL_Keycode shortcut(const SDL_Keysym& key) {
    if (!(key.mod & (KMOD_CTRL | KMOD_GUI))) return SDLK_UNKNOWN;
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLetter && key.sym > 0x7f ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

std::optional<Keyboard::Key> editingKey(const SDL_Keysym& key) {
    using enum Keyboard::Key;
    if (const SDL_Keycode letter = shortcut(key))
        return letter == SDLK_a ? std::optional(selectAll) : std::nullopt;
    switch (key.sym) {
        case SDLK_BACKSPACE:
            return backspace;
        case SDLK_DELETE:
            return remove;
        case SDLK_LEFT:
            return left;
        case SDLK_RIGHT:
            return right;
        case SDLK_HOME:
            return home;
        case SDLK_END:
            return end;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return enter;
        case SDLK_ESCAPE:
            return escape;
        case SDLK_TAB:
            return key.mod & KMOD_SHIFT ? previous : next;
        default:
            return std::nullopt;
    }
}

// A key that is held goes on writing, erasing and moving. What it closes or sends, it does once.
bool goesOn(Keyboard::Key key) {
    using enum Keyboard::Key;
    return key != enter && key != escape && key != next && key != previous;
}

class Events {
 public:
    // The window's height, in steps of the mouse and in pixels.
    Events(Engine& engine, int height, int pixelsHigh, SDL_Rect filled, bool& lost, bool& pressUntold,
           Composition& composition)
        : engine_(engine),
          lost_(lost),
          pressUntold_(pressUntold),
          composition_(composition),
          filled_(filled),
          height_(height),
          pixelsHigh_(pixelsHigh) {}

    // A key that ends a word comes before the word.
    bool endsWord(const SDL_Event& event) const {
        if (composition_.text.empty()) return false;
        return event.type == SDL_KEYDOWN || (event.type == SDL_TEXTINPUT && isFromKey(event.text.text));
    }

    void handle(const SDL_Event& event) {
        const bool wasShortcut = std::exchange(shortcut_, false);
        switch (event.type) {
            case SDL_WINDOWEVENT:
                // Some say so when it was covered, some when it is shown again.
                lost_ = lost_ || (event.window.event != SDL_WINDOWEVENT_ENTER &&
                                  event.window.event != SDL_WINDOWEVENT_LEAVE);
                // Whoever lifts a finger over another window tells only that one.
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) stage().cancelTouches();
                if (event.window.event == SDL_WINDOWEVENT_ENTER)
                    pressUntold_ = SDL_GetMouseState(nullptr, nullptr) &
                                   ~SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
                break;
            case SDL_QUIT:
                engine_.quit();
                break;
            case SDL_MOUSEBUTTONDOWN:
                mouseButton(event.button, Touch::Phase::began);
                break;
            case SDL_MOUSEBUTTONUP:
                mouseButton(event.button, Touch::Phase::ended);
                break;
            case SDL_MOUSEMOTION:
                stage().touch(mouse, Touch::Phase::moved, point(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEWHEEL:
                wheel(event.wheel);
                break;
            case SDL_FINGERDOWN:
                finger(event.tfinger, Touch::Phase::began);
                break;
            case SDL_FINGERUP:
                finger(event.tfinger, Touch::Phase::ended);
                break;
            case SDL_FINGERMOTION:
                finger(event.tfinger, Touch::Phase::moved);
                break;
            case SDL_KEYDOWN:
                key(event.key.keysym, event.key.repeat != 0);
                break;
            case SDL_TEXTINPUT:
                // Another script's letter is written also with Ctrl.
                if (!wasShortcut) typed(event.text.text);
                break;
            case SDL_TEXTEDITING:
                composed(event.edit.text);
                break;
            case SDL_TEXTEDITING_EXT:
                composed(event.editExt.text);
                SDL_free(event.editExt.text);
                break;
            // Phones let nothing run in between: the loop finds the time missing, as after any sleep.
            case SDL_APP_WILLENTERBACKGROUND:
                engine_.toBackground();
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                engine_.toForeground();
                break;
            default:
                break;
        }
    }

 private:
    // On dense screens a step of the mouse is several pixels.
    Point point(int x, int y) const {
        const float pixels = static_cast<float>(pixelsHigh_) / static_cast<float>(std::max(height_, 1));
        return pointAt(static_cast<float>(x) * pixels, static_cast<float>(y) * pixels);
    }
    Point pointAt(float pixelX, float pixelY) const {
        const float scale = static_cast<float>(filled_.h) / 640;
        return {pixelX / scale, 640 - (pixelY - static_cast<float>(filled_.y)) / scale};
    }
    void mouseButton(const SDL_MouseButtonEvent& button, Touch::Phase phase) {
        if (button.button != SDL_BUTTON_LEFT) return;
        const Point at = point(button.x, button.y);
        if (std::exchange(pressUntold_, false)) stage().touch(mouse, Touch::Phase::began, at);
        stage().touch(mouse, phase, at);
    }
    void wheel(const SDL_MouseWheelEvent& wheel) {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        const Point at = point(x, y);
        const bool isSideways = std::abs(wheel.preciseX) > std::abs(wheel.preciseY);
        if (isSideways && !isRow(at)) return;
        engine_.wheel(isSideways ? -wheel.preciseX : wheel.preciseY, at);
    }
    // Whether what the player sees there goes on at its right.
    static bool isRow(Point at) {
        const Node* node = stage().touchable(at);
        while (node && !dynamic_cast<const ScrollArea*>(node)) node = node->parent();
        if (!node) return false;
        const Point reach = static_cast<const ScrollArea*>(node)->reach();
        return reach.x > 0 && reach.y <= 0;
    }
    void finger(const SDL_TouchFingerEvent& finger, Touch::Phase phase) {
        const Point at =
            pointAt(finger.x * static_cast<float>(filled_.w), finger.y * static_cast<float>(pixelsHigh_));
        stage().touch(firstFinger + static_cast<int>(finger.fingerId & 0xffff), phase, at);
    }
    void key(const SDL_Keysym& key, bool isHeld) {
        shortcut_ = shortcut(key) != SDLK_UNKNOWN;
        if (keyboard().isOpen()) {
            const SDL_Keycode letter = shortcut(key);
            if (letter == SDLK_v) return paste();
            if (letter == SDLK_c || letter == SDLK_x) return copy(letter == SDLK_x);
        }
        const auto pressed = keyboard().isOpen() ? editingKey(key) : std::nullopt;
        if (isHeld && !(pressed && goesOn(*pressed))) return;
        if (pressed) {
            keyboard().pressed(*pressed);
        } else if (key.sym == SDLK_AC_BACK || (key.sym == SDLK_ESCAPE && !closeFrontWindow())) {
            engine_.backKey();
        }
    }
    // One letter. A long sentence comes in pieces, which may begin with a digit.
    static bool isFromKey(std::string_view text) {
        return text.size() == 1 && static_cast<unsigned char>(text.front()) < 0x80;
    }
    void typed(const std::string& text) {
        if (!isFromKey(text) && composition_.kept.starts_with(text)) {
            composition_.kept.erase(0, text.size());
        } else {
            keyboard().typed(text);
        }
    }
    void composed(const std::string& text) {
        composition_.text = text;
        if (!text.empty()) composition_.kept.clear();
        keyboard().composed(text);
    }
    static void copy(bool cuts) {
        if (keyboard().marked().empty()) return;
        SDL_SetClipboardText(keyboard().marked().c_str());
        if (cuts) keyboard().pressed(Keyboard::Key::backspace);
    }
    void paste() {
        char* const text = SDL_GetClipboardText();
        // A picture, say, is no text, and takes the place of none.
        if (text && *text) keyboard().typed(text);
        SDL_free(text);
    }

    Engine& engine_;
    bool &lost_, &pressUntold_;
    Composition& composition_;
    SDL_Rect filled_;
    int height_ = 0, pixelsHigh_ = 0;
    // The last event was one.
    bool shortcut_ = false;
};

// A quick mouse tells of its way many times in a frame. Where it has come to counts, and how fast that was.
bool isOnItsWay(const SDL_Event& event) {
    SDL_Event next;
    return event.type == SDL_MOUSEMOTION &&
           SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
           next.type == SDL_MOUSEMOTION;
}

}  // namespace

// Another size takes new pictures of everything, so it waits until the window's edge has come to rest. Until
// then the old picture is stretched.
void Window::fit(Engine& engine) {
    const SDL_Rect filled = device_->filledPart();
    const std::pair size{filled.w, filled.h};
    const auto now = std::chrono::steady_clock::now();
    if (std::exchange(device_->size, size) != size) device_->sizeSince = now;
    const bool rests = now - device_->sizeSince >= atRest, first = device_->drawnSize.first == 0;
    if (device_->drawnSize == size || !(rests || first)) return;
    device_->drawnSize = size;
    engine.resize(sizeInPoints(), scale());
}

void Window::poll(Engine& engine) {
    fit(engine);
    if (device_->typing != keyboard().isOpen()) {
        device_->typing = keyboard().isOpen();
        device_->typing ? SDL_StartTextInput() : SDL_StopTextInput();
        if (!device_->passedKeys) device_->passedKeys.emplace();
        if (!device_->typing) device_->composition.kept = std::exchange(device_->composition.text, {});
    }
    if (device_->typing) {
        const Rect place = keyboard().place();
        const float f = scale();
        const int top = device_->filledPart().y;
        const SDL_Rect area{static_cast<int>(place.x * f),
                            top + static_cast<int>((640 - place.y - place.height) * f),
                            static_cast<int>(place.width * f), static_cast<int>(place.height * f)};
        SDL_SetTextInputRect(&area);
    }

    int height = 0;
    SDL_GetWindowSize(device_->window, nullptr, &height);
    Events events(engine, height, device_->pixels().y, device_->filledPart(), device_->lost,
                  device_->pressUntold, device_->composition);
    SDL_Event event;
    std::vector<SDL_Event> afterWord;
    while (SDL_PollEvent(&event)) {
        if (isOnItsWay(event)) continue;
        if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat) {
            const Uint32 full = SDL_WINDOW_FULLSCREEN_DESKTOP;
            SDL_SetWindowFullscreen(device_->window, ~SDL_GetWindowFlags(device_->window) & full);
        } else if (events.endsWord(event)) {
            afterWord.push_back(event);
        } else {
            events.handle(event);
        }
    }
    for (const SDL_Event& key : afterWord) events.handle(key);
    if (!device_->passedKeys) return;
    for (const SDL_Event& key : device_->passedKeys->take()) events.handle(key);
}

bool Window::seen() const {
    return (SDL_GetWindowFlags(device_->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) == 0;
}

void Window::show(const Canvas& canvas, const std::vector<PixelBox>& changed) {
    const SDL_Rect filled = device_->filledPart();
    const bool fits = canvas.width() == filled.w && canvas.height() == filled.h;
    const bool whole = std::exchange(device_->lost, !fits) || !fits;
    if (!whole && changed.empty()) return;
    if (device_->renderer) return device_->render(canvas, changed);
    whole ? device_->showWhole(canvas) : device_->showParts(canvas, changed);
}

namespace {

// The canvas as SDL sees it. Its alpha is full everywhere and says nothing.
Surface pictureOf(const Canvas& canvas) {
    auto* pixels = const_cast<std::uint32_t*>(canvas.pixels().data.data());
    return Surface(SDL_CreateRGBSurfaceWithFormatFrom(pixels, canvas.width(), canvas.height(), 32,
                                                      canvas.width() * 4, SDL_PIXELFORMAT_RGB888));
}

}  // namespace

void Window::Device::showWhole(const Canvas& canvas) {
    SDL_Surface* screen = SDL_GetWindowSurface(window);
    if (!screen) return;
    SDL_Rect filled = filledPart();
    SDL_FillRect(screen, nullptr, 0);
    const Surface picture = pictureOf(canvas);
    if (canvas.width() == filled.w && canvas.height() == filled.h) {
        SDL_BlitSurface(picture.get(), nullptr, screen, &filled);
    } else {
        SDL_BlitScaled(picture.get(), nullptr, screen, &filled);
    }
    SDL_UpdateWindowSurface(window);
}

void Window::Device::showParts(const Canvas& canvas, const std::vector<PixelBox>& parts) {
    SDL_Surface* screen = SDL_GetWindowSurface(window);
    if (!screen) return;
    const SDL_Rect filled = filledPart();
    const Surface picture = pictureOf(canvas);
    std::vector<SDL_Rect> places;
    for (const PixelBox& part : parts) {
        const SDL_Rect from{part.left, part.top, part.width(), part.height()};
        SDL_Rect& to = places.emplace_back(from);
        to.x += filled.x, to.y += filled.y;
        // It writes what it has copied into the place that it is given.
        SDL_Rect copied = to;
        SDL_BlitSurface(picture.get(), &from, screen, &copied);
    }
    SDL_UpdateWindowSurfaceRects(window, places.data(), static_cast<int>(places.size()));
}

void Window::Device::render(const Canvas& canvas, const std::vector<PixelBox>& parts) {
    const bool fits = texture && textureWidth == canvas.width() && textureHeight == canvas.height();
    const auto send = [&](const SDL_Rect& part) {
        SDL_UpdateTexture(texture, &part, canvas.pixels().row(part.y) + part.x, canvas.width() * 4);
    };
    if (!fits) {
        if (texture) SDL_DestroyTexture(texture);
        textureWidth = canvas.width(), textureHeight = canvas.height();
        texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                    textureWidth, textureHeight);
        send({0, 0, textureWidth, textureHeight});
    } else {
        for (const PixelBox& part : parts) send({part.left, part.top, part.width(), part.height()});
    }
    const SDL_Rect filled = filledPart();
    SDL_RenderClear(renderer);
    SDL_RenderCopy(renderer, texture, nullptr, &filled);
    SDL_RenderPresent(renderer);
}

}  // namespace engine

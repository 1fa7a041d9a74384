// Runs inside each page process. The engine lets a frame do more to the page around it than any standard says. What it lets a frame
// of another site do there is taken from that frame, before the frame has a script that could keep the engine's own.
#include "../redirect-calls.h"
#include <JavaScriptCore/JavaScript.h>
#include <webkit2/webkit-web-extension.h>

// The frame's scripts could replace whatever is looked up only when they call.
static const char TAKE_COMMANDS[] =
  "try { if (self !== top) top.document } catch {"
  // A row can begin a frame in a page of ours, and not end its name: the rows behind it would be that, and the site would read them.
  "  if (/^orvek-own:/.test([...location.ancestorOrigins].pop()) && /[<\\n]/.test(name)) name = '';"
  "  const { apply } = Reflect, { toLowerCase } = String.prototype, { prototype } = Document;"
  "  const take = (from, name, value) => Object.defineProperty(from, name, { value, configurable: false });"
  // The engine would ask above the app, under the app's own address, and give the site what the person is typing, such as a password.
  // These answer as if nobody had said yes.
  "  const answers = { alert: undefined, confirm: false, prompt: null };"
  "  for (const name in answers) take(window, name, () => answers[name]);"
  // A page has one history of what was typed, with all its frames: the site could undo what the person writes in the app, or bring
  // back what they have deleted there. And the whole page scrolls to what a frame finds in itself, or to two letters that it has change
  // places, while somebody presses there.
  // When a frame hears of a press in the app, the engine takes what it does for that press: its own words would take the place of
  // what the person has copied. So it copies only while they use the frame itself.
  "  const { userActivation } = navigator;"
  "  const { get: isActive } = Object.getOwnPropertyDescriptor(UserActivation.prototype, 'isActive');"
  "  const isPressed = () => apply(isActive, userActivation, []);"
  "  const mayDo = (word) => word === 'copy' || word === 'cut'"
  "    ? isPressed() : word !== 'undo' && word !== 'redo' && word !== 'findstring' && word !== 'transpose';"
  "  for (const name of ['execCommand', 'queryCommandEnabled']) {"
  "    const own = prototype[name];"
  "    take(prototype, name, function (command, ui, given) {"
  "      const text = `${command}`, word = apply(toLowerCase, text, []);"
  "      return mayDo(word) && apply(own, this, [text, ui, given]);"
  "    });"
  "  }"
  "  const clipboard = window.Clipboard?.prototype ?? {};"
  "  for (const name of ['write', 'writeText']) {"
  "    const own = clipboard[name];"
  "    clipboard[name] = async function (given) {"
  "      if (!isPressed()) throw new DOMException('Nobody has pressed anything here.', 'NotAllowedError');"
  "      return apply(own, this, [given]);"
  "    };"
  "  }"
  "  take(window, 'find', () => false);"
  // A page has one place for the menu of a right press, also for one that a script has made up: "Paste" in a field of the app would
  // give the frame what had been copied. And a made-up Tab moves the keyboard on from wherever it is: what somebody types in the app
  // would go to the frame, or press the next button there; other keys scroll the page. A made-up press on a field with choices lists
  // them, and that list takes the keyboard too. What is no event of a mouse or a keyboard is heard in the frame as well, and moves
  // nothing around it.
  "  const { Event } = window, target = EventTarget.prototype, { dispatchEvent } = target;"
  "  const { get: typeOf } = Object.getOwnPropertyDescriptor(Event.prototype, 'type');"
  "  target.dispatchEvent = function (event) {"
  "    const type = apply(typeOf, event, []);"
  "    if (type !== 'contextmenu' && type !== 'mousedown' && type !== 'keydown' && type !== 'keypress')"
  "      return apply(dispatchEvent, this, [event]);"
  "    const plain = new Event(type, event);"
  "    for (const name in event) if (!(name in plain)) plain[name] = event[name];"
  "    return apply(dispatchEvent, this, [plain]);"
  "  };"
  // The steps of a frame lie in one history with those of the page around it: the site could have the app show another order in the
  // middle of the press that archives one. So it only asks for a step, and gets its own.
  "  const { CustomEvent } = window, { prototype: steps } = History;"
  "  const step = (by) => void apply(dispatchEvent, window, [new CustomEvent('orvek-frame-step', { detail: by })]);"
  "  steps.back = () => step(-1);"
  "  steps.forward = () => step(1);"
  "  steps.go = (by) => by | 0 ? step(by | 0) : location.reload();"
  "}";

// A frame that runs no scripts has the engine's own functions too, and the scripts of the site around it can call them there. No
// signal tells of such a frame. But the engine gives each window its console, and takes it away at the window's end.
#define SET_CONSOLE                                                                                  \
  "_ZN3JSC14JSGlobalObject16setConsoleClientEON3WTF7WeakPtrINS_13ConsoleClientENS1_18DefaultWeakPtr" \
  "ImplENS1_12RawPtrTraitsIS4_EEEE"

static void (*set_console)(JSGlobalContextRef window, void **console);

static void begin_window(JSGlobalContextRef window, void **console) {
  // Workers have consoles as well.
  gboolean begins = *console && gettid() == getpid();
  set_console(window, console);
  if (!begins) return;
  JSStringRef script = JSStringCreateWithUTF8CString(TAKE_COMMANDS);
  JSEvaluateScript(window, script, NULL, NULL, 1, NULL);
  JSStringRelease(script);
}

static void take_commands(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_COMMANDS, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  const MendedCall beginning = {SET_CONSOLE, begin_window};
  set_console = dlsym(RTLD_DEFAULT, SET_CONSOLE);
  if (set_console && redirect_calls("libwebkit2gtk-4.1.so.0", &beginning, 1)) return;
  g_printerr("The engine is not one that is known. Framed sites may undo what is typed in the page around them.\n");
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(take_commands), NULL);
}

// Runs inside each page process. Some commands of a frame reach the page around it. The engine has one history of what was typed, for
// a page with all its frames: a frame of another site could undo what the person writes in the app around it, or bring back what
// they have deleted there. And what a frame finds in itself, the whole page scrolls to, while somebody presses a button there. In
// such a frame, only the person's keys and the menu undo. The engine also remembers one place for the menu of a right press, and
// takes that of an event which a script has made: "Paste" in a field of the app then gave the frame what had been copied.
// And it takes what a frame does when it hears of a press in the app for that press: the frame's words took the place of what had
// been copied. So it copies only while the person uses the frame itself.
#include <webkit2/webkit-web-extension.h>

// The frame's scripts could replace whatever is looked up only when they call.
static const char TAKE_COMMANDS[] =
  "try { top.document } catch {"
  "  const { apply } = Reflect, { toLowerCase } = String.prototype, { prototype } = Document;"
  "  const take = (from, name, value) => Object.defineProperty(from, name, { value, configurable: false });"
  "  const { userActivation } = navigator;"
  "  const { get: isActive } = Object.getOwnPropertyDescriptor(UserActivation.prototype, 'isActive');"
  "  const isPressed = () => apply(isActive, userActivation, []);"
  "  const mayDo = (word) => word === 'copy' || word === 'cut'"
  "    ? isPressed() : word !== 'undo' && word !== 'redo' && word !== 'findstring';"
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
  // What is no mouse event opens the frame's own menus as well, and leaves the engine's alone.
  "  const { Event } = window, target = EventTarget.prototype, { dispatchEvent } = target;"
  "  const { get: typeOf } = Object.getOwnPropertyDescriptor(Event.prototype, 'type');"
  "  target.dispatchEvent = function (event) {"
  "    if (apply(typeOf, event, []) !== 'contextmenu') return apply(dispatchEvent, this, [event]);"
  "    const plain = new Event('contextmenu', event);"
  "    for (const name in event) if (!(name in plain)) plain[name] = event[name];"
  "    return apply(dispatchEvent, this, [plain]);"
  "  };"
  "}";

static void take_commands(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  if (webkit_frame_is_main_frame(frame)) return;
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_COMMANDS, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(take_commands), NULL);
}

// Runs inside each page process. Some commands of a frame reach the page around it. The engine has one history of what was typed, for
// a page with all its frames: a frame of another site could undo what the person writes in the app around it, or bring back what
// they have deleted there. And what a frame finds in itself, the whole page scrolls to, while somebody presses a button there. In
// such a frame, only the person's keys and the menu undo.
#include <webkit2/webkit-web-extension.h>

// The frame's scripts could replace whatever is looked up only when they call.
static const char TAKE_COMMANDS[] =
  "try { top.document } catch {"
  "  const { apply } = Reflect, { toLowerCase } = String.prototype, { prototype } = Document;"
  "  const take = (from, name, value) => Object.defineProperty(from, name, { value, configurable: false });"
  "  for (const name of ['execCommand', 'queryCommandEnabled']) {"
  "    const own = prototype[name];"
  "    take(prototype, name, function (command, ui, given) {"
  "      const text = `${command}`, word = apply(toLowerCase, text, []);"
  "      return word !== 'undo' && word !== 'redo' && word !== 'findstring' && apply(own, this, [text, ui, given]);"
  "    });"
  "  }"
  "  take(window, 'find', () => false);"
  "}";

static void take_commands(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  if (webkit_frame_is_main_frame(frame)) return;
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_COMMANDS, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(take_commands), NULL);
}

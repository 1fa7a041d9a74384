// Runs inside each page process. The engine has one history of what was typed, for a page with all its frames. So a frame of another
// site could undo what the person writes in the app around it, or bring back what they have deleted there. In such a frame, only
// their keys and the menu undo.
#include <webkit2/webkit-web-extension.h>

// The frame's scripts could replace whatever is looked up only when they call.
static const char TAKE_UNDO[] =
  "try { top.document } catch {"
  "  const { apply } = Reflect, { toLowerCase } = String.prototype, { prototype } = Document;"
  "  for (const name of ['execCommand', 'queryCommandEnabled']) {"
  "    const own = prototype[name];"
  "    const value = function (command, ui, given) {"
  "      const text = `${command}`, word = apply(toLowerCase, text, []);"
  "      return word !== 'undo' && word !== 'redo' && apply(own, this, [text, ui, given]);"
  "    };"
  "    Object.defineProperty(prototype, name, { value, configurable: false });"
  "  }"
  "}";

static void take_undo(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  if (webkit_frame_is_main_frame(frame)) return;
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_UNDO, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(take_undo), NULL);
}

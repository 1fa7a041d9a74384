// Runs inside each page process. A frame of another site gets no alert, and no question: the engine would show it above the app,
// under the app's own address, and give the site what the person is typing, such as a password that it asks for.
#include <webkit2/webkit-web-extension.h>

// They answer as if nobody had said yes. In this moment the frame has no script yet that could keep the engine's own.
static const char TAKE_QUESTIONS[] =
  "try { top.document } catch {"
  "  const answers = { alert: undefined, confirm: false, prompt: null };"
  "  for (const name in answers) Object.defineProperty(window, name, { value: () => answers[name], configurable: false });"
  "}";

static void take_questions(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  if (webkit_frame_is_main_frame(frame)) return;
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_QUESTIONS, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(take_questions), NULL);
}

// Runs inside each page process. The engine offers all programs what is selected in a page, for a press of the middle button. Any
// frame can select by a script, whenever it likes. So the window process is told before each such offer whether it may be made.
#include "../may-be-pasted.h"
#include <webkit2/webkit-web-extension.h>

static gboolean is_script_running(JSCContext *context) {
  g_autoptr(JSCException) here = jsc_exception_new(context, "");
  const char *scripts = jsc_exception_get_backtrace_string(here);
  return scripts && *scripts;
}

// A field for code selects by the page's scripts what the pointer or a key means. Other frames have none that could be told apart
// from a script that acts by itself.
static gboolean is_answering(JSCContext *context) {
  g_autoptr(JSCValue) event = jsc_context_get_value(context, "event");
  return !jsc_value_is_undefined(event);
}

static WebKitWebExtension *own_extension;

// The engine offers it right after it has told of it, and the page may be gone when this comes.
static gboolean tell_offered(gpointer id) {
  WebKitWebPage *page = webkit_web_extension_get_page(own_extension, GPOINTER_TO_SIZE(id));
  if (page) webkit_web_page_send_message_to_view(page, webkit_user_message_new(IS_OFFERED, NULL), NULL, NULL, NULL);
  return G_SOURCE_REMOVE;
}

static void tell(WebKitWebEditor *editor, WebKitWebPage *page) {
  g_autoptr(JSCContext) context = webkit_frame_get_js_context(webkit_web_page_get_main_frame(page));
  gboolean may_be_pasted = !is_script_running(context) || is_answering(context);
  WebKitUserMessage *message = webkit_user_message_new(MAY_BE_PASTED, g_variant_new_boolean(may_be_pasted));
  webkit_web_page_send_message_to_view(page, message, NULL, NULL, NULL);
  g_idle_add_full(G_PRIORITY_HIGH, tell_offered, GSIZE_TO_POINTER(webkit_web_page_get_id(page)), NULL);
}

static void watch_page(WebKitWebExtension *extension, WebKitWebPage *page) {
  g_signal_connect(webkit_web_page_get_editor(page), "selection-changed", G_CALLBACK(tell), page);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  own_extension = extension;
  g_signal_connect(extension, "page-created", G_CALLBACK(watch_page), NULL);
}

// Runs inside each page process. A framed site can show a page of the site around it within itself. There the person would be
// signed in, and could be led to press something in it that they don't see. So such a page hears of no press. It is still loaded,
// since a payment can end with one. The stranger chooses its address, by which it may do something at once. So whatever its
// scripts ask for goes without the person's cookies, as in browsers.
#include "../from-elsewhere.h"
#include "../registered-name.h"
#include <webkit2/webkit-web-extension.h>

static const char TAKE_PRESSES[] =
  "for (const kind of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click', 'auxclick', 'dblclick', 'contextmenu',"
  "  'touchstart', 'touchend', 'dragstart', 'dragover', 'drop', 'keydown', 'keypress', 'keyup', 'beforeinput', 'paste'])"
  "  addEventListener(kind, (event) => {"
  "    if (!event.isTrusted) return;"
  "    event.preventDefault();"
  "    event.stopImmediatePropagation();"
  "  }, { capture: true, passive: false });";

// The scripts are the site's own, and have no reason to get around this.
static const char ASK_AS_NOBODY[] =
  "{"
  "  const { fetch } = window, { prototype } = XMLHttpRequest, { open } = prototype;"
  "  window.fetch = (asked, how) => fetch(asked, { ...how, credentials: 'omit' });"
  "  navigator.sendBeacon = (address, body) => {"
  "    fetch(address, { method: 'POST', body, mode: 'no-cors', keepalive: true, credentials: 'omit' }).catch(() => {});"
  "    return true;"
  "  };"
  "  Object.defineProperty(prototype, 'withCredentials', { get: () => false, set() {} });"
  "  prototype.open = function (method, address, ...how) {"
  "    open.call(this, method, address, ...how);"
  "    if (URL.parse(address, document.baseURI)?.origin === origin) this.setRequestHeader('" FROM_ELSEWHERE "', '1');"
  "  };"
  "}";

/** The origins of the frame and of all around it, the innermost first. */
static char **origins_from(JSCContext *context) {
  g_autoptr(JSCValue) listed = jsc_context_evaluate(context, "[origin, ...location.ancestorOrigins].join(' ')", -1);
  g_autofree char *origins = jsc_value_to_string(listed);
  return g_strsplit(origins, " ", -1);
}

static gboolean is_within_stranger(char **origins) {
  guint top = g_strv_length(origins) - 1;
  if (!is_of_one_site(origins[0], origins[top])) return FALSE;
  // Also one without an origin: a stranger's page can go on to such a one of its own.
  for (guint at = 1; at < top; at++)
    if (!is_of_one_site(origins[at], origins[top])) return TRUE;
  return FALSE;
}

static void judge(WebKitScriptWorld *world, WebKitWebPage *page, WebKitFrame *frame, gpointer data) {
  if (webkit_frame_is_main_frame(frame)) return;
  g_autoptr(JSCContext) context = webkit_frame_get_js_context_for_script_world(frame, world);
  g_auto(GStrv) origins = origins_from(context);
  if (!is_within_stranger(origins)) return;
  // The page has no script yet that could hear of them first.
  g_autoptr(JSCValue) nothing = jsc_context_evaluate(context, TAKE_PRESSES, -1);
  g_autoptr(JSCValue) nobody = jsc_context_evaluate(context, ASK_AS_NOBODY, -1);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK(judge), NULL);
}

// Loaded into the engine's network process, whose library tells some of the person's sign-ins to others than it should.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <gio/gio.h>
#include <string.h>

// Looked up, not linked: the engine's other processes load this too, and have no need of the library.
static const char *(*method_of)(GObject *message);
static GUri *(*address_of)(GObject *message);
static void *(*headers_of)(GObject *message);
static GSocketAddress *(*peer_of)(GObject *message);
static void (*remove_header)(void *headers, const char *name);
static guint (*status_of)(GObject *message);
static void *(*answered_headers_of)(GObject *message);
static const char *(*header_in)(void *headers, const char *name);
static void (*replace_header)(void *headers, const char *name, const char *value);
static GObject *(*feature_of)(GObject *session, GType kind);
static GType (*cookie_jar)(void);

// Before it reaches a site through a proxy, the engine asks that proxy for a tunnel, and nothing protects this question. With
// the site's cookies in it, the proxy and everybody on the way there could take the person's sign-in. The cookies of the
// answer would be kept as if they were the site's.
static void ask_without_cookies(GObject *session, GObject *question) {
  GObject *jar = feature_of(session, cookie_jar());
  if (jar) g_signal_handlers_disconnect_by_data(question, jar);
}

// Once a proxy has asked for a password, each site would be sent it too. Only where there is no tunnel, the proxy reads the
// message itself, and takes the password out.
static void keep_proxy_password(GObject *message) {
  gboolean is_read_by_proxy =
      G_IS_PROXY_ADDRESS(peer_of(message)) && g_strcmp0(g_uri_get_scheme(address_of(message)), "http") == 0;
  if (!is_read_by_proxy) remove_header(headers_of(message), "Proxy-Authorization");
}

// Whoever has logged in to a company's network holds a ticket, and any site, frame or picture could ask to be signed in to
// with it. The library does so at once. So it doesn't hear of such a wish, unless the administrator has named sites to it.
// Proxies get the ticket as ever.
static gboolean overhear_wish_for_ticket(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GObject *message = g_value_get_object(values);
  void *headers = answered_headers_of(message);
  const char *wishes = status_of(message) == 401 ? header_in(headers, "WWW-Authenticate") : NULL;
  if (!wishes) return TRUE;
  char *others = g_strdup(wishes);
  for (char *wish = others; (wish = strcasestr(wish, "negotiate"));) *wish = '-';
  replace_header(headers, "WWW-Authenticate", others);
  g_free(others);
  return TRUE;
}

static gboolean guard(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GObject *session = g_value_get_object(values), *message = g_value_get_object(values + 1);
  if (g_strcmp0(method_of(message), "CONNECT") == 0) {
    ask_without_cookies(session, message);
  } else {
    // After the library, which adds the password right before it sends the message.
    g_signal_connect_after(message, "starting", G_CALLBACK(keep_proxy_password), NULL);
  }
  return TRUE;
}

#define FIND(function, name) ((function = dlsym(RTLD_DEFAULT, name)) != NULL)

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  GType (*session)(void), (*message)(void);
  if (!FIND(session, "soup_session_get_type") || !FIND(message, "soup_message_get_type") ||
      !FIND(method_of, "soup_message_get_method") || !FIND(address_of, "soup_message_get_uri") ||
      !FIND(peer_of, "soup_message_get_remote_address") || !FIND(status_of, "soup_message_get_status") ||
      !FIND(headers_of, "soup_message_get_request_headers") ||
      !FIND(answered_headers_of, "soup_message_get_response_headers") ||
      !FIND(header_in, "soup_message_headers_get_list") || !FIND(remove_header, "soup_message_headers_remove") ||
      !FIND(replace_header, "soup_message_headers_replace") || !FIND(feature_of, "soup_session_get_feature") ||
      !FIND(cookie_jar, "soup_cookie_jar_get_type"))
    return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_type_class_unref(g_type_class_ref(session()));
  g_signal_add_emission_hook(g_signal_lookup("request-queued", session()), 0, guard, NULL, NULL);
  if (g_getenv("SOUP_GSSAPI_TRUSTED_URIS")) return;
  g_type_class_unref(g_type_class_ref(message()));
  g_signal_add_emission_hook(g_signal_lookup("got-headers", message()), 0, overhear_wish_for_ticket, NULL, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

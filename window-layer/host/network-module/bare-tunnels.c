// Loaded into the engine's network process. Before it reaches a site through a proxy, it asks that proxy for a tunnel, and
// nothing protects this question. The network library sends the site's cookies along, so the proxy, and everybody on the way
// there, could take the person's sign-in. It also keeps the cookies of the answer as if they were the site's. And it sends
// the person's password for the proxy to every site, through the tunnel.
#include <dlfcn.h>
#include <gio/gio.h>

// Looked up, not linked: the engine's other processes load this too, and have no need of the library.
static const char *(*method_of)(GObject *message);
static GUri *(*address_of)(GObject *message);
static void *(*headers_of)(GObject *message);
static GSocketAddress *(*peer_of)(GObject *message);
static void (*remove_header)(void *headers, const char *name);
static GObject *(*feature_of)(GObject *session, GType kind);
static GType (*cookie_jar)(void);

static void keep_proxy_password(GObject *message) {
  // Without a tunnel the proxy reads the message itself, and takes the password out.
  gboolean is_read_by_proxy =
      G_IS_PROXY_ADDRESS(peer_of(message)) && g_strcmp0(g_uri_get_scheme(address_of(message)), "http") == 0;
  if (!is_read_by_proxy) remove_header(headers_of(message), "Proxy-Authorization");
}

static gboolean part_proxy_and_site(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GObject *message = g_value_get_object(values + 1);
  GObject *jar = feature_of(g_value_get_object(values), cookie_jar());
  if (g_strcmp0(method_of(message), "CONNECT") != 0) {
    // After the library, which adds the password right before it sends the message.
    g_signal_connect_after(message, "starting", G_CALLBACK(keep_proxy_password), NULL);
  } else if (jar) g_signal_handlers_disconnect_by_data(message, jar);
  return TRUE;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  GType (*session)(void) = dlsym(RTLD_DEFAULT, "soup_session_get_type");
  method_of = dlsym(RTLD_DEFAULT, "soup_message_get_method");
  address_of = dlsym(RTLD_DEFAULT, "soup_message_get_uri");
  headers_of = dlsym(RTLD_DEFAULT, "soup_message_get_request_headers");
  peer_of = dlsym(RTLD_DEFAULT, "soup_message_get_remote_address");
  remove_header = dlsym(RTLD_DEFAULT, "soup_message_headers_remove");
  feature_of = dlsym(RTLD_DEFAULT, "soup_session_get_feature");
  cookie_jar = dlsym(RTLD_DEFAULT, "soup_cookie_jar_get_type");
  if (!session || !method_of || !address_of || !headers_of || !peer_of || !remove_header || !feature_of || !cookie_jar)
    return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_type_class_unref(g_type_class_ref(session()));
  g_signal_add_emission_hook(g_signal_lookup("request-queued", session()), 0, part_proxy_and_site, NULL, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

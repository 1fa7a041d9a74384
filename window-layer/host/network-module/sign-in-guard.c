// Loaded into the engine's network process, whose library tells some of the person's sign-ins to others than it should.
#include "network-library.h"
#include <string.h>

// Before it reaches a site through a proxy, the engine asks that proxy for a tunnel, and nothing protects this question. With
// the site's cookies in it, the proxy and everybody on the way there could take the person's sign-in. The cookies of the
// answer would be kept as if they were the site's.
static void ask_without_cookies(SoupSession *session, SoupMessage *question) {
  SoupSessionFeature *jar = soup_session_get_feature(session, SOUP_TYPE_COOKIE_JAR);
  if (jar) g_signal_handlers_disconnect_by_data(question, jar);
}

// Once a proxy has asked for a password, each site would be sent it too. Only where there is no tunnel, the proxy reads the
// message itself, and takes the password out.
static void keep_proxy_password(SoupMessage *message) {
  const char *scheme = g_uri_get_scheme(soup_message_get_uri(message));
  gboolean is_to_proxy = G_IS_PROXY_ADDRESS(soup_message_get_remote_address(message));
  if (!is_to_proxy || g_strcmp0(scheme, "http") != 0)
    soup_message_headers_remove(soup_message_get_request_headers(message), "Proxy-Authorization");
}

// Whoever has logged in to a company's network holds a ticket, and any site, frame or picture could ask to be signed in to
// with it. The library does so at once. So it doesn't hear of such a wish, unless the administrator has named sites to it.
// Proxies get the ticket as ever.
static gboolean overhear_wish_for_ticket(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  SoupMessageHeaders *headers = soup_message_get_response_headers(message);
  const char *wishes = soup_message_headers_get_list(headers, "WWW-Authenticate");
  if (!wishes || soup_message_get_status(message) != 401) return TRUE;
  char *others = g_strdup(wishes);
  for (char *wish = others; (wish = strcasestr(wish, "negotiate"));) *wish = '-';
  soup_message_headers_replace(headers, "WWW-Authenticate", others);
  g_free(others);
  return TRUE;
}

static gboolean guard(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupSession *session = g_value_get_object(values);
  SoupMessage *message = g_value_get_object(values + 1);
  if (g_strcmp0(soup_message_get_method(message), "CONNECT") == 0) {
    ask_without_cookies(session, message);
  } else {
    // After the library, which adds the password right before it sends the message.
    g_signal_connect_after(message, "starting", G_CALLBACK(keep_proxy_password), NULL);
  }
  return TRUE;
}

static void start(void) {
  watch(SOUP_TYPE_SESSION, "request-queued", guard);
  if (!g_getenv("SOUP_GSSAPI_TRUSTED_URIS")) watch(SOUP_TYPE_MESSAGE, "got-headers", overhear_wish_for_ticket);
}

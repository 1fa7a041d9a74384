// Loaded into the engine's network process, whose library tells some of the person's sign-ins to others than it should.
#include "network-library.h"
#include <string.h>

static gboolean asks_for_tunnel(SoupMessage *message) {
  return g_strcmp0(soup_message_get_method(message), "CONNECT") == 0;
}

static gboolean is_plain(SoupMessage *message) {
  return g_strcmp0(g_uri_get_scheme(soup_message_get_uri(message)), "http") == 0;
}

// Before it reaches a site through a proxy, the engine asks that proxy for a tunnel, and nothing protects this question. With
// the site's cookies in it, the proxy and everybody on the way there could take the person's sign-in. The cookies of the
// answer would be kept as if they were the site's. The same goes for plain http. No page of an app is there, but a framed site
// can have its server lead a last request to such an address of the site around it, and there a café's network answers.
static void ask_without_cookies(SoupSession *session, SoupMessage *question) {
  SoupSessionFeature *jar = soup_session_get_feature(session, SOUP_TYPE_COOKIE_JAR);
  if (jar) g_signal_handlers_disconnect_by_data(question, jar);
}

// Marks each message with its session, and that with whose proxy its password is for.
#define SESSION "sign-in-guard-session"
#define PASSWORD_FOR "sign-in-guard-password-for"

static GUri *proxy_of(SoupMessage *message) {
  GSocketAddress *address = soup_message_get_remote_address(message);
  const char *proxy = G_IS_PROXY_ADDRESS(address) ? g_proxy_address_get_uri(G_PROXY_ADDRESS(address)) : NULL;
  return proxy ? g_uri_parse(proxy, G_URI_FLAGS_HAS_PASSWORD, NULL) : NULL;
}

// A company can have several proxies, which all take the person's one password. They share a domain, or all but the last
// of their numbers.
static char *owner_of(GUri *proxy) {
  const char *host = g_uri_get_host(proxy), *domain = soup_tld_get_base_domain(host, NULL);
  int beginning = 0;
  if (!domain) sscanf(host, "%*3[0-9].%*3[0-9].%*3[0-9].%n", &beginning);
  return domain ? g_strdup(domain) : g_strndup(host, beginning ? beginning : strlen(host));
}

// The library asks the person in the name of the first proxy that wanted a password, whichever wants one now. The engine would
// answer by itself, with the password for that first one.
static gboolean name_proxy(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  SoupAuth *question = g_value_get_object(values + 1);
  g_autoptr(GUri) proxy = soup_auth_is_for_proxy(question) ? proxy_of(message) : NULL;
  if (!proxy) return TRUE;
  g_autofree char *name = g_strdup_printf("%s:%d", g_uri_get_host(proxy), g_uri_get_port(proxy));
  g_object_set(question, "authority", name, NULL);
  g_object_set_data_full(g_object_get_data(G_OBJECT(message), SESSION), PASSWORD_FOR, owner_of(proxy), g_free);
  return TRUE;
}

static gboolean may_be_told(SoupMessage *message, const char *password, GObject *session) {
  // Through a tunnel the site reads it, and not the proxy, which would take the password out.
  gboolean is_for_proxy = asks_for_tunnel(message) || is_plain(message);
  g_autoptr(GUri) proxy = is_for_proxy ? proxy_of(message) : NULL;
  if (!proxy) return FALSE;
  // Nobody is asked for a ticket, nor for a password that the computer's settings name with the proxy.
  if (g_str_has_prefix(password, "Negotiate") || g_uri_get_user(proxy)) return TRUE;
  g_autofree char *owner = owner_of(proxy);
  return g_strcmp0(owner, g_object_get_data(session, PASSWORD_FOR)) == 0;
}

// Once a proxy has asked for a password, each site would be sent it too, and so would every other proxy, such as that of a café
// to which the computer has come since.
static void keep_proxy_password(SoupMessage *message, GObject *session) {
  SoupMessageHeaders *headers = soup_message_get_request_headers(message);
  const char *password = soup_message_headers_get_one(headers, "Proxy-Authorization");
  if (password && !may_be_told(message, password, session)) soup_message_headers_remove(headers, "Proxy-Authorization");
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

// A proxy that leads to no site could have the engine ask the person for a password in that site's name.
static gboolean speak_for_no_site(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  if (asks_for_tunnel(message)) soup_message_headers_remove(soup_message_get_response_headers(message), "WWW-Authenticate");
  return TRUE;
}

static gboolean guard(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupSession *session = g_value_get_object(values);
  SoupMessage *message = g_value_get_object(values + 1);
  if (asks_for_tunnel(message) || is_plain(message)) ask_without_cookies(session, message);
  g_object_set_data(G_OBJECT(message), SESSION, session);
  // After the library, which adds the password right before it sends the message.
  g_signal_connect_after(message, "starting", G_CALLBACK(keep_proxy_password), session);
  return TRUE;
}

static void start(void) {
  watch(SOUP_TYPE_SESSION, "request-queued", guard);
  watch(SOUP_TYPE_MESSAGE, "authenticate", name_proxy);
  watch(SOUP_TYPE_MESSAGE, "got-headers", speak_for_no_site);
  if (!g_getenv("SOUP_GSSAPI_TRUSTED_URIS")) watch(SOUP_TYPE_MESSAGE, "got-headers", overhear_wish_for_ticket);
}

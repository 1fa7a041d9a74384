// Runs inside each page process, which alone knows for whom a page of our own is shown: see `network-module/loads-apart.c`.
#include "../loaded-for.h"
#include <webkit2/webkit-web-extension.h>

// As in `own-scheme.ts`.
#define OWN_PAGES "orvek-own:"

/** What the page's address says of that: an organization, or else an app that belongs to none. */
static const char *shown_for(GHashTable *fields) {
  const char *organization = g_hash_table_lookup(fields, "org"), *app = g_hash_table_lookup(fields, "applet");
  return organization ? organization : app ? app : "nobody";
}

static gboolean say_for_whom(WebKitWebPage *page, WebKitURIRequest *request, WebKitURIResponse *redirect, gpointer data) {
  const char *shown = webkit_frame_get_uri(webkit_web_page_get_main_frame(page));
  SoupMessageHeaders *headers = webkit_uri_request_get_http_headers(request);
  if (!headers || !shown || !g_str_has_prefix(shown, OWN_PAGES)) return FALSE;
  g_autoptr(GUri) address = g_uri_parse(shown, SOUP_HTTP_URI_FLAGS, NULL);
  const char *query = address ? g_uri_get_query(address) : NULL;
  g_autoptr(GHashTable) fields = soup_form_decode(query ? query : "");
  // A frame may have written one of its own.
  soup_message_headers_replace(headers, LOADED_FOR, shown_for(fields));
  return FALSE;
}

static void watch_page(WebKitWebExtension *extension, WebKitWebPage *page) {
  g_signal_connect(page, "send-request", G_CALLBACK(say_for_whom), NULL);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(extension, "page-created", G_CALLBACK(watch_page), NULL);
}

// Runs inside each page process. Many pages write rows into their markup as they are. A row can begin a picture there and not end
// it, as in `<img src="https://eve.example/?`: up to the next quote, the engine takes the rows behind it for the address, and
// would tell them to that site.
#include <string.h>
#include <webkit2/webkit-web-extension.h>

// "</li", "<li class=" or "<br/>", as the engine writes them in an address. Scripts that mean it write "%2F" and "%3D" there. Rows
// between "<br>" look the same in both, but hardly any address has two of them.
#define TAG "%3C(?:/[a-zA-Z]|[a-zA-Z][a-zA-Z0-9]*(?:%20[a-zA-Z-]+=|(?:%20)?/%3E))|(%3C[bh]r%3E).*\\1"

static gboolean refuse_rows(WebKitWebPage *page, WebKitURIRequest *request, WebKitURIResponse *redirect, gpointer data) {
  const char *address = webkit_uri_request_get_uri(request);
  if (!g_str_has_prefix(address, "http") || !strstr(address, "%3C")) return FALSE;
  SoupMessageHeaders *headers = webkit_uri_request_get_http_headers(request);
  const char *destination = headers ? soup_message_headers_get_one(headers, "Sec-Fetch-Dest") : NULL;
  // No markup leads the whole page on.
  if (destination && g_str_equal(destination, "document")) return FALSE;
  // What a script asks for, markup asks for as well, by `<link rel="preload" as="fetch">`.
  const char *from = headers ? soup_message_headers_get_one(headers, "Sec-Fetch-Site") : NULL;
  if (destination && g_str_equal(destination, "empty") && !(from && g_str_equal(from, "cross-site"))) return FALSE;
  return g_regex_match_simple(TAG, address, 0, 0);
}

static void watch_page(WebKitWebExtension *extension, WebKitWebPage *page) {
  g_signal_connect(page, "send-request", G_CALLBACK(refuse_rows), NULL);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(extension, "page-created", G_CALLBACK(watch_page), NULL);
}

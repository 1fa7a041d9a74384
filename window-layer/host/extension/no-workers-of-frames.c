// Runs inside each page process. A frame of another site gets no service worker: that could lead it to a file of this computer,
// for which the engine ends the process of the whole page, with all that the person has typed there.
#include <string.h>
#include <webkit2/webkit-web-extension.h>

// With the slash behind it, or another host could begin alike.
static size_t origin_length(const char *address) {
  const char *host = strstr(address, "://");
  return host ? host + 3 - address + strcspn(host + 3, "/") + 1 : strlen(address);
}

// A worker's file always lies at the site that registers it.
static gboolean refuse_worker(WebKitWebPage *page, WebKitURIRequest *request, WebKitURIResponse *redirect, gpointer data) {
  SoupMessageHeaders *headers = webkit_uri_request_get_http_headers(request);
  const char *destination = headers ? soup_message_headers_get_one(headers, "Sec-Fetch-Dest") : NULL;
  if (!destination || !g_str_equal(destination, "serviceworker")) return FALSE;
  const char *address = webkit_uri_request_get_uri(request);
  const char *shown = webkit_frame_get_uri(webkit_web_page_get_main_frame(page));
  return !shown || strncmp(address, shown, origin_length(address)) != 0;
}

static void watch_page(WebKitWebExtension *extension, WebKitWebPage *page) {
  g_signal_connect(page, "send-request", G_CALLBACK(refuse_worker), NULL);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(extension, "page-created", G_CALLBACK(watch_page), NULL);
}

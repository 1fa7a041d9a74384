// Loaded into the engine's network process. A frame of another site can ask the site around it for anything: by a picture, by a
// form, or by going there. The engine takes that for the site's own doing, and sends the cookies that are for the site alone. So
// any framed site could sign the person out.
#include "network-library.h"

// Marks a message that goes without them.
#define KEPT "cookies-for-frames-kept"

static gboolean is_from_elsewhere(SoupMessage *message) {
  SoupMessageHeaders *headers = soup_message_get_request_headers(message);
  // Whatever leads the whole page somewhere is judged before.
  return g_strcmp0(soup_message_headers_get_one(headers, "Sec-Fetch-Site"), "cross-site") == 0 &&
         g_strcmp0(soup_message_headers_get_one(headers, "Sec-Fetch-Dest"), "document") != 0;
}

static gboolean keep_cookies(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values + 1);
  // Only for the site around does the engine name one. What a frame asks of its own site stays as it is.
  if (!soup_message_get_site_for_cookies(message) || !is_from_elsewhere(message)) return TRUE;
  GUri *elsewhere = g_uri_parse("https://elsewhere.invalid/", G_URI_FLAGS_NONE, NULL);
  soup_message_set_site_for_cookies(message, elsewhere);
  g_uri_unref(elsewhere);
  g_object_set_data(G_OBJECT(message), KEPT, message);
  return TRUE;
}

// The answer could take the sign-in away, or bring somebody else's.
static gboolean refuse_cookies(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  if (g_object_get_data(G_OBJECT(message), KEPT))
    soup_message_headers_remove(soup_message_get_response_headers(message), "Set-Cookie");
  return TRUE;
}

static void start(void) {
  watch(SOUP_TYPE_SESSION, "request-queued", keep_cookies);
  watch(SOUP_TYPE_MESSAGE, "got-headers", refuse_cookies);
}

// Loaded into the engine's network process. All pages of our own share one cache, and some of them show a stranger's page in a frame.
// That could ask there for what the person's other apps have loaded: whose logo comes at once is whom they work for, and many servers
// let everybody read what they have once told somebody who is signed in. So nothing is there for another organization's page, nor for
// anybody without that sign-in.
#include "../loaded-for.h"
#include "network-library.h"

#define IS_OWN "loads-apart-own"

static gboolean note_own(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values + 1);
  SoupMessageHeaders *headers = soup_message_get_request_headers(message);
  if (!soup_message_headers_get_one(headers, LOADED_FOR)) return TRUE;
  soup_message_headers_remove(headers, LOADED_FOR);
  g_object_set_data(G_OBJECT(message), IS_OWN, message);
  return TRUE;
}

static gboolean keep_apart(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  // The engine compares these with the next request as its page has sent it.
  if (g_object_get_data(G_OBJECT(message), IS_OWN))
    soup_message_headers_append(soup_message_get_response_headers(message), "Vary", LOADED_FOR ", Authorization");
  return TRUE;
}

static void start(void) {
  watch(SOUP_TYPE_SESSION, "request-queued", note_own);
  watch(SOUP_TYPE_MESSAGE, "got-headers", keep_apart);
}

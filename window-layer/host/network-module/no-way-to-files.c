// Loaded into the engine's network process. A server that redirects one of its frames to a file of this computer gets nowhere,
// but the engine ends the process of the whole page for it, with all that the person has typed there.
#include "network-library.h"

#define FILE_SCHEME "file:"

// Addresses may have spaces before them and tabs anywhere, and their readers pass over both.
static gboolean leads_to_file(const char *address) {
  const char *expected = FILE_SCHEME;
  for (; *address && *expected; address++) {
    if (*address > 0 && *address <= ' ') continue;
    if (g_ascii_tolower(*address) != *expected++) return FALSE;
  }
  return *expected == 0;
}

static gboolean bar_way(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessageHeaders *headers = soup_message_get_response_headers(g_value_get_object(values));
  const char *location = soup_message_headers_get_one(headers, "Location");
  if (location && leads_to_file(location)) soup_message_headers_remove(headers, "Location");
  return TRUE;
}

static void start(void) { watch(SOUP_TYPE_MESSAGE, "got-headers", bar_way); }

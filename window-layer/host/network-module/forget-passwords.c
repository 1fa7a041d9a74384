// Loaded into the engine's network process. The engine keeps the passwords that people have typed for sites there, sends them
// along by itself, and has no way to forget them. So the process ends at a sign that the window process gives it, and the
// engine starts another one.
#include "network-library.h"
#include <stdlib.h>
#include <string.h>

// No site can set a cookie of this name, since its name would end at the semicolon. See `passwords.ts`.
static gboolean heed_sign(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupCookie *added = g_value_get_boxed(values + 2);
  if (added && strcmp(soup_cookie_get_name(added), "forget;passwords") == 0) _Exit(0);
  return TRUE;
}

static void start(void) { watch(SOUP_TYPE_COOKIE_JAR, "changed", heed_sign); }

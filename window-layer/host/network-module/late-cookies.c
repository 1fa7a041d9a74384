// Loaded into the engine's network process. Its library writes each change of the cookies once. What a full disk didn't take was
// lost at the quit, also if there was room again by then: whoever had signed in was signed out.
#include "../redirect-calls.h"
#include "network-library.h"
#include <sqlite3.h>

#define NEXT_TRY_SECONDS 1

// On a jar whose file lacks a change: that file, and what waits for room.
#define FILE_BEHIND "late-cookies-file"
#define WAITING "late-cookies-waiting"

/** The file that has not taken the change of which all are just being told. */
static sqlite3 *refusing;

static gboolean is_refused(int problem) { return problem == SQLITE_FULL || problem == SQLITE_IOERR; }

/** What is in the file is not all in memory, and must never be replaced by that. */
static gboolean is_unread;

static int execute(sqlite3 *file, const char *command, sqlite3_callback take, void *data, char **error) {
  int problem = sqlite3_exec(file, command, take, data, error);
  // The library keeps other things in the same way.
  if (!strstr(command, "moz_cookies")) return problem;
  gboolean is_reading = g_str_has_prefix(command, "SELECT");
  // A new file has no table yet, and nothing to read.
  if (is_reading && problem && problem != SQLITE_ERROR) is_unread = TRUE;
  if (!is_reading && is_refused(problem) && !is_unread) refusing = file;
  return problem;
}

static gboolean write_all(gpointer jar) {
  sqlite3 *file = g_object_get_data(jar, FILE_BEHIND);
  // The first command changes nothing, but is written. Without it, a file that is still empty would find no fault with a full disk.
  int problem = sqlite3_exec(file, "PRAGMA user_version = 0; BEGIN; DELETE FROM moz_cookies", NULL, NULL, NULL);
  // A new file still has no table, which the library then makes.
  if (problem && problem != SQLITE_ERROR) {
    sqlite3_exec(file, "ROLLBACK", NULL, NULL, NULL);
    return G_SOURCE_CONTINUE;
  }
  // The oldest comes first, once this is turned round.
  GSList *cookies = g_slist_reverse(soup_cookie_jar_all_cookies(jar));
  for (GSList *cookie = cookies; cookie; cookie = cookie->next)
    SOUP_COOKIE_JAR_GET_CLASS(jar)->changed(jar, NULL, cookie->data);
  soup_cookies_free(cookies);
  refusing = NULL;
  if (sqlite3_exec(file, "COMMIT", NULL, NULL, NULL)) {
    sqlite3_exec(file, "ROLLBACK", NULL, NULL, NULL);
    return G_SOURCE_CONTINUE;
  }
  g_object_steal_data(jar, WAITING);
  return G_SOURCE_REMOVE;
}

static void stop_waiting(gpointer timer) { g_source_remove(GPOINTER_TO_UINT(timer)); }

static gboolean note_change(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  if (!refusing) return TRUE;
  GObject *jar = g_value_get_object(values);
  g_object_set_data(jar, FILE_BEHIND, refusing);
  refusing = NULL;
  if (g_object_get_data(jar, WAITING)) return TRUE;
  guint timer = g_timeout_add_seconds(NEXT_TRY_SECONDS, write_all, jar);
  g_object_set_data_full(jar, WAITING, GUINT_TO_POINTER(timer), stop_waiting);
  return TRUE;
}

static const MendedCall WRITING[] = {{"sqlite3_exec", execute}};

static void start(void) {
  if (!redirect_calls("libsoup-3.0.so.0", WRITING, G_N_ELEMENTS(WRITING))) return;
  watch(SOUP_TYPE_COOKIE_JAR, "changed", note_change);
}

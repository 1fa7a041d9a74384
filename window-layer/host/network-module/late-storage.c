// Loaded into the engine's network process. It writes what pages keep once, soon after they say so. What a full disk didn't take
// was lost at the quit, also if there was room again by then: whoever had written something in an app found it as it was before.
// Such changes now wait together until they fit.
#include "../redirect-calls.h"
#include "network-library.h"
#include <errno.h>
#include <sqlite3.h>
#include <stdlib.h>

#define NEXT_TRY_SECONDS 1
/** More than somebody writes before it is written down. */
#define TRIAL_BYTES 65536

/** The files whose changes wait for room, each with its timer. The engine uses them beside the thread of timers. */
static GHashTable *waiting;
static GMutex lock;

static gboolean is_of_pages(sqlite3 *file) {
  const char *name = sqlite3_db_filename(file, "main");
  return name && g_str_has_suffix(name, ".localstorage");
}

/** A file for which there is no room gives up its changes. So something else is tried before. */
static gboolean has_room(sqlite3 *file) {
  static const char content[TRIAL_BYTES];
  char *name = g_strconcat(sqlite3_db_filename(file, "main"), "-wal-trial", NULL);
  int trial = open(name, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  ssize_t written = trial < 0 ? -1 : pwrite64(trial, content, TRIAL_BYTES, 0);
  gboolean is_full = written < 0 ? errno == ENOSPC || errno == EDQUOT : written < TRIAL_BYTES;
  if (trial >= 0) close(trial);
  unlink(name);
  g_free(name);
  return !is_full;
}

static gboolean try_again(gpointer file) {
  g_mutex_lock(&lock);
  gboolean is_over = !g_hash_table_contains(waiting, file);
  // The engine may be in the middle of another change.
  if (!is_over && has_room(file) && sqlite3_exec(file, "COMMIT", NULL, NULL, NULL) != SQLITE_BUSY)
    is_over = g_hash_table_steal(waiting, file);
  g_mutex_unlock(&lock);
  return is_over ? G_SOURCE_REMOVE : G_SOURCE_CONTINUE;
}

static int begin(sqlite3 *file, sqlite3_stmt *command) {
  // What comes now waits with the rest.
  return g_hash_table_contains(waiting, file) ? SQLITE_DONE : sqlite3_step(command);
}

static int commit(sqlite3 *file, sqlite3_stmt *command) {
  // There was room in between.
  if (sqlite3_get_autocommit(file)) return SQLITE_DONE;
  if (has_room(file)) {
    g_hash_table_remove(waiting, file);
    return sqlite3_step(command);
  }
  if (!g_hash_table_contains(waiting, file))
    g_hash_table_insert(waiting, file, GUINT_TO_POINTER(g_timeout_add_seconds(NEXT_TRY_SECONDS, try_again, file)));
  return SQLITE_DONE;
}

static int step(sqlite3_stmt *command) {
  const char *text = sqlite3_sql(command);
  gboolean begins = text && g_str_has_prefix(text, "BEGIN"), ends = g_strcmp0(text, "COMMIT") == 0;
  sqlite3 *file = begins || ends ? sqlite3_db_handle(command) : NULL;
  if (!file || !is_of_pages(file)) return sqlite3_step(command);
  g_mutex_lock(&lock);
  int result = begins ? begin(file, command) : commit(file, command);
  g_mutex_unlock(&lock);
  return result;
}

static int close_file(sqlite3 *file) {
  g_mutex_lock(&lock);
  if (g_hash_table_remove(waiting, file)) sqlite3_exec(file, "COMMIT", NULL, NULL, NULL);
  g_mutex_unlock(&lock);
  return sqlite3_close_v2(file);
}

static const MendedCall WRITING[] = {{"sqlite3_step", step}, {"sqlite3_close_v2", close_file}};

/** The process may end before the engine has closed its files. */
static void write_the_rest(void) {
  g_mutex_lock(&lock);
  GHashTableIter files;
  gpointer file;
  g_hash_table_iter_init(&files, waiting);
  while (g_hash_table_iter_next(&files, &file, NULL)) sqlite3_exec(file, "COMMIT", NULL, NULL, NULL);
  g_hash_table_steal_all(waiting);
  g_mutex_unlock(&lock);
}

static void stop_timer(gpointer timer) { g_source_remove(GPOINTER_TO_UINT(timer)); }

static void start(void) {
  if (strcmp(program_invocation_short_name, "WebKitNetworkProcess") != 0) return;
  waiting = g_hash_table_new_full(NULL, NULL, NULL, stop_timer);
  redirect_calls("libwebkit2gtk-4.1.so.0", WRITING, G_N_ELEMENTS(WRITING));
  atexit(write_the_rest);
}

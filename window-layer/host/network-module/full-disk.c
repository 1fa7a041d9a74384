// Loaded into the engine's network process. To open what a site keeps, its database makes another file beside it, for which a full
// disk has no room. The engine takes the site for one that keeps nothing, and deletes the file when the page closes.
#include "../redirect-calls.h"
#include "network-library.h"
#include <sqlite3.h>

static int open_database(const char *file, sqlite3 **database, int flags, const char *system) {
  int result = sqlite3_open_v2(file, database, flags, system);
  // The other file is made when something is read.
  int problem = result ? result : sqlite3_exec(*database, "SELECT 1 FROM sqlite_master", NULL, NULL, NULL);
  if (problem != SQLITE_IOERR && problem != SQLITE_FULL) return result;
  sqlite3_close(*database);
  result = sqlite3_open_v2(file, database, flags, system);
  // Whoever has a database alone keeps in memory what would stand in that file.
  if (!result) sqlite3_exec(*database, "PRAGMA locking_mode = EXCLUSIVE", NULL, NULL, NULL);
  return result;
}

static const MendedCall OPENING[] = {{"sqlite3_open_v2", open_database}};

static void start(void) {
  if (is_network_process())
    redirect_calls(OPENING, G_N_ELEMENTS(OPENING), "On a full disk, pages may lose what they have kept.");
}

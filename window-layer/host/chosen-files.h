// A page gets a chosen file as it is at that moment, and the engine would let it read and send all that is written there later.
// So the window process notes each choice, and the network process, which reads the files, looks there. A note is a link whose
// target is no path, but says how the file was: such a thing is there whole or not at all.
#include <gio/gio.h>
#include <sys/stat.h>

static char *folder_of_notes(void) { return g_build_filename(g_get_user_runtime_dir(), "orvek-chosen-files", NULL); }

static char *note_on(const char *path) {
  g_autofree char *folder = folder_of_notes(), *name = g_compute_checksum_for_string(G_CHECKSUM_SHA256, path, -1);
  return g_build_filename(folder, name, NULL);
}

static char *state_of(const char *path) {
  struct stat now;
  if (stat(path, &now) != 0) return NULL;
  return g_strdup_printf("%lld %lld", (long long)now.st_mtime, (long long)now.st_size);
}

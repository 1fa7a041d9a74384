// The engine would let a page send all that is written to a file after it was chosen. So the window process gives the page a link of
// its own, with a note beside it, and the network process, which reads the files, looks there. The note is a link too. Its target is
// no path, but says how the file was: such a thing is there whole or not at all.
#include <gio/gio.h>
#include <sys/stat.h>

static char *note_on(const char *link) {
  g_autofree char *folder = g_path_get_dirname(link);
  return g_strconcat(folder, ".as-chosen", NULL);
}

static char *state_of(const char *link) {
  struct stat now;
  if (stat(link, &now) != 0) return g_strdup("gone");
  return g_strdup_printf("%lld %lld", (long long)now.st_mtime, (long long)now.st_size);
}

// Loaded into the window process. The engine hands each page process the folders that a sound service makes in /tmp. Anybody on
// this computer can make them first, as links: no page would open if one leads to where this person may not look, and a page
// process could write wherever else it leads.
#include "../redirect-calls.h"
#include <gio/gio.h>

#define HANDED_OVER "--bind-try\0"
#define SHARED_NAME HANDED_OVER "/tmp/sndio"

// Only the system can make names in this folder. A name that is not there is left out.
#define SAFE_FOLDER "/dev"

/** The engine writes into a file of its own what it hands over, each name after what is to be done with it. */
static ssize_t write_safe_names(int file, const void *data, size_t size) {
  ssize_t written = write(file, data, size);
  const char *start = data, *end = start + MAX(written, 0), *at = start;
  while ((at = memmem(at, end - at, SHARED_NAME, sizeof SHARED_NAME - 1))) {
    at += sizeof HANDED_OVER - 1;
    if (pwrite(file, SAFE_FOLDER, sizeof SAFE_FOLDER - 1, at - start) < 0) return -1;
  }
  return written;
}

static const MendedCall WRITING[] = {{"write", write_safe_names}};

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  if (!redirect_calls("libwebkit2gtk-4.1.so.0", WRITING, G_N_ELEMENTS(WRITING)))
    g_printerr("The engine is not one that is known. Other people on this computer may keep pages from opening.\n");
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

// Loaded into the engine's network process. A server that redirects one of its frames to a file of this computer gets nowhere,
// but the engine ends the process of the whole page for it, with all that the person has typed there.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <gio/gio.h>

#define FILE_SCHEME "file:"

// Looked up, not linked: the engine's other processes load this too, and have no need of the library.
static void *(*answered_headers_of)(GObject *message);
static const char *(*header_in)(void *headers, const char *name);
static void (*remove_header)(void *headers, const char *name);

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
  void *headers = answered_headers_of(g_value_get_object(values));
  const char *location = header_in(headers, "Location");
  if (location && leads_to_file(location)) remove_header(headers, "Location");
  return TRUE;
}

#define FIND(function, name) ((function = dlsym(RTLD_DEFAULT, name)) != NULL)

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  GType (*message)(void);
  if (!FIND(message, "soup_message_get_type") || !FIND(answered_headers_of, "soup_message_get_response_headers") ||
      !FIND(header_in, "soup_message_headers_get_one") || !FIND(remove_header, "soup_message_headers_remove"))
    return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_type_class_unref(g_type_class_ref(message()));
  g_signal_add_emission_hook(g_signal_lookup("got-headers", message()), 0, bar_way, NULL, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

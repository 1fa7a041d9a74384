// What the libraries of the window process begin with that need GTK.
#include <gio/gio.h>
#include <gtk/gtk.h>

/** Each library says here what it does. */
static void start(void);

/** Has the hook called at each such signal, whichever widget it comes from. */
static inline void watch_widgets(const char *signal, GSignalEmissionHook hook) {
  g_signal_add_emission_hook(g_signal_lookup(signal, GTK_TYPE_WIDGET), 0, hook, NULL, NULL);
}

static gboolean start_once(gpointer data) {
  start();
  return G_SOURCE_REMOVE;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  // GTK knows its signals only once it has started, which it does after this library is loaded.
  g_idle_add(start_once, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

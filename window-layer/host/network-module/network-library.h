// What the libraries in this folder begin with. Every process of the engine loads them, but they are of use only where the
// engine's library for the network is. So that isn't linked, and each of its functions is looked up when it is first called.
// One that is handed on by its name would be looked up at once, and all other processes would complain that it is missing.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <errno.h>
#include <libsoup/soup.h>
#include <string.h>

/** Each library says here what it watches. */
static void start(void);

/** Has the hook called at each such signal, whichever object of the kind it comes from. */
static inline void watch(GType kind, const char *signal, GSignalEmissionHook hook) {
  // A kind has no signals before its class has been asked for.
  g_type_class_unref(g_type_class_ref(kind));
  g_signal_add_emission_hook(g_signal_lookup(signal, kind), 0, hook, NULL, NULL);
}

/** Page processes have that library as well. */
static inline gboolean is_network_process(void) {
  return strcmp(program_invocation_short_name, "WebKitNetworkProcess") == 0;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  if (!dlsym(RTLD_DEFAULT, "soup_session_get_type")) return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  start();
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

// Loaded into the engine's network process. The engine keeps the passwords that people have typed for sites there, sends them
// along by itself, and has no way to forget them. So the process ends at a sign that the window process gives it, and the
// engine starts another one.
#include <dlfcn.h>
#include <gio/gio.h>
#include <stdlib.h>
#include <string.h>

static const char *(*name_of)(void *cookie);

// No site can set a cookie of this name, since its name would end at the semicolon. See `passwords.ts`.
static gboolean heed_sign(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  void *added = g_value_get_boxed(values + 2);
  if (added && strcmp(name_of(added), "forget;passwords") == 0) _Exit(0);
  return TRUE;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Looked up, not linked: the engine's other processes load this too, and have no need of the library.
  GType (*cookie_jar)(void) = dlsym(RTLD_DEFAULT, "soup_cookie_jar_get_type");
  name_of = dlsym(RTLD_DEFAULT, "soup_cookie_get_name");
  if (!cookie_jar || !name_of) return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_type_class_unref(g_type_class_ref(cookie_jar()));
  g_signal_add_emission_hook(g_signal_lookup("changed", cookie_jar()), 0, heed_sign, NULL, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

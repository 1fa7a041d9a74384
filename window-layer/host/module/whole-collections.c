// Loaded into the window process. Its script engine collects garbage in steps, and GJS drops every callback that comes
// between two of them: the next line from the desktop process, a key, or the question whether a page may navigate, which
// WebKit then takes for allowed. So each collection must be done in one go.
#include <dlfcn.h>
#include <gio/gio.h>

// The engine's parameter JSGC_INCREMENTAL_GC_ENABLED. Scripts cannot reach it, and its headers are in no package that
// the build needs otherwise.
#define COLLECTS_IN_STEPS 5

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  void *(*current_context)(void) = dlsym(RTLD_DEFAULT, "gjs_context_get_current");
  void *(*engine_of)(void *context) = dlsym(RTLD_DEFAULT, "gjs_context_get_native_context");
  void (*set_parameter)(void *engine, int parameter, guint32 value) =
      dlsym(RTLD_DEFAULT, "_Z17JS_SetGCParameterP9JSContext12JSGCParamKeyj");
  if (current_context && engine_of && set_parameter) set_parameter(engine_of(current_context()), COLLECTS_IN_STEPS, 0);
  else g_printerr("The script engine is not one that is known. Windows may freeze while it collects garbage.\n");
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

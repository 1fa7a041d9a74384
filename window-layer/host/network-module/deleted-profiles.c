// Loaded into the engine's network process. For its makers, that watches a file beside each cache, and goes on when the cache is
// gone. Where the folder of a profile is deleted right then, the process crashes.
#include "../redirect-calls.h"
#include "network-library.h"

static GFileMonitor *watch_nothing(GFile *file, GFileMonitorFlags flags, GCancellable *cancellable, GError **error) {
  // The engine needs something to listen to. This never changes.
  g_autoptr(GFile) still = g_file_new_for_path("/proc/version");
  return g_file_monitor_file(still, flags, cancellable, error);
}

static const MendedCall WATCHING[] = {{"g_file_monitor_file", watch_nothing}};

static void start(void) {
  if (is_network_process())
    redirect_calls(WATCHING, G_N_ELEMENTS(WATCHING), "Pages may stop loading when a profile is deleted.");
}

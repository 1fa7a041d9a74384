// Loaded into the engine's network process. A connection whose network falls silent tries again ever more rarely: after a
// silence of one minute, the next time may be most of another minute away. New requests to the same server join it under
// HTTP/2, and their pages would stay blank for as long. So a connection is given up early, and the next request makes a new one.
#include "network-library.h"
#include <netinet/in.h>
#include <netinet/tcp.h>

// As long as a page may take to respond.
#define MOST_SILENCE_MS 15000

static gboolean limit_silence(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  if (g_value_get_enum(values + 1) != G_SOCKET_CLIENT_CONNECTING) return TRUE;
  GSocket *socket = g_socket_connection_get_socket(g_value_get_object(values + 3));
  // Sockets within this computer, as to the desktop's services, don't know this option, which does no harm.
  g_socket_set_option(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, MOST_SILENCE_MS, NULL);
  return TRUE;
}

static void start(void) { watch(G_TYPE_SOCKET_CLIENT, "event", limit_silence); }

// Loaded into the engine's network process. Its library has one question for all proxies that want a password, and never asks it
// again once it was cancelled, be it only because the person went to another page. Nothing would load until the process ends.
// So the library isn't told of that, and only the waiting for an answer ends.
#include "../redirect-calls.h"
#include "network-library.h"
#include <errno.h>

// The messages that wait for the answer to a question. One that asks for a tunnel was sent for another, and the engine knows
// only that.
#define WAITING "left-questions-waiting"
#define SENT_FOR "left-questions-sent-for"
/** On a question that was left a moment ago. */
#define IS_LEFT "left-questions-is-left"

/** The last that a proxy has refused. The library asks the person while it tells of that. */
static SoupMessage *refused;

static gboolean note_refused(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessage *message = g_value_get_object(values);
  if (soup_message_get_status(message) == 407) refused = message;
  return TRUE;
}

static void forget_all(GPtrArray *waiting) { g_ptr_array_set_size(waiting, 0); }

static gboolean note_waiting(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GObject *question = g_value_get_object(values + 1);
  if (!soup_auth_is_for_proxy(SOUP_AUTH(question))) return TRUE;
  GPtrArray *waiting = g_object_get_data(question, WAITING);
  if (!waiting) {
    waiting = g_ptr_array_new_with_free_func(g_object_unref);
    g_object_set_data_full(question, WAITING, waiting, (GDestroyNotify)g_ptr_array_unref);
    g_signal_connect_swapped(question, "notify::is-authenticated", G_CALLBACK(forget_all), waiting);
  }
  g_ptr_array_add(waiting, g_object_ref(refused));
  if (refused != g_value_get_object(values))
    g_object_set_data_full(G_OBJECT(refused), SENT_FOR, g_value_dup_object(values), g_object_unref);
  return TRUE;
}

/** Whether the engine no longer listens for questions about it. */
static gboolean is_given_up(gpointer message) {
  gpointer sent_for = g_object_get_data(message, SENT_FOR);
  guint asking = g_signal_lookup("authenticate", SOUP_TYPE_MESSAGE);
  return !g_signal_has_handler_pending(sent_for ? sent_for : message, asking, 0, TRUE);
}

/** Ends the waiting of those that the engine has given up, or of all, and says whether there were any. */
static gboolean release(gpointer question, gboolean all) {
  GPtrArray *waiting = g_object_get_data(question, WAITING);
  guint before = waiting->len;
  for (guint i = before; i-- > 0;)
    if (all || is_given_up(waiting->pdata[i])) g_ptr_array_remove_index(waiting, i);
  GSignalMatchType by_data = G_SIGNAL_MATCH_DATA;
  for (guint i = 0; i < waiting->len; i++)
    g_signal_handlers_block_matched(question, by_data, 0, 0, NULL, NULL, waiting->pdata[i]);
  g_object_notify(question, "is-cancelled");
  for (guint i = 0; i < waiting->len; i++)
    g_signal_handlers_unblock_matched(question, by_data, 0, 0, NULL, NULL, waiting->pdata[i]);
  return waiting->len < before;
}

static gboolean end_waiting(gpointer question) {
  g_object_set_data(question, IS_LEFT, NULL);
  // Where the engine still wants to hear of all, the person has refused to answer.
  if (!release(question, FALSE)) release(question, TRUE);
  return G_SOURCE_REMOVE;
}

static void leave_question(SoupAuth *question) {
  if (!soup_auth_is_for_proxy(question)) return soup_auth_cancel(question);
  if (g_object_get_data(G_OBJECT(question), IS_LEFT)) return;
  release(question, FALSE);
  g_object_set_data(G_OBJECT(question), IS_LEFT, question);
  // Whatever the engine gives up now, it does so right after this.
  g_idle_add_full(G_PRIORITY_DEFAULT, end_waiting, g_object_ref(question), g_object_unref);
}

static const MendedCall LEAVING[] = {{"soup_auth_cancel", leave_question}};

static void start(void) {
  if (strcmp(program_invocation_short_name, "WebKitNetworkProcess") != 0) return;
  watch(SOUP_TYPE_MESSAGE, "got-headers", note_refused);
  watch(SOUP_TYPE_MESSAGE, "authenticate", note_waiting);
  redirect_calls("libwebkit2gtk-4.1.so.0", LEAVING, G_N_ELEMENTS(LEAVING));
}

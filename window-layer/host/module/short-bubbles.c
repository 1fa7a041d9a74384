// Loaded into the window process. A page writes the bubble that says what is wrong with a field, and shows it whenever it
// likes. All windows stand still while a text of millions of letters is laid out, and the engine lets no script look at the
// bubble before that. So each text is cut when it comes into one.
#include <gio/gio.h>
#include "end-page.h"

#define MOST_LETTERS 1000

// Only to take in more holds up all windows.
#define MOST_BYTES_FROM_PAGE 200000

static gboolean cut_long_text(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GtkWidget *widget = g_value_get_object(values), *bubble = gtk_widget_get_parent(widget);
  if (!GTK_IS_LABEL(widget) || !GTK_IS_POPOVER(bubble)) return TRUE;
  // Some letters are as wide as a line. Without a blank, a few hundred of them are wider than any display, which ends all windows.
  gtk_label_set_line_wrap_mode(GTK_LABEL(widget), PANGO_WRAP_WORD_CHAR);
  const char *text = gtk_label_get_text(GTK_LABEL(widget)), *end = text;
  if (strlen(text) > MOST_BYTES_FROM_PAGE) end_page_soon(gtk_popover_get_relative_to(GTK_POPOVER(bubble)));
  for (int letters = 0; *end && letters < MOST_LETTERS; letters++) end = g_utf8_next_char(end);
  if (!*end) return TRUE;
  g_autofree char *shown = g_strdup_printf("%.*s…", (int)(end - text), text);
  gtk_label_set_text(GTK_LABEL(widget), shown);
  return TRUE;
}

// GTK knows its signals only once it has started, which it does after this library is loaded.
static gboolean watch_labels(gpointer data) {
  g_signal_add_emission_hook(g_signal_lookup("parent-set", GTK_TYPE_WIDGET), 0, cut_long_text, NULL, NULL);
  return G_SOURCE_REMOVE;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_idle_add(watch_labels, NULL);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

// Loaded into the window process. A page writes the bubble that says what is wrong with a field, and shows it whenever it
// likes. All windows stand still while a text of millions of letters is laid out, and the engine lets no script look at the
// bubble before that. So each text is cut when it comes into one.
#include "end-page.h"
#include "widget-library.h"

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

static void start(void) { watch_widgets("parent-set", cut_long_text); }

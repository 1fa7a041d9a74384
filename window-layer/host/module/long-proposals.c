// Loaded into the window process, which makes the list of words that a page proposes for a field.
#include "../redirect-calls.h"
#include "window-library.h"

// All windows stand still while the list is made. This is room for some 10,000 words.
#define BYTES_OF_ROW 100
#define MOST_BYTES 1000000

// The engine makes an open list anew for each word that its page adds or takes out, and for a thousand words that would take a
// quarter of a minute. Lists have only their first words when so much was listed lately.
#define MOST_BYTES_LATELY 5000000
#define LATELY (10 * G_TIME_SPAN_SECOND)
#define FIRST_WORDS 10

// Each row comes with its word, right after this.
static void add_proposal(GtkListStore *list, GtkTreeIter *row) {}

static void write_proposal(GtkListStore *list, GtkTreeIter *row, int column, ...) {
  static size_t bytes, bytes_lately;
  static gint64 counting_since;
  va_list values;
  va_start(values, column);
  const char *word = va_arg(values, const char *);
  va_end(values);
  int listed = gtk_tree_model_iter_n_children(GTK_TREE_MODEL(list), NULL);
  if (listed == 0) bytes = 0;
  gint64 now = g_get_monotonic_time();
  if (now - counting_since > LATELY) {
    counting_since = now;
    bytes_lately = 0;
  }
  if (listed >= FIRST_WORDS && bytes_lately > MOST_BYTES_LATELY) return;
  size_t size = BYTES_OF_ROW + strlen(word);
  bytes += size;
  if (bytes > MOST_BYTES) return;
  bytes_lately += size;
  gtk_list_store_insert_with_values(list, NULL, -1, column, word, -1);
}

static const MendedCall PROPOSING[] = {
  {"gtk_list_store_append", add_proposal},
  {"gtk_list_store_set", write_proposal},
};

static void start(void) {
  redirect_calls(PROPOSING, G_N_ELEMENTS(PROPOSING), "All windows may stand still while a page proposes thousands of words.");
}

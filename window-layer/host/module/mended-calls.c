// Loaded into the window process. Where the engine calls another library and no signal comes in between, a few of its calls are
// led here first.
#include "../may-be-pasted.h"
#include "../redirect-calls.h"
#include <gtk/gtk.h>
#include "end-page.h"
#include "loaded-sites.h"
#include "unseen-text.h"

// Nobody can make a picture that is wider or higher than 32,767 pixels. When somebody drags a thing of that size, the engine
// would move the missing picture, and crash with all windows.
static void move_picture(cairo_surface_t *picture, double x, double y) {
  if (picture) cairo_surface_set_device_offset(picture, x, y);
}

// Long enough for a busy page to answer to it.
#define IN_USE_FOR (2 * G_TIME_SPAN_SECOND)

#define USED_AT "used-at"

static GtkWidget *used_window;
static gint64 selected_elsewhere_at;
static gboolean is_middle_press;

static gboolean note_use(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  const GdkEvent *event = g_value_get_boxed(values + 1);
  GdkModifierType held = 0;
  gdk_event_get_state(event, &held);
  if (event->type == GDK_KEY_PRESS || event->type == GDK_BUTTON_PRESS || held & GDK_BUTTON1_MASK) {
    GtkWidget *window = gtk_widget_get_toplevel(g_value_get_object(values));
    // A menu is a window of its own, and acts in the one that was used before it.
    if (GTK_IS_WINDOW(window) && gtk_window_get_window_type(GTK_WINDOW(window)) == GTK_WINDOW_TOPLEVEL)
      g_set_weak_pointer(&used_window, window);
    if (used_window) g_object_set_data(G_OBJECT(used_window), USED_AT, GSIZE_TO_POINTER(g_get_monotonic_time()));
  }
  if (event->type == GDK_KEY_PRESS || event->type == GDK_BUTTON_PRESS)
    is_middle_press = event->type == GDK_BUTTON_PRESS && event->button.button == GDK_BUTTON_MIDDLE;
  return TRUE;
}

// The person has selected something in another program. Until then, what they have selected in a busy page may come late.
static void note_selection(GtkClipboard *selection, const GdkEventOwnerChange *event, gpointer data) {
  if (event->owner && gdk_window_get_window_type(event->owner) == GDK_WINDOW_FOREIGN)
    selected_elsewhere_at = g_get_monotonic_time();
}

static gboolean is_in_use(GtkWidget *page) {
  gint64 used_at = GPOINTER_TO_SIZE(g_object_get_data(G_OBJECT(gtk_widget_get_toplevel(page)), USED_AT));
  return used_at > selected_elsewhere_at && g_get_monotonic_time() - used_at <= IN_USE_FOR;
}

// No offer says whose it is. So none is taken while one may come that a page makes by itself.
static GHashTable *pages_that_select;

static void forget_selecting(GtkWidget *page) {
  if (g_hash_table_remove(pages_that_select, page)) g_signal_handlers_disconnect_by_func(page, forget_selecting, NULL);
}

static gboolean note_selecting(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GtkWidget *page = g_value_get_object(values);
  WebKitUserMessage *message = g_value_get_object(values + 1);
  const char *name = webkit_user_message_get_name(message);
  gboolean is_offer = g_str_equal(name, MAY_BE_PASTED);
  if (is_offer || g_str_equal(name, IS_OFFERED)) forget_selecting(page);
  if (!is_offer || (g_variant_get_boolean(webkit_user_message_get_parameters(message)) && is_in_use(page))) return TRUE;
  g_hash_table_add(pages_that_select, page);
  g_signal_connect(page, "destroy", G_CALLBACK(forget_selecting), NULL);
  g_signal_connect(page, "web-process-terminated", G_CALLBACK(forget_selecting), NULL);
  return TRUE;
}

// GTK knows its signals only once it has started, which it does after this library is loaded.
static gboolean watch_use(gpointer data) {
  g_signal_add_emission_hook(g_signal_lookup("event", GTK_TYPE_WIDGET), 0, note_use, NULL, NULL);
  g_signal_connect(gtk_clipboard_get(GDK_SELECTION_PRIMARY), "owner-change", G_CALLBACK(note_selection), NULL);
  watch_loads();
  pages_that_select = g_hash_table_new(NULL, NULL);
  g_signal_add_emission_hook(g_signal_lookup("user-message-received", WEBKIT_TYPE_WEB_VIEW), 0, note_selecting, NULL, NULL);
  return G_SOURCE_REMOVE;
}

// What is selected in a page is what a press of the middle button inserts, in any program. A page can select by itself, also from
// behind, and would put its own words in the place of those that the person has selected elsewhere.
static gboolean offer(GtkClipboard *clipboard, const GtkTargetEntry *targets, guint count, GtkClipboardGetFunc get,
                      GtkClipboardClearFunc clear, gpointer data) {
  gboolean is_selection = clipboard == gtk_clipboard_get(GDK_SELECTION_PRIMARY);
  if (is_selection && g_hash_table_size(pages_that_select) > 0) return FALSE;
  return gtk_clipboard_set_with_data(clipboard, targets, count, get, clear, data);
}

static gboolean names_file(const guchar *addresses, int length) {
  if (!addresses || length <= 0) return FALSE;
  char *text = g_strndup((const char *)addresses, length), **lines = g_uri_list_extract_uris(text);
  gboolean found = FALSE;
  for (char **line = lines; *line; line++) found |= g_ascii_strncasecmp(*line, "file:", 5) == 0;
  g_strfreev(lines);
  g_free(text);
  return found;
}

// Letters that no font draws can say what nobody would tell whoever gets a text, or ask a model for something in the person's
// name. So none goes out of a page or comes into one, whether it is copied, selected or dragged.

/** What a page hands out, to be freed. It can write half a letter, with which the whole would be no text. */
static char *text_to_hand_out(const char *written, int length) {
  char *text = g_utf8_make_valid(written, length), *seen = without_unseen_text(text);
  if (!seen) return text;
  g_free(text);
  return seen;
}

static gboolean hand_out_text(GtkSelectionData *taken, const char *written, int length) {
  char *text = text_to_hand_out(written, length);
  gboolean is_set = gtk_selection_data_set_text(taken, text, -1);
  g_free(text);
  return is_set;
}

static gboolean is_markup(GdkAtom kind) { return kind == gdk_atom_intern("text/html", FALSE); }

// A page may also say that what somebody drags or copies there is a file of this computer. Wherever it then lands, that file
// arrives: in a field of the same page, or in a letter that is written in another program.
static void hand_out(GtkSelectionData *taken, GdkAtom kind, int bits, const guchar *data, int length) {
  gboolean is_address = kind == gdk_atom_intern("text/uri-list", FALSE) || kind == gdk_atom_intern("_NETSCAPE_URL", FALSE);
  if (is_address && names_file(data, length)) length = 0;
  if (!is_markup(kind) || length <= 0) return gtk_selection_data_set(taken, kind, bits, data, length);
  char *seen = text_to_hand_out((const char *)data, length), *markup = markup_of_loaded_sites(seen);
  gtk_selection_data_set(taken, kind, bits, (guchar *)markup, markup ? strlen(markup) : 0);
  g_free(markup);
  g_free(seen);
}

static guchar *take_text(const GtkSelectionData *given) {
  guchar *text = gtk_selection_data_get_text(given);
  char *seen = without_unseen_text((char *)text);
  if (!seen) return text;
  g_free(text);
  return (guchar *)seen;
}

// A press of the middle button pastes what is selected, and the engine then lets the page read what was copied last instead. That
// may be a password, and the button is pressed on links too.
static GtkClipboard *meant_by_press(GtkClipboard *clipboard) {
  return is_middle_press ? gtk_clipboard_get(GDK_SELECTION_PRIMARY) : clipboard;
}

static void request_contents(GtkClipboard *clipboard, GdkAtom kind, GtkClipboardReceivedFunc receive, gpointer data) {
  gtk_clipboard_request_contents(meant_by_press(clipboard), kind, receive, data);
}

typedef struct { GtkClipboardTextReceivedFunc receive; gpointer data; } TextRequest;

static void receive_text(GtkClipboard *clipboard, const char *text, gpointer data) {
  TextRequest *request = data;
  char *seen = without_unseen_text(text);
  request->receive(clipboard, seen ? seen : text, request->data);
  g_free(seen);
  g_free(request);
}

static void request_text(GtkClipboard *clipboard, GtkClipboardTextReceivedFunc receive, gpointer data) {
  TextRequest *request = g_new(TextRequest, 1);
  *request = (TextRequest){receive, data};
  gtk_clipboard_request_text(meant_by_press(clipboard), receive_text, request);
}

// The engine judges a cursor by the size at which the page would show it, and takes its whole picture. A display needs seconds for
// one of millions of pixels, and all windows stand still meanwhile. No screen is so dense that it has a use for more than these.
#define LARGEST_CURSOR 512
// Only to take in a larger one holds up all windows.
#define LARGEST_CURSOR_FROM_PAGE 1024

static GtkWidget *page_with_cursor;

// The engine asks for the cursor that a page has right before it makes the next one. Only here is it known whose that is.
static GdkCursor *cursor_of(GdkWindow *window) {
  gpointer page = NULL;
  gdk_window_get_user_data(window, &page);
  g_set_weak_pointer(&page_with_cursor, page);
  return gdk_window_get_cursor(window);
}

static GdkCursor *make_cursor(GdkDisplay *display, GdkPixbuf *picture, int x, int y) {
  int size = picture ? MAX(gdk_pixbuf_get_width(picture), gdk_pixbuf_get_height(picture)) : 0;
  if (size > LARGEST_CURSOR_FROM_PAGE) end_page_soon(page_with_cursor);
  if (size == 0 || size > LARGEST_CURSOR) return gdk_cursor_new_for_display(display, GDK_LEFT_PTR);
  return gdk_cursor_new_from_pixbuf(display, picture, x, y);
}

#define MOST_LETTERS_SHOWN 200

// The engine lists the words that a page proposes while somebody types, and a page can type by itself. The list would be as wide as
// the widest word, and a display that can't do that ends all windows.
static int add_column_of_proposals(GtkTreeView *list, int place, const char *title, GtkCellRenderer *cell, ...) {
  g_object_set(cell, "ellipsize", PANGO_ELLIPSIZE_END, "width-chars", MOST_LETTERS_SHOWN, NULL);
  return gtk_tree_view_insert_column_with_attributes(list, place, title, cell, "text", 0, NULL);
}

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
  // The engine takes out all other signs that begin a line. A row of thousands would be higher than any display.
  if (bytes > MOST_BYTES || strstr(word, "\u2028") || strstr(word, "\u2029")) return;
  bytes_lately += size;
  gtk_list_store_insert_with_values(list, NULL, -1, column, word, -1);
}

static const MendedCall MENDED[] = {
  {"gdk_cursor_new_from_pixbuf", make_cursor},
  {"gdk_window_get_cursor", cursor_of},
  {"cairo_surface_set_device_offset", move_picture},
  {"gtk_clipboard_set_with_data", offer},
  {"gtk_selection_data_set", hand_out},
  {"gtk_selection_data_set_text", hand_out_text},
  {"gtk_selection_data_get_text", take_text},
  {"gtk_clipboard_request_contents", request_contents},
  {"gtk_clipboard_request_text", request_text},
  {"gtk_tree_view_insert_column_with_attributes", add_column_of_proposals},
  {"gtk_list_store_append", add_proposal},
  {"gtk_list_store_set", write_proposal},
};

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  g_idle_add(watch_use, NULL);
  if (!redirect_calls("libwebkit2gtk-4.1.so.0", MENDED, G_N_ELEMENTS(MENDED)))
    g_printerr("The engine is not one that is known. Windows may crash when something very large is dragged or proposed.\n");
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

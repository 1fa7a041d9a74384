// Loaded into the window process. A page that somebody gives a file gets a link that is made for it alone. So what is chosen later,
// there or elsewhere, changes nothing in what that page may read and send.
#include "../redirect-calls.h"
#include "../chosen-files.h"
#include <errno.h>
#include <ftw.h>
#include <signal.h>
#include <webkit2/webkit2.h>
#include "widget-library.h"

/** In the run folder, with the process whose links they are. */
#define FOLDER_OF_LINKS "orvek-chosen-files-%d-"

/** It goes with all that is in it when this process ends. */
static char *folder_of_links;

static int remove_one(const char *path, const struct stat *state, int kind, struct FTW *place) { return remove(path); }

static void remove_links(void) { nftw(folder_of_links, remove_one, 8, FTW_DEPTH | FTW_PHYS); }

/** A process that dies leaves its links, and they tell which files somebody has chosen. */
static void remove_links_of_the_dead(void) {
  const char *run_folder = g_get_user_runtime_dir();
  g_autoptr(GDir) run = g_dir_open(run_folder, 0, NULL);
  for (const char *name; run && (name = g_dir_read_name(run));) {
    int process;
    if (sscanf(name, FOLDER_OF_LINKS, &process) != 1 || kill(process, 0) == 0) continue;
    g_autofree char *left = g_build_filename(run_folder, name, NULL);
    nftw(left, remove_one, 8, FTW_DEPTH | FTW_PHYS);
  }
}

static char *place_for_link(const char *path) {
  static guint links;
  if (!folder_of_links) {
    g_autofree char *name = g_strdup_printf(FOLDER_OF_LINKS "XXXXXX", getpid());
    folder_of_links = g_build_filename(g_get_user_runtime_dir(), name, NULL);
    if (g_mkdtemp(folder_of_links)) atexit(remove_links);
  }
  g_autofree char *name = g_path_get_basename(path), *folder = g_strdup_printf("%u", ++links);
  return g_build_filename(folder_of_links, folder, name, NULL);
}

static void write_note(GTask *task, gpointer source, gpointer link, GCancellable *cancellable) {
  g_autofree char *note = note_on(link), *state = state_of(link);
  if (symlink(state, note) != 0)
    g_printerr("A page may send what is written to a file after it was chosen: %s\n", g_strerror(errno));
}

static void make_link(const char *link, const char *path) {
  g_autofree char *folder = g_path_get_dirname(link);
  if (mkdir(folder, 0700) != 0 || symlink(path, link) != 0)
    g_printerr("A page doesn't get the file that was chosen: %s\n", g_strerror(errno));
  // The file may lie on a computer that doesn't answer, and no window is to wait for that. Meanwhile there is no note.
  g_autoptr(GTask) task = g_task_new(NULL, NULL, NULL, NULL);
  g_task_set_task_data(task, g_strdup(link), g_free);
  g_task_run_in_thread(task, write_note);
}

static void choose_files(WebKitFileChooserRequest *request, const char *const *paths) {
  g_auto(GStrv) links = g_strdupv((char **)paths);
  for (char **link = links; *link; link++, paths++) {
    g_free(*link);
    *link = place_for_link(*paths);
    make_link(*link, *paths);
  }
  webkit_file_chooser_request_select_files(request, (const char *const *)links);
}

/** The chooser begins at the file that the page has already. */
static gboolean begin_at(GtkFileChooser *chooser, GFile *link, GError **error) {
  g_autofree char *path = g_file_read_link(g_file_peek_path(link), NULL);
  g_autoptr(GFile) file = g_file_new_for_path(path ? path : g_file_peek_path(link));
  return gtk_file_chooser_set_file(chooser, file, error);
}

/** The files that are being dragged over a page, each after its link, which is there only once they are dropped. */
static GPtrArray *dragged;

// The engine hands to the page what it reads here.
static const guchar *read_dragged(const GtkSelectionData *taken, int *length) {
  gboolean is_copied = gtk_selection_data_get_selection(taken) == GDK_SELECTION_CLIPBOARD;
  g_auto(GStrv) addresses = is_copied ? NULL : gtk_selection_data_get_uris(taken);
  if (!addresses) return gtk_selection_data_get_data_with_length(taken, length);
  g_ptr_array_set_size(dragged, 0);
  static GString *lines;
  if (!lines) lines = g_string_new(NULL);
  g_string_truncate(lines, 0);
  for (char **address = addresses; *address; address++) {
    char *path = g_filename_from_uri(*address, NULL, NULL);
    if (!path) {
      g_string_append_printf(lines, "%s\r\n", *address);
      continue;
    }
    // A field takes the first address as a text, which is to be that of the file. With a tab in it, it still is one for the engine,
    // but names no file.
    if (lines->len == 0) g_string_append_printf(lines, "file:\t%s\r\n", *address + strlen("file:"));
    char *link = place_for_link(path);
    g_autofree char *address_of_link = g_filename_to_uri(link, NULL, NULL);
    g_string_append_printf(lines, "%s\r\n", address_of_link);
    g_ptr_array_add(dragged, link);
    g_ptr_array_add(dragged, path);
  }
  *length = lines->len;
  return (guchar *)lines->str;
}

static gboolean link_dropped(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  for (guint i = 0; i < dragged->len; i += 2) make_link(dragged->pdata[i], dragged->pdata[i + 1]);
  g_ptr_array_set_size(dragged, 0);
  return TRUE;
}

static const MendedCall CHOOSING[] = {
  {"webkit_file_chooser_request_select_files", choose_files},
  {"gtk_file_chooser_set_file", begin_at},
  {"gtk_selection_data_get_data_with_length", read_dragged},
};

static void start(void) {
  remove_links_of_the_dead();
  dragged = g_ptr_array_new_with_free_func(g_free);
  watch_widgets("drag-drop", link_dropped);
  if (!redirect_calls("libwebkit2gtk-4.1.so.0", CHOOSING, G_N_ELEMENTS(CHOOSING)))
    g_printerr("The engine is not one that is known. Pages may send what is written to a file after it was chosen.\n");
}

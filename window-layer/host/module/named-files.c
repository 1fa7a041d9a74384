// Loaded into the window process. A page can say that what somebody drags or copies there is a file of this computer. Wherever it then
// lands, that file arrives: in a field of the same page, or in a letter that is written in another program.
#include "../redirect-calls.h"
#include "window-library.h"

static gboolean names_file(const guchar *addresses, int length) {
  if (!addresses || length <= 0) return FALSE;
  char *text = g_strndup((const char *)addresses, length), **lines = g_uri_list_extract_uris(text);
  gboolean found = FALSE;
  for (char **line = lines; *line; line++) found |= g_ascii_strncasecmp(*line, "file:", 5) == 0;
  g_strfreev(lines);
  g_free(text);
  return found;
}

static void hand_out(GtkSelectionData *taken, GdkAtom kind, int bits, const guchar *data, int length) {
  gboolean is_address = kind == gdk_atom_intern("text/uri-list", FALSE) || kind == gdk_atom_intern("_NETSCAPE_URL", FALSE);
  gtk_selection_data_set(taken, kind, bits, data, is_address && names_file(data, length) ? 0 : length);
}

static const MendedCall HANDING_OUT[] = {{"gtk_selection_data_set", hand_out}};

static void start(void) {
  redirect_calls(HANDING_OUT, G_N_ELEMENTS(HANDING_OUT), "A page may hand out files of this computer that it names.");
}

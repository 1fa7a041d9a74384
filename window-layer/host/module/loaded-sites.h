// What somebody copies, selects or drags in a page has the program that gets it load pictures, and their addresses can tell what the
// page knows. Only pages know which of them wait for a press, or are kept out. So markup leaves a page without all that would be
// loaded from sites from which no page has loaded anything.
#include <webkit2/webkit2.h>

// With its port, or else an address that not all programs read alike. Before "//" in a picture's own data stands a letter.
#define SITE "(?i)(?:https?:|(?<![\\w+/=:]))[/\\\\]{2}([^/\\\\?#\"'&\\s)]+)|https?:"
#define SPACE " \\t\\n\\f\\r"
// The engine writes all attributes like this, and spells out the quotes in them. The name of one may begin with "=".
#define TAG "<[a-z][^" SPACE "/>]*+(?:[" SPACE "]++=?+[^" SPACE "=>]*+(?:=\"[^\"]*+\")?+)*+/?>"
// A page can have its styles shown, and they are then copied as words are.
#define STYLES "<style[" SPACE ">](?s:.*?)</style>"
#define LOADING "\\s(src|srcset|poster|background|data|href|xlink:href|style|srcdoc|title)=\"([^\"]*)\""
// Our own pages lie on this computer. Their addresses name its folders, and what the person has looked for. Of a link within such a
// page, its place there is left.
#define OWN_PAGE "orvek-own:[^\"#]*+"

static GRegex *site, *tag, *loading, *own_page;
static GHashTable *loaded_sites;

static gboolean note_load(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GMatchInfo *found;
  const char *address = webkit_uri_request_get_uri(g_value_get_object(values + 2));
  if (g_regex_match(site, address, G_REGEX_MATCH_ANCHORED, &found)) g_hash_table_add(loaded_sites, g_match_info_fetch(found, 1));
  g_match_info_free(found);
  return TRUE;
}

static void watch_loads(void) {
  site = g_regex_new(SITE, G_REGEX_OPTIMIZE, 0, NULL);
  tag = g_regex_new(STYLES "|" TAG, G_REGEX_OPTIMIZE | G_REGEX_CASELESS, 0, NULL);
  loading = g_regex_new(LOADING, G_REGEX_OPTIMIZE | G_REGEX_CASELESS, 0, NULL);
  own_page = g_regex_new(OWN_PAGE, G_REGEX_OPTIMIZE, 0, NULL);
  loaded_sites = g_hash_table_new_full(g_str_hash, g_str_equal, g_free, NULL);
  // Drawings name it, and load nothing from there.
  g_hash_table_add(loaded_sites, g_strdup("www.w3.org"));
  g_type_class_ref(WEBKIT_TYPE_WEB_VIEW);
  g_signal_add_emission_hook(g_signal_lookup("resource-load-started", WEBKIT_TYPE_WEB_VIEW), 0, note_load, NULL, NULL);
}

static gboolean is_loaded(const char *value) {
  GMatchInfo *found;
  gboolean all = TRUE;
  for (g_regex_match(site, value, 0, &found); all && g_match_info_matches(found); g_match_info_next(found, NULL)) {
    char *name = g_match_info_fetch(found, 1);
    all = name && g_hash_table_contains(loaded_sites, name);
    g_free(name);
  }
  g_match_info_free(found);
  return all;
}

static gboolean is_one(const char *tag, const char *beginning) {
  return g_ascii_strncasecmp(tag, beginning, strlen(beginning)) == 0;
}

static gboolean write_attribute(const GMatchInfo *found, GString *written, gpointer tag) {
  char *whole = g_match_info_fetch(found, 0), *name = g_match_info_fetch(found, 1), *value = g_match_info_fetch(found, 2);
  char *kept = g_regex_replace_literal(own_page, whole, -1, 0, "", 0, NULL);
  gboolean leads = g_ascii_strcasecmp(name, "href") == 0 && (is_one(tag, "<a ") || is_one(tag, "<area "));
  // Only whoever rests on a short word sees what it stands for.
  gboolean explains = g_ascii_strcasecmp(name, "title") == 0;
  if (explains ? !is_one(tag, "<abbr ") : leads || is_loaded(value)) g_string_append(written, kept);
  g_free(kept);
  g_free(whole);
  g_free(name);
  g_free(value);
  return FALSE;
}

static gboolean write_tag(const GMatchInfo *found, GString *written, gpointer data) {
  char *whole = g_match_info_fetch(found, 0);
  gboolean is_style = g_str_has_suffix(whole, "</style>");
  char *kept = is_style ? NULL : g_regex_replace_eval(loading, whole, -1, 0, 0, write_attribute, whole, NULL);
  if (kept) g_string_append(written, kept);
  g_free(kept);
  g_free(whole);
  return FALSE;
}

/** The markup as it may leave a page, to be freed. */
static char *markup_of_loaded_sites(const char *markup) {
  return g_regex_replace_eval(tag, markup, -1, 0, 0, write_tag, NULL, NULL);
}

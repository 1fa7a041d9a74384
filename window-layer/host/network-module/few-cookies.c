// Loaded into the engine's network process. Its library keeps all cookies that anybody sets. At each new one it looks through
// all others of the site, and at each start through every pair of them. A few pictures could bring so many that nothing in
// their profile would ever load again.
#include "network-library.h"

// As in the most common browser, so no site relies on more.
#define MOST_OF_A_SITE 180
#define MOST_AT_ONCE 100

// By site, how many a jar has taken since somebody last looked for a surplus.
#define ADDED "few-cookies-added"

static void count_cookie_line(const char *name, const char *value, gpointer lines) {
  if (g_ascii_strcasecmp(name, "Set-Cookie") == 0) ++*(int *)lines;
}

static gboolean refuse_flood(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupMessageHeaders *headers = soup_message_get_response_headers(g_value_get_object(values));
  int lines = 0;
  soup_message_headers_foreach(headers, count_cookie_line, &lines);
  if (lines > MOST_AT_ONCE) soup_message_headers_remove(headers, "Set-Cookie");
  return TRUE;
}

// With all names below the registered one, or a site could have as many as it has names.
static const char *site_of(SoupCookie *cookie) {
  const char *domain = soup_cookie_get_domain(cookie);
  return registered_name(*domain == '.' ? domain + 1 : domain);
}

typedef struct {
  SoupCookieJar *jar;
  char *site;
} Surplus;

static gboolean is_expired(SoupCookie *cookie) {
  GDateTime *end = soup_cookie_get_expires(cookie);
  return end && g_date_time_to_unix(end) < g_get_real_time() / G_USEC_PER_SEC;
}

static void delete_latest(SoupCookieJar *jar, GHashTable *by_domain) {
  GPtrArray *fullest = NULL, *cookies;
  GHashTableIter domains;
  g_hash_table_iter_init(&domains, by_domain);
  while (g_hash_table_iter_next(&domains, NULL, (gpointer *)&cookies))
    if (!fullest || cookies->len > fullest->len) fullest = cookies;
  soup_cookie_jar_delete_cookie(jar, fullest->pdata[fullest->len - 1]);
  g_ptr_array_set_size(fullest, fullest->len - 1);
}

// The person's sign-in stays: it has mostly been there for longer than what floods the site, which may come from another of the
// site's names, or has a name almost to itself.
static gboolean delete_surplus(gpointer data) {
  Surplus *surplus = data;
  // The oldest of each name comes first, once this is turned round.
  GSList *all = g_slist_reverse(soup_cookie_jar_all_cookies(surplus->jar));
  GHashTable *by_domain = g_hash_table_new_full(g_str_hash, g_str_equal, NULL, (GDestroyNotify)g_ptr_array_unref);
  int found = 0;
  for (GSList *cookie = all; cookie; cookie = cookie->next) {
    if (!g_str_equal(site_of(cookie->data), surplus->site)) continue;
    if (is_expired(cookie->data)) {
      soup_cookie_jar_delete_cookie(surplus->jar, cookie->data);
      continue;
    }
    char *domain = (char *)soup_cookie_get_domain(cookie->data);
    GPtrArray *cookies = g_hash_table_lookup(by_domain, domain);
    if (!cookies) g_hash_table_insert(by_domain, domain, cookies = g_ptr_array_new());
    g_ptr_array_add(cookies, cookie->data);
    found++;
  }
  for (; found > MOST_OF_A_SITE; found--) delete_latest(surplus->jar, by_domain);
  g_hash_table_unref(by_domain);
  soup_cookies_free(all);
  g_hash_table_remove(g_object_get_data(G_OBJECT(surplus->jar), ADDED), surplus->site);
  g_object_unref(surplus->jar);
  g_free(surplus->site);
  g_free(surplus);
  return G_SOURCE_REMOVE;
}

static gboolean count_cookie(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  SoupCookieJar *jar = g_value_get_object(values);
  SoupCookie *replaced = g_value_get_boxed(values + 1), *added = g_value_get_boxed(values + 2);
  if (replaced || !added) return TRUE;
  GHashTable *counts = g_object_get_data(G_OBJECT(jar), ADDED);
  if (!counts) {
    counts = g_hash_table_new_full(g_str_hash, g_str_equal, g_free, NULL);
    g_object_set_data_full(G_OBJECT(jar), ADDED, counts, (GDestroyNotify)g_hash_table_unref);
  }
  const char *site = site_of(added);
  int of_site = GPOINTER_TO_INT(g_hash_table_lookup(counts, site)) + 1;
  g_hash_table_replace(counts, g_strdup(site), GINT_TO_POINTER(of_site));
  // The jar is locked until this has returned, and a script can set thousands before the process gets to anything else.
  // Those it then drops by itself.
  if (of_site > MOST_OF_A_SITE) soup_cookie_set_max_age(added, 0);
  if (of_site == MOST_OF_A_SITE) {
    Surplus *surplus = g_new(Surplus, 1);
    *surplus = (Surplus){g_object_ref(jar), g_strdup(site)};
    g_idle_add_full(G_PRIORITY_HIGH, delete_surplus, surplus, NULL);
  }
  return TRUE;
}

static void start(void) {
  watch(SOUP_TYPE_MESSAGE, "got-headers", refuse_flood);
  watch(SOUP_TYPE_COOKIE_JAR, "changed", count_cookie);
}

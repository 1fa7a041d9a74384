// Loaded into the engine's network process. Its library keeps all cookies that anybody sets. At each new one it looks through
// all others of the site, and at each start through every pair of them. A few pictures could bring so many that nothing in
// their profile would ever load again.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <gio/gio.h>

// As in the most common browser, so no site relies on more.
#define MOST_OF_A_SITE 180
#define MOST_AT_ONCE 100

// By site, how many a jar has taken since somebody last looked for a surplus.
#define ADDED "few-cookies-added"

// Looked up, not linked: the engine's other processes load this too, and have no need of the library.
static void *(*answered_headers_of)(GObject *message);
static void (*for_each_header)(void *headers, void (*see)(const char *, const char *, gpointer), gpointer data);
static void (*remove_header)(void *headers, const char *name);
static const char *(*domain_of)(void *cookie);
static GDateTime *(*end_of)(void *cookie);
static void (*end_after)(void *cookie, int seconds);
static const char *(*registered_domain)(const char *host, GError **error);
static GSList *(*all_in)(GObject *jar);
static void (*delete_cookie)(GObject *jar, void *cookie);
static void (*free_cookie)(void *cookie);

static void count_cookie_line(const char *name, const char *value, gpointer lines) {
  if (g_ascii_strcasecmp(name, "Set-Cookie") == 0) ++*(int *)lines;
}

static gboolean refuse_flood(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  void *headers = answered_headers_of(g_value_get_object(values));
  int lines = 0;
  for_each_header(headers, count_cookie_line, &lines);
  if (lines > MOST_AT_ONCE) remove_header(headers, "Set-Cookie");
  return TRUE;
}

// With all names below the registered one, or a site could have as many as it has names.
static const char *site_of(void *cookie) {
  const char *domain = domain_of(cookie);
  if (*domain == '.') domain++;
  const char *registered = registered_domain(domain, NULL);
  return registered ? registered : domain;
}

typedef struct {
  GObject *jar;
  char *site;
} Surplus;

static gboolean is_expired(void *cookie) {
  GDateTime *end = end_of(cookie);
  return end && g_date_time_to_unix(end) < g_get_real_time() / G_USEC_PER_SEC;
}

static void delete_latest(GObject *jar, GHashTable *by_domain) {
  GPtrArray *fullest = NULL, *cookies;
  GHashTableIter domains;
  g_hash_table_iter_init(&domains, by_domain);
  while (g_hash_table_iter_next(&domains, NULL, (gpointer *)&cookies))
    if (!fullest || cookies->len > fullest->len) fullest = cookies;
  delete_cookie(jar, fullest->pdata[fullest->len - 1]);
  g_ptr_array_set_size(fullest, fullest->len - 1);
}

// The person's sign-in stays: it has mostly been there for longer than what floods the site, which may come from another of the
// site's names, or has a name almost to itself.
static gboolean delete_surplus(gpointer data) {
  Surplus *surplus = data;
  // The oldest of each name comes first, once this is turned round.
  GSList *all = g_slist_reverse(all_in(surplus->jar));
  GHashTable *by_domain = g_hash_table_new_full(g_str_hash, g_str_equal, NULL, (GDestroyNotify)g_ptr_array_unref);
  int found = 0;
  for (GSList *cookie = all; cookie; cookie = cookie->next) {
    if (!g_str_equal(site_of(cookie->data), surplus->site)) continue;
    if (is_expired(cookie->data)) {
      delete_cookie(surplus->jar, cookie->data);
      continue;
    }
    char *domain = (char *)domain_of(cookie->data);
    GPtrArray *cookies = g_hash_table_lookup(by_domain, domain);
    if (!cookies) g_hash_table_insert(by_domain, domain, cookies = g_ptr_array_new());
    g_ptr_array_add(cookies, cookie->data);
    found++;
  }
  for (; found > MOST_OF_A_SITE; found--) delete_latest(surplus->jar, by_domain);
  g_hash_table_unref(by_domain);
  g_slist_free_full(all, free_cookie);
  g_hash_table_remove(g_object_get_data(surplus->jar, ADDED), surplus->site);
  g_object_unref(surplus->jar);
  g_free(surplus->site);
  g_free(surplus);
  return G_SOURCE_REMOVE;
}

static gboolean count_cookie(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GObject *jar = g_value_get_object(values);
  void *replaced = g_value_get_boxed(values + 1), *added = g_value_get_boxed(values + 2);
  if (replaced || !added) return TRUE;
  GHashTable *counts = g_object_get_data(jar, ADDED);
  if (!counts) {
    counts = g_hash_table_new_full(g_str_hash, g_str_equal, g_free, NULL);
    g_object_set_data_full(jar, ADDED, counts, (GDestroyNotify)g_hash_table_unref);
  }
  const char *site = site_of(added);
  int of_site = GPOINTER_TO_INT(g_hash_table_lookup(counts, site)) + 1;
  g_hash_table_replace(counts, g_strdup(site), GINT_TO_POINTER(of_site));
  // The jar is locked until this has returned, and a script can set thousands before the process gets to anything else.
  // Those it then drops by itself.
  if (of_site > MOST_OF_A_SITE) end_after(added, 0);
  if (of_site == MOST_OF_A_SITE) {
    Surplus *surplus = g_new(Surplus, 1);
    *surplus = (Surplus){g_object_ref(jar), g_strdup(site)};
    g_idle_add_full(G_PRIORITY_HIGH, delete_surplus, surplus, NULL);
  }
  return TRUE;
}

#define FIND(function, name) ((function = dlsym(RTLD_DEFAULT, name)) != NULL)

static void watch(GType kind, const char *signal, GSignalEmissionHook hook) {
  g_type_class_unref(g_type_class_ref(kind));
  g_signal_add_emission_hook(g_signal_lookup(signal, kind), 0, hook, NULL, NULL);
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  GType (*message)(void), (*cookie_jar)(void);
  if (!FIND(message, "soup_message_get_type") || !FIND(cookie_jar, "soup_cookie_jar_get_type") ||
      !FIND(answered_headers_of, "soup_message_get_response_headers") ||
      !FIND(for_each_header, "soup_message_headers_foreach") || !FIND(remove_header, "soup_message_headers_remove") ||
      !FIND(domain_of, "soup_cookie_get_domain") || !FIND(end_of, "soup_cookie_get_expires") ||
      !FIND(end_after, "soup_cookie_set_max_age") || !FIND(registered_domain, "soup_tld_get_base_domain") ||
      !FIND(all_in, "soup_cookie_jar_all_cookies") || !FIND(delete_cookie, "soup_cookie_jar_delete_cookie") ||
      !FIND(free_cookie, "soup_cookie_free"))
    return;
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  watch(message(), "got-headers", refuse_flood);
  watch(cookie_jar(), "changed", count_cookie);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

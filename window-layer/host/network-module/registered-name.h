#include <libsoup/soup.h>

/** The end of a host's name that one owner has registered, with all names below it. */
static inline const char *registered_name(const char *host) {
  const char *registered = soup_tld_get_base_domain(host, NULL);
  return registered ? registered : host;
}

static inline gboolean are_of_one_site(GUri *one, GUri *other) {
  const char *host = one ? g_uri_get_host(one) : NULL, *others = other ? g_uri_get_host(other) : NULL;
  return host && others && g_str_equal(registered_name(host), registered_name(others));
}

/** The origin of a page of data, or of a sandboxed one, is "null", which is of no site. */
static inline gboolean is_of_site(const char *address, GUri *other) {
  g_autoptr(GUri) one = g_uri_parse(address, SOUP_HTTP_URI_FLAGS, NULL);
  return are_of_one_site(one, other);
}

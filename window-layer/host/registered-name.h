#include <libsoup/soup.h>

/** The end of a host's name that one owner has registered, with all names below it. */
static inline const char *registered_name(const char *host) {
  const char *registered = soup_tld_get_base_domain(host, NULL);
  return registered ? registered : host;
}

// For pages that send more than all windows can take in at once: whoever does it once can do it without end.
#include <webkit2/webkit2.h>

static gboolean end_page(gpointer view) {
  webkit_web_view_terminate_web_process(view);
  return G_SOURCE_REMOVE;
}

static void end_page_soon(gpointer page) {
  if (WEBKIT_IS_WEB_VIEW(page)) g_idle_add_full(G_PRIORITY_HIGH, end_page, g_object_ref(page), g_object_unref);
}

// Runs inside each page process. What somebody saves by the menu of a picture is asked for anew, as the person. The picture of a framed
// site can be an address of the site around it, at which they would be signed out, or in as somebody else. There the menu saves nothing.
#include "../registered-name.h"
#include <webkit2/webkit-web-extension.h>

static gboolean is_of_site_around(WebKitWebPage *page, WebKitWebHitTestResult *pressed) {
  WebKitHitTestResult *found = WEBKIT_HIT_TEST_RESULT(pressed);
  const char *media = webkit_hit_test_result_get_media_uri(found), *around = webkit_web_page_get_uri(page);
  const char *saved = media ? media : webkit_hit_test_result_get_image_uri(found);
  return saved && around && is_of_one_site(saved, around);
}

/** The origin of the document in which something was pressed, as no script of it can change it. */
static char *origin_of(WebKitWebHitTestResult *pressed) {
  static WebKitScriptWorld *world;
  if (!world) world = webkit_script_world_new();
  g_autoptr(JSCValue) node = webkit_web_hit_test_result_get_js_node(pressed, world);
  g_autoptr(JSCValue) origin = node ? jsc_context_evaluate(jsc_value_get_context(node), "origin", -1) : NULL;
  return origin ? jsc_value_to_string(origin) : g_strdup("");
}

static gboolean take_saving_out(WebKitWebPage *page, WebKitContextMenu *menu, WebKitWebHitTestResult *pressed, gpointer data) {
  if (!is_of_site_around(page, pressed)) return FALSE;
  g_autofree char *origin = origin_of(pressed);
  if (is_of_one_site(origin, webkit_web_page_get_uri(page))) return FALSE;
  g_autoptr(GList) rows = g_list_copy(webkit_context_menu_get_items(menu));
  for (GList *row = rows; row; row = row->next) {
    WebKitContextMenuAction action = webkit_context_menu_item_get_stock_action(row->data);
    if (action == WEBKIT_CONTEXT_MENU_ACTION_DOWNLOAD_IMAGE_TO_DISK ||
        action == WEBKIT_CONTEXT_MENU_ACTION_DOWNLOAD_VIDEO_TO_DISK ||
        action == WEBKIT_CONTEXT_MENU_ACTION_DOWNLOAD_AUDIO_TO_DISK)
      webkit_context_menu_remove(menu, row->data);
  }
  return TRUE;
}

static void watch_page(WebKitWebExtension *extension, WebKitWebPage *page) {
  g_signal_connect(page, "context-menu", G_CALLBACK(take_saving_out), NULL);
}

G_MODULE_EXPORT void webkit_web_extension_initialize(WebKitWebExtension *extension) {
  g_signal_connect(extension, "page-created", G_CALLBACK(watch_page), NULL);
}

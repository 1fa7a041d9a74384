// Loaded into the window process. A page hears nothing of the release that ends a drag out of it, and the engine goes on taking
// the button for held: the next press is no press to the page, and a menu that opens as the pointer goes down stays closed.
#include "window-library.h"
#include <webkit2/webkit2.h>

static gboolean release_button(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GtkWidget *view = g_value_get_object(values);
  if (!WEBKIT_IS_WEB_VIEW(view) || !gtk_widget_get_realized(view)) return TRUE;
  GdkEvent *release = gdk_event_new(GDK_BUTTON_RELEASE);
  release->button.window = g_object_ref(gtk_widget_get_window(view));
  release->button.button = GDK_BUTTON_PRIMARY;
  release->button.state = GDK_BUTTON1_MASK;
  // Outside the page, where it ends on nothing.
  release->button.x = release->button.y = -1;
  gdk_event_set_device(release, gdk_seat_get_pointer(gdk_display_get_default_seat(gtk_widget_get_display(view))));
  gtk_widget_event(view, release);
  gdk_event_free(release);
  return TRUE;
}

static void start(void) { watch_widgets("drag-end", release_button); }

// A touch screen for tests: a module of GTK that has the window process hear the mouse's main button as a finger.
#include <gtk/gtk.h>

/** The engine makes presses of no other device's touches. */
static GdkDevice *touch_screen(GdkDevice *mouse) {
  static GdkDevice *device = NULL;
  if (!device)
    device = g_object_new(G_OBJECT_TYPE(mouse), "name", "Touch screen", "display", gdk_device_get_display(mouse), "type",
                          GDK_DEVICE_TYPE_SLAVE, "input-source", GDK_SOURCE_TOUCHSCREEN, NULL);
  return device;
}

/** Where it is preloaded, pages too know that there is a touch screen. */
GdkSeatCapabilities gdk_seat_get_capabilities(GdkSeat *seat) { return GDK_SEAT_CAPABILITY_ALL; }

static GdkEventType touch_type(const GdkEvent *event) {
  if (event->type == GDK_MOTION_NOTIFY) return GDK_TOUCH_UPDATE;
  return event->type == GDK_BUTTON_PRESS ? GDK_TOUCH_BEGIN : GDK_TOUCH_END;
}

static void hear(GdkEvent *event, gpointer data) {
  static gsize fingers = 0;
  guint button;
  if (!gdk_event_get_button(event, &button)) button = GDK_BUTTON_PRIMARY;
  const gboolean is_moved = event->type == GDK_MOTION_NOTIFY;
  const gboolean is_pointer = is_moved || event->type == GDK_BUTTON_PRESS || event->type == GDK_BUTTON_RELEASE;
  GdkWindow *window = gdk_event_get_window(event);
  if (!is_pointer || button != GDK_BUTTON_PRIMARY || !(gdk_window_get_events(window) & GDK_TOUCH_MASK)) {
    gtk_main_do_event(event);
    return;
  }
  // Fingers hover over nothing.
  if (is_moved && !(event->motion.state & GDK_BUTTON1_MASK)) return;
  if (event->type == GDK_BUTTON_PRESS) fingers++;
  GdkEvent *touch = gdk_event_new(touch_type(event));
  touch->touch.window = g_object_ref(window);
  touch->touch.time = gdk_event_get_time(event);
  gdk_event_get_coords(event, &touch->touch.x, &touch->touch.y);
  gdk_event_get_root_coords(event, &touch->touch.x_root, &touch->touch.y_root);
  touch->touch.sequence = GSIZE_TO_POINTER(fingers);
  touch->touch.emulating_pointer = TRUE;
  gdk_event_set_device(touch, gdk_event_get_device(event));
  gdk_event_set_source_device(touch, touch_screen(gdk_event_get_source_device(event)));
  gtk_main_do_event(touch);
  gdk_event_free(touch);
}

G_MODULE_EXPORT void gtk_module_init(int *count, char ***arguments) { gdk_event_handler_set(hear, NULL, NULL); }

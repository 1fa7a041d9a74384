// Loaded into the window process. Nobody can make a picture that is wider or higher than 32,767 pixels. When somebody drags a thing of
// that size, the engine would move the missing picture, and crash with all windows.
#include "../redirect-calls.h"
#include "window-library.h"

static void move_picture(cairo_surface_t *picture, double x, double y) {
  if (picture) cairo_surface_set_device_offset(picture, x, y);
}

static const MendedCall DRAGGING[] = {{"cairo_surface_set_device_offset", move_picture}};

static void start(void) {
  redirect_calls(DRAGGING, G_N_ELEMENTS(DRAGGING), "Windows may crash when something very large is dragged.");
}

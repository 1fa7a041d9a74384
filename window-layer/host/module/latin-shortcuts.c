// Loaded into the window process. On a keyboard of another script, such as Thai, the key of Ctrl+Z writes a letter that no
// shortcut has, and with Shift often a sign that another one has. GTK finds its own shortcuts all the same. So that menus and
// pages do too, a key that is pressed with Ctrl, Alt or Super is the one that it is on the person's Latin keyboard. Czech and
// French ones write "é" or "à" where others write "0", which needs Shift there: no shortcut has such a letter.
#include "window-library.h"

#define SHORTCUT_MASK (GDK_CONTROL_MASK | GDK_MOD1_MASK | GDK_MOD4_MASK)

static void make_digit(GdkKeymap *keymap, GdkEventKey *key) {
  guint shifted = 0;
  if (gdk_keyval_to_unicode(key->keyval) < 0x80) return;
  gdk_keymap_translate_keyboard_state(keymap, key->hardware_keycode, key->state | GDK_SHIFT_MASK, key->group, &shifted,
                                      NULL, NULL, NULL);
  if (shifted >= GDK_KEY_0 && shifted <= GDK_KEY_9) key->keyval = shifted;
}

static gboolean make_latin(GSignalInvocationHint *hint, guint count, const GValue *values, gpointer data) {
  GdkEvent *event = g_value_get_boxed(values + 1);
  gboolean is_key = event->type == GDK_KEY_PRESS || event->type == GDK_KEY_RELEASE;
  if (!is_key || !(event->key.state & SHORTCUT_MASK)) return TRUE;
  GdkKeymap *keymap = gdk_keymap_get_for_display(gdk_window_get_display(event->key.window));
  g_autofree GdkKeymapKey *latin = NULL;
  int keyboards = 0;
  gdk_keymap_get_entries_for_keyval(keymap, GDK_KEY_a, &latin, &keyboards);
  for (int i = 0; i < keyboards; i++)
    if (latin[i].group == event->key.group) {
      make_digit(keymap, &event->key);
      return TRUE;
    }
  if (keyboards > 0)
    gdk_keymap_translate_keyboard_state(keymap, event->key.hardware_keycode, event->key.state, latin[0].group,
                                        &event->key.keyval, NULL, NULL, NULL);
  return TRUE;
}

static void start(void) { watch_widgets("event", make_latin); }

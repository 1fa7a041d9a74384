// An input method for tests, which is to writing as the Korean one is: each letter is only proposed until the next one comes,
// or until something else is pressed or gets the keyboard. A "w" makes "đ" of the letter that is written before it, as some
// Vietnamese ones do.
#include <gtk/gtk.h>
#include <gtk/gtkimmodule.h>

typedef struct {
  GtkIMContext parent;
  char proposed[2];
} Method;
typedef GtkIMContextClass MethodClass;

G_DEFINE_DYNAMIC_TYPE(Method, method, GTK_TYPE_IM_CONTEXT)

static void propose(Method *method, char letter) {
  method->proposed[0] = letter;
  g_signal_emit_by_name(method, "preedit-changed");
}

static gboolean write_proposed(Method *method) {
  char word[] = { method->proposed[0], 0 };
  if (!word[0]) return FALSE;
  propose(method, 0);
  g_signal_emit_by_name(method, "commit", word);
  return FALSE;
}

static gboolean hear_key(GtkIMContext *context, GdkEventKey *key) {
  if (key->type != GDK_KEY_PRESS) return FALSE;
  write_proposed((Method *)context);
  if (key->keyval == 'w') {
    gboolean done;
    g_signal_emit_by_name(context, "delete-surrounding", -1, 1, &done);
    g_signal_emit_by_name(context, "commit", "đ");
    return TRUE;
  }
  if (key->keyval < 'a' || key->keyval > 'z') return FALSE;
  propose((Method *)context, key->keyval);
  return TRUE;
}

static void tell_proposed(GtkIMContext *context, char **text, PangoAttrList **looks, int *caret) {
  const char *proposed = ((Method *)context)->proposed;
  if (text) *text = g_strdup(proposed);
  if (looks) *looks = pango_attr_list_new();
  if (caret) *caret = proposed[0] != 0;
}

static void serve(GtkIMContext *context, GdkWindow *window) {
  gpointer widget = NULL;
  if (window) gdk_window_get_user_data(window, &widget);
  if (widget) g_signal_connect_object(widget, "button-press-event", G_CALLBACK(write_proposed), context, G_CONNECT_SWAPPED);
}

static void method_class_init(MethodClass *class) {
  class->filter_keypress = hear_key;
  class->get_preedit_string = tell_proposed;
  class->set_client_window = serve;
  class->focus_out = class->reset = (void (*)(GtkIMContext *))write_proposed;
}
static void method_class_finalize(MethodClass *class) {}
static void method_init(Method *method) {}

G_MODULE_EXPORT void im_module_init(GTypeModule *module) { method_register_type(module); }
G_MODULE_EXPORT void im_module_exit(void) {}
G_MODULE_EXPORT GtkIMContext *im_module_create(const char *id) { return g_object_new(method_get_type(), NULL); }
G_MODULE_EXPORT void im_module_list(const GtkIMContextInfo ***list, int *count) {
  static const GtkIMContextInfo info = { "letters", "Letters", "", "", "" };
  static const GtkIMContextInfo *infos[] = { &info };
  *list = infos;
  *count = 1;
}

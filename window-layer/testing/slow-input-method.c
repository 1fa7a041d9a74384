// An input method for tests, which answers late, as those do that live in a process of their own (IBus, Fcitx): it takes each key
// at first, before the window if it may, and later hands back what it has no use for. Like the Korean one it only proposes each
// letter until the next key comes.
#include <gtk/gtk.h>
#include <gtk/gtkimmodule.h>

enum { TAKEN = 1 << 24, HANDED_BACK = 1 << 25, LATE_MS = 20 };

typedef struct {
  GtkIMContext parent;
  char proposed[2];
} Method;
typedef GtkIMContextClass MethodClass;

G_DEFINE_DYNAMIC_TYPE(Method, method, GTK_TYPE_IM_CONTEXT)

static Method *focused;
static guint32 latest;

static void propose(Method *method, char letter) {
  method->proposed[0] = letter;
  g_signal_emit_by_name(method, "preedit-changed");
}

static void write_proposed(Method *method) {
  char word[] = { method->proposed[0], 0 };
  if (!word[0]) return;
  propose(method, 0);
  g_signal_emit_by_name(method, "commit", word);
}

static gboolean answer(gpointer data) {
  GdkEvent *event = data;
  gboolean is_press = event->type == GDK_KEY_PRESS;
  if (is_press && focused) write_proposed(focused);
  if (is_press && focused && event->key.keyval >= 'a' && event->key.keyval <= 'z') {
    propose(focused, event->key.keyval);
  } else {
    event->key.state |= HANDED_BACK;
    // What it has written something for comes back as a new key.
    if (is_press) event->key.time = latest;
    gdk_event_put(event);
  }
  gdk_event_free(event);
  return G_SOURCE_REMOVE;
}

static gboolean hear_key(GtkIMContext *context, GdkEventKey *key) {
  if (key->state & (TAKEN | HANDED_BACK)) return (key->state & TAKEN) != 0;
  latest = key->time;
  g_timeout_add(LATE_MS, answer, gdk_event_copy((GdkEvent *)key));
  key->state |= TAKEN;
  return TRUE;
}

static gint hear_first(GtkWidget *widget, GdkEventKey *key, gpointer data) {
  return focused && hear_key((GtkIMContext *)focused, key);
}

static void tell_proposed(GtkIMContext *context, char **text, PangoAttrList **looks, int *caret) {
  const char *proposed = ((Method *)context)->proposed;
  if (text) *text = g_strdup(proposed);
  if (looks) *looks = pango_attr_list_new();
  if (caret) *caret = proposed[0] != 0;
}

static void focus_in(GtkIMContext *context) { focused = (Method *)context; }
static void focus_out(GtkIMContext *context) {
  write_proposed((Method *)context);
  if (focused == (Method *)context) focused = NULL;
}
static void finalize(GObject *object) {
  if (focused == (Method *)object) focused = NULL;
  G_OBJECT_CLASS(method_parent_class)->finalize(object);
}

static void method_class_init(MethodClass *class) {
  class->filter_keypress = hear_key;
  class->get_preedit_string = tell_proposed;
  class->focus_in = focus_in;
  class->focus_out = focus_out;
  G_OBJECT_CLASS(class)->finalize = finalize;
  G_GNUC_BEGIN_IGNORE_DEPRECATIONS
  if (!g_getenv("IBUS_DISABLE_SNOOPER")) gtk_key_snooper_install(hear_first, NULL);
  G_GNUC_END_IGNORE_DEPRECATIONS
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

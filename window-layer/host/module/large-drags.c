// Loaded into the window process. The engine crashes there, and all windows with it, when somebody drags a thing that is
// wider or higher than 32,767 pixels: no picture of it can be made, and the engine moves that picture all the same. A page can
// make any thing so large. No signal comes in between, so the engine is given a way to move pictures that minds the case.
#define _GNU_SOURCE
#include <cairo.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <gio/gio.h>
#include <link.h>
#include <string.h>
#include <unistd.h>

static void move_picture(cairo_surface_t *picture, double x, double y) {
  if (picture) cairo_surface_set_device_offset(picture, x, y);
}

// Leads the engine's calls of that function to the one above. Their table is write-protected, which counts for nothing in the
// process's own file of its memory.
static gboolean redirect_calls(const struct link_map *engine, int memory) {
  void (*replacement)(cairo_surface_t *, double, double) = move_picture;
  ElfW(Addr) found[DT_NUM] = {0};
  for (const ElfW(Dyn) *entry = engine->l_ld; entry->d_tag != DT_NULL; entry++)
    if (entry->d_tag > 0 && entry->d_tag < DT_NUM) found[entry->d_tag] = entry->d_un.d_ptr;
  const ElfW(Sym) *symbols = (void *)found[DT_SYMTAB];
  const char *names = (void *)found[DT_STRTAB];
  const struct { ElfW(Addr) start, bytes; } tables[] = {
    {found[DT_JMPREL], found[DT_PLTRELSZ]},
    {found[DT_RELA], found[DT_RELASZ]},
  };
  gboolean redirected = FALSE;
  for (int table = 0; table < 2; table++) {
    const ElfW(Rela) *call = (void *)tables[table].start, *end = call + tables[table].bytes / sizeof *call;
    for (; call < end; call++) {
      size_t symbol = ELF64_R_SYM(call->r_info);
      if (symbol == 0 || strcmp(names + symbols[symbol].st_name, "cairo_surface_set_device_offset") != 0) continue;
      redirected = pwrite(memory, &replacement, sizeof replacement, engine->l_addr + call->r_offset) > 0;
    }
  }
  return redirected;
}

G_MODULE_EXPORT void g_io_module_load(GIOModule *module) {
  // Or it would be unloaded right after this.
  g_type_module_use(G_TYPE_MODULE(module));
  const struct link_map *engine = dlopen("libwebkit2gtk-4.1.so.0", RTLD_LAZY);
  int memory = open("/proc/self/mem", O_RDWR | O_CLOEXEC);
  if (!engine || !redirect_calls(engine, memory)) g_printerr("Windows may crash when something very large is dragged.\n");
  if (memory >= 0) close(memory);
}

G_MODULE_EXPORT void g_io_module_unload(GIOModule *module) {}

G_MODULE_EXPORT char **g_io_module_query(void) { return NULL; }

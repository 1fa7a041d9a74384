// For where the engine calls another library and no signal comes in between.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <fcntl.h>
#include <glib.h>
#include <link.h>
#include <string.h>
#include <unistd.h>

typedef struct { const char *name; void *replacement; } MendedCall;

// A library's table of calls is write-protected, which counts for nothing in the process's own file of its memory.
static guint write_calls(const struct link_map *library, int memory, const MendedCall *mended, guint count) {
  ElfW(Addr) found[DT_NUM] = {0};
  for (const ElfW(Dyn) *entry = library->l_ld; entry->d_tag != DT_NULL; entry++)
    if (entry->d_tag > 0 && entry->d_tag < DT_NUM) found[entry->d_tag] = entry->d_un.d_ptr;
  const ElfW(Sym) *symbols = (void *)found[DT_SYMTAB];
  const struct { ElfW(Addr) start, bytes; } tables[] = {
    {found[DT_JMPREL], found[DT_PLTRELSZ]},
    {found[DT_RELA], found[DT_RELASZ]},
  };
  guint redirected = 0;
  for (guint table = 0; table < G_N_ELEMENTS(tables); table++) {
    const ElfW(Rela) *call = (void *)tables[table].start, *end = call + tables[table].bytes / sizeof *call;
    for (; call < end; call++) {
      size_t symbol = ELF64_R_SYM(call->r_info);
      const char *name = (char *)found[DT_STRTAB] + symbols[symbol].st_name;
      for (guint i = 0; symbol != 0 && i < count; i++)
        if (strcmp(name, mended[i].name) == 0)
          redirected += pwrite(memory, &mended[i].replacement, sizeof(void *), library->l_addr + call->r_offset) > 0;
    }
  }
  return redirected;
}

/** Leads these calls of the engine to their replacements. Of one that has no such calls, `otherwise` says what people then meet. */
static void redirect_calls(const MendedCall *mended, guint count, const char *otherwise) {
  const struct link_map *engine = dlopen("libwebkit2gtk-4.1.so.0", RTLD_LAZY);
  int memory = open("/proc/self/mem", O_RDWR | O_CLOEXEC);
  gboolean all = engine && write_calls(engine, memory, mended, count) >= count;
  if (memory >= 0) close(memory);
  if (!all) g_printerr("The engine is not one that is known. %s\n", otherwise);
}

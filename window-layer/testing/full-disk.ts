import { execFileSync } from 'node:child_process'
import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'

/**
 * A disk that the databases of the host's processes find full, in files whose names end like this. One that is really full
 * could be had only with an administrator's rights.
 */
export function fullDisk(ending: string) {
  const folder = temporaryFolder()
  const [library, full] = [join(folder, 'full-disk.so'), join(folder, 'full')]
  const source = `
    #include <errno.h>
    #include <fcntl.h>
    #include <stdio.h>
    #include <string.h>
    #include <sys/syscall.h>
    #include <unistd.h>
    ssize_t pwrite64(int file, const void *content, size_t size, off_t at) {
      char link[64], path[4096] = "";
      snprintf(link, sizeof link, "/proc/self/fd/%d", file);
      readlink(link, path, sizeof path - 1);
      if (!strstr(path, "${ending}") || access("${full}", F_OK) != 0) return syscall(SYS_pwrite64, file, content, size, at);
      errno = ENOSPC;
      return -1;
    }`
  execFileSync('gcc', ['-shared', '-fPIC', '-D_GNU_SOURCE', '-xc', '-', '-o', library], { input: source })
  return {
    env: { LD_PRELOAD: library },
    fill: () => writeFileSync(full, ''),
    makeRoom: () => rmSync(full),
  }
}

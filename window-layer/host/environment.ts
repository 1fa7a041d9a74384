import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { HOST_FOLDER } from './gjs'

const exists = (path: string) => GLib.file_test(path, GLib.FileTest.EXISTS)

/** What we change for the engine alone, as it was before. */
const BEFORE = {
  GIO_EXTRA_MODULES: GLib.getenv('GIO_EXTRA_MODULES'),
  no_proxy: GLib.getenv('no_proxy'),
  SOUP_NTLM_AUTH_DEBUG: GLib.getenv('SOUP_NTLM_AUTH_DEBUG'),
}

const listed = (separator: string, ...parts: (string | null)[]) => parts.filter(Boolean).join(separator)

/** What the engine and its processes are to find. To be called before anything of GTK starts. */
export function prepareEnvironment(): void {
  // It has done its work (see `host-process.ts`), and programs that we open may be written for GJS too.
  GLib.unsetenv('GJS_DISABLE_JIT')

  // Each process of the engine loads the libraries there.
  GLib.setenv('GIO_EXTRA_MODULES', listed(':', `${HOST_FOLDER}/network-module`, BEFORE.GIO_EXTRA_MODULES), true)

  // A sign-in returns to a port of this computer, and nothing would protect its code on the way to a proxy.
  const direct = BEFORE.no_proxy ?? GLib.getenv('NO_PROXY')
  GLib.setenv('no_proxy', listed(',', 'localhost', '127.0.0.1', direct), true)

  // On a computer that belongs to a Windows network, the engine's library would prove to any page's server who has logged in
  // there. This names the program that it does so with. Without one, it waits until the person has typed a password.
  GLib.setenv('SOUP_NTLM_AUTH_DEBUG', '', true)

  // With no graphics card the engine would paint through a software GL driver, in which pages now and then crash.
  if (!exists('/dev/dri')) GLib.setenv('WEBKIT_SKIA_ENABLE_CPU_RENDERING', '1', false)

  const runFolder = GLib.getenv('XDG_RUNTIME_DIR')
  const hasBus = GLib.getenv('DBUS_SESSION_BUS_ADDRESS') || (runFolder && exists(`${runFolder}/bus`))
  // GLib would start a session bus of its own, which offers nothing and outlives us.
  if (!hasBus) GLib.setenv('DBUS_SESSION_BUS_ADDRESS', 'disabled:', true)
  // Where no screen reader can be reached, each page process would warn of that.
  if (!hasBus || GLib.getenv('NO_AT_BRIDGE') === '1') GLib.setenv('WEBKIT_A11Y_BUS_ADDRESS', '', true)
}

/** For programs that we open: they get nothing that is meant for the engine. */
export function launchContext(): Gio.AppLaunchContext {
  const context = new Gio.AppLaunchContext()
  // It names our single file. Another program would take that for its own, and put its next version there.
  for (const [name, value] of Object.entries({ ...BEFORE, APPIMAGE: null })) {
    if (value === null) context.unsetenv(name)
    else context.setenv(name, value)
  }
  return context
}

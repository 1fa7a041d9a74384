import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { launchContext } from '../environment'
import { finished } from '../gjs'

/** Runs a command line, as a shell would read it, with the address as its last argument. */
function runWithAddress(command: string, address: string): void {
  Gio.Subprocess.new([...(GLib.shell_parse_argv(command)[1] ?? []), address], Gio.SubprocessFlags.NONE)
}

export async function openAddress(address: string): Promise<void> {
  const browser = GLib.getenv('COMPANY_APP_BROWSER')
  if (browser && /^https?:/i.test(address)) return runWithAddress(browser, address)
  await finished(
    (done) => Gio.AppInfo.launch_default_for_uri_async(address, launchContext(), null, done),
    (result) => Gio.AppInfo.launch_default_for_uri_finish(result),
  )
}

/** Part of Gio in the GLib that we run on, though newer types have moved it out. */
const { DesktopAppInfo } = Gio as unknown as { DesktopAppInfo: { new_from_filename(file: string): Gio.AppInfo | null } }

/** Quoted only where it must be: without a desktop, `xdg-open` reads this line itself, and knows no quotes. */
function execWord(word: string): string {
  const text = word.replace(/%/g, '%%')
  return /[\s"'\\><~|&;$*?#()`]/.test(text) ? `"${text.replace(/["`$\\]/g, '\\$&')}"` : text
}

/**
 * Makes the command what the desktop runs for links of the scheme. An installed package has an entry for them, which goes
 * with it. Any other copy gets one that no menu shows.
 */
export function registerScheme({ scheme, command }: { scheme: string; command: readonly string[] }): void {
  const type = `x-scheme-handler/${scheme}`
  const folder = `${GLib.get_user_data_dir()}/applications`
  const id = `${scheme}-links.desktop`
  const file = `${folder}/${id}`
  GLib.mkdir_with_parents(folder, 0o700)
  GLib.mkdir_with_parents(GLib.get_user_config_dir(), 0o700)
  const ofPackage = Gio.AppInfo.get_all_for_type(type).find(
    (known) => known.get_executable() === command[0] && known.get_id() !== id,
  )
  if (ofPackage) {
    ofPackage.set_as_default_for_type(type)
    GLib.unlink(file)
    return
  }
  const entry = new GLib.KeyFile()
  const fields = {
    Type: 'Application',
    Name: GLib.get_application_name() ?? scheme,
    // Once that program is gone, the desktop passes this entry over.
    TryExec: command[0] ?? '',
    Exec: `${command.map(execWord).join(' ')} %u`,
    MimeType: `${type};`,
    NoDisplay: 'true',
  }
  for (const [key, value] of Object.entries(fields)) entry.set_string('Desktop Entry', key, value)
  entry.save_to_file(file)
  const application = DesktopAppInfo.new_from_filename(file)
  if (!application) throw new Error(`the desktop cannot run ${command[0]}`)
  application.set_as_default_for_type(type)
}

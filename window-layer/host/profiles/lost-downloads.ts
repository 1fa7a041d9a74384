// The engine's network process writes the files that people save. When it dies, as on a computer without memory, the engine says
// nothing: an empty file would lie there under the right name, and a quit would wait for the rest for ever.
import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

const LOOK_EVERY_MS = 2000
const WRITER_DIED = GLib.Error.new_literal(
  WebKit2.DownloadError.quark(),
  WebKit2.DownloadError.NETWORK,
  'It broke off before all of it had come.',
)

/** Null for what has gone meanwhile, as processes do, and for those of others. */
function nullIfGone<Found>(look: () => Found): Found | null {
  try {
    return look()
  } catch {
    return null
  }
}

function namesIn(folder: string): string[] {
  const { NOFOLLOW_SYMLINKS } = Gio.FileQueryInfoFlags
  const list = () => Gio.File.new_for_path(folder).enumerate_children('standard::name', NOFOLLOW_SYMLINKS, null)
  return nullIfGone(() => [...list()].map((info) => info.get_name())) ?? []
}

const targetOf = (link: string) => nullIfGone(() => GLib.file_read_link(link))
const programOf = (id: string) => targetOf(`/proc/${id}/exe`)

const hasOpen = (id: string, name: string) =>
  namesIn(`/proc/${id}/fd`).some((file) => targetOf(`/proc/${id}/fd/${file}`)?.endsWith(`/${name}`))

/** Has the download fail when the process that writes the file to this place has died before it was through. */
export function failWithWriter(download: WebKit2.Download, place: string): void {
  // Until it is whole, the engine calls it so.
  const begun = `${place}.wkdownload`
  // Each profile has one, and nobody says which is whose.
  let writers = namesIn('/proc').filter((id) => programOf(id)?.endsWith('/WebKitNetworkProcess'))
  const looking = setInterval(() => {
    const living = writers.filter((id) => programOf(id) !== null)
    if (living.length === writers.length) return
    writers = living
    const isBegun = GLib.file_test(begun, GLib.FileTest.EXISTS)
    if (!isBegun || living.some((id) => hasOpen(id, GLib.path_get_basename(begun)))) return
    clearInterval(looking)
    GLib.unlink(begun)
    GLib.unlink(place)
    download.emit('failed', WRITER_DIED)
    download.emit('finished')
  }, LOOK_EVERY_MS)
  download.connect('finished', () => clearInterval(looking))
}

import { takePress } from '../input/presses/page-use'
import { type ToastOptions, toast } from '../notices/notify'
import { withoutUnseenText } from '../texts/unseen-text'
import { wholeStart } from '../texts/whole-characters'
import { titleInFileName } from './title-in-file-name'

export { safeFileBase, smallFileBase } from './safe-file-base'

/** Long enough for every browser to have begun the download. */
const ADDRESS_KEPT_MS = 1000

/** The button of a notice that waits for the person. */
type SaveOffer = Pick<ToastOptions, 'action' | 'duration'>

/** Some files take so long that the press which asked for them no longer pays: then a new press has to. */
function saveAtPress(save: () => void): SaveOffer | undefined {
  if (takePress()) return void save()
  const onClick = () => {
    takePress()
    save()
  }
  return { action: { label: 'Save', onClick }, duration: Number.POSITIVE_INFINITY }
}

function tellReady(name: string, offer: SaveOffer | undefined): void {
  // The title has one line, and names may be longer.
  if (offer) toast.success('The file is ready', { ...offer, description: name })
}

function followLink(address: string, name: string, newTab = false): void {
  const link = Object.assign(document.createElement('a'), { href: address, download: name, hidden: true })
  if (newTab) Object.assign(link, { target: '_blank', rel: 'noopener noreferrer' })
  document.body.append(link)
  link.click()
  link.remove()
}

/** Without it spreadsheets garble "Émile" in a file of cells. */
const BYTE_ORDER_MARK = '\ufeff'
const OF_CELLS = /\.[ct]sv$/i

/** A whole file, such as one that somebody else made, stays as it is. */
const needsMark = (name: string, content: string | BufferSource | Blob) =>
  OF_CELLS.test(name) &&
  !(content instanceof Blob) &&
  !(typeof content === 'string' && content.startsWith(BYTE_ORDER_MARK))

/** As `downloadFile`, for callers with a notice of their own. Where a new press is needed, they get the button for it. */
export function saveOrOffer(name: string, content: string | BufferSource | Blob, type: string): SaveOffer | undefined {
  const seen = typeof content === 'string' ? withoutUnseenText(content) : content
  const file = new Blob(needsMark(name, content) ? [BYTE_ORDER_MARK, seen] : [seen], { type })
  return saveAtPress(() => {
    const address = URL.createObjectURL(file)
    followLink(address, name)
    setTimeout(() => URL.revokeObjectURL(address), ADDRESS_KEPT_MS)
  })
}

/** Saves the content as a file under this name, however long it took to make. */
export function downloadFile(name: string, content: string | BufferSource | Blob, type: string): void {
  tellReady(name, saveOrOffer(name, content, type))
}

export function downloadUrl(address: string, name: string, { newTab = false } = {}): void {
  tellReady(
    name,
    saveAtPress(() => followLink(address, name, newTab)),
  )
}

/** Fetches the file and saves it. Its name may depend on the type that the server gives it. */
export async function downloadRemote(address: string, nameFor: (type: string) => string): Promise<void> {
  const answer = await fetch(address)
  // Else the server's error page would be saved as the file.
  if (!answer.ok) throw new Error(`The file could not be loaded (${answer.status}).`)
  const file = await answer.blob()
  downloadFile(nameFor(file.type), file, file.type)
}

export const svgBlob = (svg: string): Blob => new Blob([svg], { type: 'image/svg+xml;charset=utf-8' })

/** A plain name for a file of a diagram or the like, as in "harbour-plan.svg". */
export function safeFileName(title: string | null | undefined, extension: string, fallback = 'diagram'): string {
  const words = titleInFileName(title ?? '').match(/[\p{L}\p{M}\p{N}]+/gu) ?? []
  return `${wholeStart(words.join('-'), 60) || fallback}.${extension}`
}

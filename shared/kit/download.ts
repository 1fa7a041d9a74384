export { safeFileBase } from './safe-file-base'

/** Long enough for every browser to have begun the download. */
const ADDRESS_KEPT_MS = 1000

/** Saves the content as a file under this name. */
export function downloadFile(name: string, content: string | BufferSource | Blob, type: string): void {
  const address = URL.createObjectURL(new Blob([content], { type }))
  downloadUrl(address, name)
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_KEPT_MS)
}

export function downloadUrl(address: string, name: string, { newTab = false } = {}): void {
  const link = Object.assign(document.createElement('a'), { href: address, download: name, hidden: true })
  if (newTab) Object.assign(link, { target: '_blank', rel: 'noopener noreferrer' })
  document.body.append(link)
  link.click()
  link.remove()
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
  const words = (title ?? '').toLowerCase().match(/[a-z0-9]+/g) ?? []
  return `${words.join('-').slice(0, 60) || fallback}.${extension}`
}

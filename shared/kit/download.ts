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

const MAX_BASE_LENGTH = 120

/** The text as the base of a file name on any system. */
export function safeFileBase(text: string | null | undefined, fallback: string): string {
  const base = (text ?? '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what has to go
    .replaceAll(/[\\/:*?"<>|\u0000-\u001f]+/g, ' ')
    .replaceAll(/\s+/g, ' ')
    .trim()
    .slice(0, MAX_BASE_LENGTH)
    // Half a character, where the cut went through one.
    .replace(/[\uD800-\uDBFF]$/, '')
    .trim()
  return base || fallback
}

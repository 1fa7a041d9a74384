import { openConfirmDialog } from '@quendal/design-system/confirm'

/**
 * As a browser reads it. The name of another site could else stand in front, and letters that only look like Latin ones in the
 * site's own.
 */
function plainAddress(written: string): string {
  const url = URL.parse(written)
  if (!url) return written
  url.username = ''
  url.password = ''
  return url.href
}

/** The addresses that the person has let through. They save a text more than once. */
const allowed = new Set<string>()

/** Asks whether a text may have its citation style from the site that it names. */
export async function askForStyle(address: string, signal: AbortSignal): Promise<boolean> {
  if (allowed.has(address)) return true
  const host = URL.parse(address)?.host ?? address
  const question = {
    title: `Load the citation style from ${host}?`,
    description: (
      <>
        <span className="block max-h-40 overflow-auto text-foreground">{plainAddress(address)}</span>
        <span className="mt-2 block">
          It may hold what this text says, and the website learns that you save it. Without it, citations are in APA.
        </span>
      </>
    ),
    confirmLabel: 'Load style',
    cancelLabel: 'Use APA',
    // It comes in the middle of the saving, and whoever wrote the text has chosen the address.
    unexpected: true,
  }
  const isAllowed = await openConfirmDialog(question, { signal, onAbortResolveWith: false })
  if (isAllowed) allowed.add(address)
  return isAllowed
}

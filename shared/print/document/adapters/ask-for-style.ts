import { openConfirmDialog } from '@quendal/design-system/confirm'

/** The addresses that the person has let through. They save a text more than once. */
const allowed = new Set<string>()

/** Asks whether a text may have its citation style from the site that it names. */
export async function askForStyle(address: string, signal: AbortSignal): Promise<boolean> {
  if (allowed.has(address)) return true
  const host = URL.parse(address)?.host ?? address
  const question = {
    title: `Load the citation style from ${host}?`,
    description: 'This text names the website, which then learns that you save it. Without it, citations are in APA.',
    confirmLabel: 'Load style',
    cancelLabel: 'Use APA',
    // It comes in the middle of the saving, and whoever wrote the text has chosen the address.
    unexpected: true,
  }
  const isAllowed = await openConfirmDialog(question, { signal, onAbortResolveWith: false })
  if (isAllowed) allowed.add(address)
  return isAllowed
}

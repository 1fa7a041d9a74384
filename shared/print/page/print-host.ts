// Small, and without the print page: the print options load it before anybody has printed.
import { globalSlot } from '@quendal/kit/global-slot'

/** Takes printing over from the print window. The title names the document for the printer, and as a file. */
export type PrintHost = (html: string, options: { readonly title: string }) => unknown

const HOST = Symbol.for('quendal.print.host')
const slots = globalThis as { [HOST]?: unknown }

export const hasPrintHost = (): boolean => Boolean(slots[HOST])

/** Answers the function that ends it. */
export function registerPrintHost(host: PrintHost): () => void {
  slots[HOST] = host
  return () => {
    if (slots[HOST] === host) delete slots[HOST]
  }
}

/** The way of a page to the person. A host may let them give it up. */
interface Showing extends Promise<unknown> {
  giveUp?(): void
}

const latest = () => globalSlot('quendal.print.latest', (): { work: Showing | undefined } => ({ work: undefined }))

/** Whether a host has taken the page. What becomes of it then is the host's affair. */
export function printViaHost(html: string, title: string): boolean {
  if (!hasPrintHost()) return false
  try {
    const work = Promise.resolve((slots[HOST] as PrintHost)(html, { title }))
    latest().work = work
    work.catch((error: unknown) => console.error("[@quendal/print] the host's print failed", error))
    return true
  } catch (error) {
    console.error("[@quendal/print] the host's print threw; using the print window instead", error)
    return false
  }
}

/**
 * Prints, and ends when the host is done with the page: when the person sees it. It fails when they never will. A page
 * that comes after they have turned away isn't shown.
 */
export async function untilShown<Result>(
  print: () => Result | Promise<Result>,
  isGivenUp = () => false,
): Promise<Result> {
  const before = latest().work
  const result = await print()
  const { work } = latest()
  if (work === before) return result
  if (isGivenUp()) work?.giveUp?.()
  await work
  return result
}

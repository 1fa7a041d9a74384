import { interpretStoredPage, type PageTree } from '@quendal/code-runtime/stored-page'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { isWebAddress } from '@quendal/kit/outbound'
import type { MouseEvent } from 'react'
import { dataOfEverybody } from './foreign-loads'

/** The parts of the site choose where their links lead, but for the phone menu, whose links are the file's. */
const OWN_PART = '[data-orvek-primitive="island"]:not([data-site-phone-menu])'

/** One after the other, since a file can be nested deeper than functions can call each other. */
function textsIn(value: unknown): ReadonlySet<string> {
  const found = new Set<string>()
  const parts = [value]
  for (const part of parts) {
    if (typeof part === 'string') found.add(part)
    else if (typeof part === 'object' && part !== null) for (const inner of Object.values(part)) parts.push(inner)
  }
  return found
}

/**
 * To be given the presses in a file that knows the person. An address that stands neither in it nor in the site's data, and
 * that nobody else would see there, may hold what the file knows. So it is shown before it opens.
 */
export function showMadeAddresses(tree: PageTree, data: Readonly<Record<string, unknown>>) {
  let known: ReadonlySet<string> | undefined
  const agreed = new Set<string>()
  return (event: MouseEvent): void => {
    const link = event.target instanceof Element ? event.target.closest('a[href], area[href]') : null
    const address = link?.getAttribute('href') ?? ''
    if (!isWebAddress(address) || link?.closest(OWN_PART)) return
    known ??= textsIn([tree, data, interpretStoredPage(tree, dataOfEverybody(data))])
    if (known.has(address)) return
    event.preventDefault()
    event.stopPropagation()
    void loadChunk(() => import('@quendal/rich-content/html/ask-to-open')).then(({ askToOpen }) =>
      askToOpen(address, agreed),
    )
  }
}

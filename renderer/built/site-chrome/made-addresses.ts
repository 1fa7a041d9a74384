import { interpretStoredPage, type PageTree } from '@quendal/code-runtime/stored-page'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { isWebAddress } from '@quendal/kit/outbound'
import type { MouseEvent } from 'react'
import { dataOfEverybody } from './foreign-loads'

/** The parts of the site choose where their links lead, but for the phone menu, whose links are the file's. */
const OWN_PART = '[data-orvek-primitive="island"]:not([data-site-phone-menu])'

function textsIn(value: unknown, found = new Set<string>()): ReadonlySet<string> {
  if (typeof value === 'string') found.add(value)
  else if (typeof value === 'object' && value !== null) for (const part of Object.values(value)) textsIn(part, found)
  return found
}

/**
 * To be given the presses in a file that knows the person. An address that stands neither in it nor in the site's data, and
 * that nobody else would see there, may hold what the file knows. So it is shown before it opens.
 */
export function showMadeAddresses(tree: PageTree, data: Readonly<Record<string, unknown>>) {
  let known: ReadonlySet<string> | undefined
  return (event: MouseEvent): void => {
    const link = event.target instanceof Element ? event.target.closest('a[href], area[href]') : null
    const address = link?.getAttribute('href') ?? ''
    if (!isWebAddress(address) || link?.closest(OWN_PART)) return
    known ??= textsIn([tree, data, interpretStoredPage(tree, dataOfEverybody(data))])
    if (known.has(address)) return
    event.preventDefault()
    event.stopPropagation()
    void loadChunk(() => import('@quendal/rich-content/html/ask-to-open')).then(({ askToOpen }) => askToOpen(address))
  }
}

import { interpretStoredPage, type PageTree } from '@quendal/code-runtime/stored-page'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { isWebAddress } from '@quendal/kit/outbound'
import { isPlatformSite } from '@quendal/rich-content/media/platform-addresses'
import type { MouseEvent } from 'react'
import { dataOfEverybody, pageTellsPerson } from './foreign-loads'

/** The parts of the site choose where their links lead, but for the phone menu, whose links are the file's. */
const OWN_PART = '[data-orvek-primitive="island"]:not([data-site-phone-menu])'

/** A company leads to some pages of another website. Of very many, a file could choose one for each person. */
const MOST_OF_ONE_SITE = 20

const siteOf = (address: string) => URL.parse(address)?.hostname.split('.').slice(-2).join('.')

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
 * To be given the presses in a file that knows the person. An address that doesn't stand in it, and that nobody else would see
 * there, may hold what the file knows, and so may the choice of one out of many. So it is shown before it opens. The site's data
 * has addresses that the platform has made for the person, and texts that the company has written for them.
 */
export function showMadeAddresses(tree: PageTree, data: Readonly<Record<string, unknown>>, isChosenViewer = false) {
  let known: { readonly ofPerson: ReadonlySet<string>; readonly ofAll: readonly string[] } | undefined
  function readKnown() {
    // What is offered to such a person, and where they are, can have names that are for them alone.
    const ofEverybody = isChosenViewer ? { company: data.company } : dataOfEverybody(data)
    const ofAll = [...textsIn([tree, interpretStoredPage(tree, ofEverybody)])].filter(isWebAddress)
    return { ofPerson: textsIn(data), ofAll }
  }
  const mayChoose = pageTellsPerson(tree, isChosenViewer)
  const agreed = new Set<string>()
  return (event: MouseEvent): void => {
    const link = event.target instanceof Element ? event.target.closest('a[href], area[href]') : null
    const address = link?.getAttribute('href') ?? ''
    if (!isWebAddress(address) || link?.closest(OWN_PART)) return
    known ??= readKnown()
    const { ofPerson, ofAll } = known
    const isOfSite = (one: string) => siteOf(one) === siteOf(address)
    // A shop of thirty things is asked about once.
    const isOneOfMany = () => ofAll.filter(isOfSite).length > MOST_OF_ONE_SITE && ![...agreed].some(isOfSite)
    if (isPlatformSite(address) && ofPerson.has(address)) return
    if (ofAll.includes(address) && !(mayChoose && isOneOfMany())) return
    event.preventDefault()
    event.stopPropagation()
    void loadChunk(() => import('@quendal/rich-content/html/ask-to-open')).then(({ askToOpen }) =>
      askToOpen(address, agreed),
    )
  }
}

import { STORED_PAGE_HOOKS, STORED_PAGE_PRIMITIVES } from '@quendal/code-runtime/stored-page'
import { foreignImageAddresses, isPlatformSite } from '@quendal/rich-content/media/platform-addresses'
import { pageDraws, pageReadsMore, pageUsesHook } from '../site-data/site-page-parts'
import type { SiteParts } from './site-parts'

/** What these tell is the same for everybody, or for all visitors of one kind. */
const OF_EVERYBODY: readonly string[] = ['company', 'nav', 'site', 'signIn']
const OF_THE_PERSON = Object.values(STORED_PAGE_HOOKS).filter((key) => !OF_EVERYBODY.includes(key))
const ISLANDS = Object.keys(STORED_PAGE_PRIMITIVES).filter((name) => STORED_PAGE_PRIMITIVES[name]?.cls === 'island')

export const dataOfEverybody = (data: Readonly<Record<string, unknown>>): Record<string, unknown> =>
  Object.fromEntries(OF_EVERYBODY.map((key) => [key, data[key]]))

/** These name what a company offers to the viewer. What it offers to chosen people can have a name for each of them. */
const readsOffers = (compiled: unknown): boolean => ['nav', 'site'].some((key) => pageUsesHook(compiled, key))

/** Whether the file reads, or shows, something that only this person may know. */
export const pageKnowsPerson = (compiled: unknown, isChosenViewer = false): boolean =>
  OF_THE_PERSON.some((key) => pageUsesHook(compiled, key)) ||
  ISLANDS.some((name) => pageDraws(compiled, name)) ||
  (isChosenViewer && readsOffers(compiled))

/** These members of the viewer are the same for all who are signed in, or who run the company. */
const OF_EVERY_VIEWER = ['signedIn', 'related', 'manages', 'accountHref', 'homeHref', 'homeLabel']
/** They look alike for all who are signed in, until somebody opens them. */
const ALIKE: readonly string[] = ['AccountMenu', 'PhoneMenu', 'SignIn']

/**
 * Whether others could find out from the file what only this person may know: it may be higher for one person than for
 * another, name other elements, or use what another file has drawn.
 */
export const pageTellsPerson = (compiled: unknown, isChosenViewer = false): boolean =>
  OF_THE_PERSON.some((key) =>
    key === 'viewer' ? pageReadsMore(compiled, key, OF_EVERY_VIEWER) : pageUsesHook(compiled, key),
  ) ||
  ISLANDS.some((name) => !ALIKE.includes(name) && pageDraws(compiled, name)) ||
  (isChosenViewer && readsOffers(compiled))

/** The other websites that would be asked; none where the platform itself is. */
const askedElsewhere = (address: string, assetOrigin?: string): readonly string[] =>
  foreignImageAddresses(address, assetOrigin ? [assetOrigin] : []).map(({ origin }) => origin)

/**
 * Whether a picture may wait until it comes into view. Another website would learn from that how high the files above it
 * are, which their author can choose by who looks.
 */
export const mayComeLate = (address: unknown, assetOrigin?: string): boolean =>
  typeof address === 'string' && askedElsewhere(address, assetOrigin).length === 0

/** Whether such an element loads what it names once, and also where it isn't drawn. Parts of drawings may be copied. */
export const loadsAnywhere = (tag: string): boolean => /^(?:img|source|video|audio|track)$/i.test(tag)

export interface Knowing {
  /** The file itself knows something of the person. */
  readonly file: boolean
  /** Some file of the page tells it to the others. */
  readonly page: boolean
}

/**
 * What a company's file loads from other websites. Its author chooses the addresses, and can put into them, or tell by
 * which of them are asked for, all that the file knows of the person. Such a file waits until the person lets it.
 */
export class ForeignLoads {
  readonly #held = new Set<string>()

  constructor(
    private readonly knowing: Knowing,
    private readonly parts: Pick<SiteParts, 'assetOrigin' | 'loadsFrom'>,
    /** Of pictures that tell nobody who looks at the file. */
    private readonly known: readonly unknown[] = [],
  ) {}

  /** The websites that were held back. */
  get held(): readonly string[] {
    return [...this.#held]
  }

  readonly lets = (address: string): boolean =>
    !this.knowing.file || this.known.includes(address) || this.#isLet(address)

  /** For what loads only where it is drawn. Whether it is, another file of the page can decide. */
  get letsWhereDrawn(): ((address: string) => boolean) | undefined {
    return this.knowing.file || this.knowing.page ? (address) => this.#isLet(address) : undefined
  }

  #isLet(address: string): boolean {
    const { assetOrigin, loadsFrom = [] } = this.parts
    const waiting = askedElsewhere(address, assetOrigin).filter((site) => !loadsFrom.includes(site))
    for (const site of waiting) if (!isPlatformSite(site)) this.#held.add(site)
    return waiting.length === 0
  }
}

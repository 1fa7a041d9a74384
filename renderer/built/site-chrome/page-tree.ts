import { type PageTree, STORED_PAGE_PRIMITIVES } from '@quendal/code-runtime/stored-page'
import { textsOf } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'

export interface StoredPageTree extends PageTree {
  readonly v: 1
  readonly kind: 'tree'
  /** The names of the site's parts that it draws. */
  readonly uses: readonly string[]
}

const isComponent = (value: unknown) => isRecord(value) && Array.isArray(value.ps) && Array.isArray(value.lets)

/** The stored value as a page tree; null for anything else. What lies deeper is checked while it is drawn. */
export function readPageTree(stored: unknown): StoredPageTree | null {
  if (!isRecord(stored) || stored.v !== 1 || stored.kind !== 'tree') return null
  const { main, components, client } = stored
  if (!isComponent(main) || !isRecord(components) || !Object.values(components).every(isComponent)) return null
  const isClient = isRecord(client) && typeof client.source === 'string'
  return {
    v: 1,
    kind: 'tree',
    uses: textsOf(stored.uses),
    main: main as unknown as PageTree['main'],
    components: components as PageTree['components'],
    client: isClient
      ? ({ ...client, islands: textsOf(client.islands), hooks: textsOf(client.hooks) } as unknown as PageTree['client'])
      : null,
  }
}

/** The parts that the tree names and this page cannot draw, as when the platform has learned new ones. */
export const unknownPageParts = ({ uses }: StoredPageTree): string[] =>
  uses.filter((name) => ownValue(STORED_PAGE_PRIMITIVES, name) === undefined)

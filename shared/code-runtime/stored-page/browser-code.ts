/*
 * Prepares what a page file's browser code needs to run: the site data it asks for, and the texts
 * of its module. Data is chosen by the hooks that the code uses and by the account parts that its
 * source names, so a file without browser code gets none. Addresses for the account parts pass
 * `isSafeAddress` before they are handed on.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { PageClientCode, PageTree } from './page-tree'
import { viewerForPages } from './page-viewer'
import { ACCOUNT_KEY, ACCOUNT_PARTS, STORED_PAGE_HOOKS } from './primitives'
import { isSafeAddress } from './safe-address'

export interface AccountAddresses {
  readonly profileHref?: unknown
  readonly signInHref?: unknown
}

/**
 * The `\b` keeps a longer word that merely begins with a part's name from matching.
 */
const NAMES_ACCOUNT_PART = new RegExp(`<(?:${ACCOUNT_PARTS.join('|')})\\b`)

/** The site data that the browser code of a file asks for, by its keys. */
export function storedPageHookValues(
  { client }: PageTree,
  data: Readonly<Record<string, unknown>>,
  addresses: AccountAddresses,
): Record<string, unknown> {
  const values: Record<string, unknown> = {}
  if (!client) return values
  const viewer = viewerForPages(ownValue(data, 'viewer'))
  for (const hook of client.hooks) {
    const key = ownValue<string>(STORED_PAGE_HOOKS, hook)
    // The viewer is given as `viewerForPages` made it, not as it stands in `data`.
    if (key === 'viewer') values.viewer = viewer
    else if (key && ownValue(data, key) !== undefined) values[key] = data[key]
  }
  // An account part needs these values even when no hook of the file asks for them.
  if (NAMES_ACCOUNT_PART.test(client.source)) {
    values.viewer = viewer
    values[ACCOUNT_KEY] = accountValue(viewer, addresses)
  }
  return values
}

function accountValue(
  { accountHref, signedIn, homeHref, homeLabel }: Readonly<Record<string, unknown>>,
  { profileHref, signInHref }: AccountAddresses,
): Record<string, string> {
  // The home address and its label go together: if either is unfit, or nobody is signed in, both
  // are left out.
  const hasHome = signedIn === true && isSafeAddress(homeHref) && typeof homeLabel === 'string' && homeLabel !== ''
  return {
    ...(isSafeAddress(accountHref) && { accountHref }),
    ...(hasHome && { homeHref, homeLabel }),
    ...(isSafeAddress(profileHref) && { profileHref }),
    ...(isSafeAddress(signInHref) && { signInHref }),
  }
}

const DEFAULT_EXPORT = '__OrvekDefault'

/** The two texts from which the module of a file's browser code is built: its body, and the entries of its parts. */
export function pageClientModuleBody({ source, defaultAt, islands }: PageClientCode): { body: string; parts: string } {
  // The islands `default` and `Cart` give `"default": __OrvekDefault, "Cart": Cart`.
  const entries = islands.map((name) =>
    name === 'default' ? `"default": ${DEFAULT_EXPORT}` : `${JSON.stringify(name)}: ${name}`,
  )
  return { body: bodyOf(source, defaultAt), parts: entries.join(', ') }
}

function bodyOf(source: string, defaultAt: PageClientCode['defaultAt']): string {
  // The constant is declared even without a default export, so the name can be relied on.
  if (!defaultAt) return `${source}\nconst ${DEFAULT_EXPORT} = null;`
  // For `export default Cart;` the offsets 0, 15 and 20 give `const __OrvekDefault = Cart;`. The
  // semicolon is cut from the value first, because one is added again.
  const [start, expression, end] = defaultAt
  const value = source.slice(expression, end).replace(/;\s*$/, '')
  return `${source.slice(0, start)}const ${DEFAULT_EXPORT} = ${value};${source.slice(end)}`
}

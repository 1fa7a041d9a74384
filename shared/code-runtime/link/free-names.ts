import { SET_NON_ICON_EXPORTS } from '@quendal/icons/icon-set'
import { ownValue } from '@quendal/kit/own-value'
import type { CompiledModule, NameUse } from '../transform'
import type { LinkScope } from './link-scope'
import { isCapitalised } from './module-object'
import { UnresolvedImport } from './unresolved-import'

/** Names of the language and the page. No note ever stands for one of these. */
const KNOWN_GLOBAL_NAMES: ReadonlySet<string> = new Set([
  'React',
  'Object',
  'Array',
  'String',
  'Number',
  'Boolean',
  'Date',
  'Math',
  'JSON',
  'Promise',
  'Error',
  'TypeError',
  'RangeError',
  'RegExp',
  'Map',
  'Set',
  'WeakMap',
  'WeakSet',
  'Symbol',
  'Proxy',
  'Reflect',
  'Intl',
  'URL',
  'FormData',
  'Headers',
  'Request',
  'Response',
  'AbortController',
  'HTMLElement',
  'SVGElement',
  'Event',
  'MouseEvent',
  'KeyboardEvent',
  'HTMLInputElement',
  'HTMLTextAreaElement',
  'HTMLSelectElement',
  'HTMLButtonElement',
  'HTMLDivElement',
  'HTMLFormElement',
  'Node',
  'Element',
  'Document',
  'Window',
  'Infinity',
  'NaN',
  'Fragment',
])

/** What the compiled code is given as `require`, `module` and `exports` of its own. */
const OWN_NAMES: readonly string[] = ['require', 'module', 'exports']

/** The values of the names that a file uses and does not declare. */
export function valuesFor({ freeNames }: CompiledModule, scope: LinkScope): Map<string, unknown> {
  const given = new Map<string, unknown>()
  for (const [name, use] of freeNames) {
    if (OWN_NAMES.includes(name) || name.startsWith('__')) continue
    // There are icons called Map and File: `<Map />` means the icon, but `new Map()` never does.
    const isOfPage = use !== 'tag' && Object.hasOwn(globalThis, name)
    if (isOfPage && !scope.alwaysGiven.has(name)) continue
    const value = scope.values.has(name) ? scope.values.get(name) : componentFor(name, use, scope)
    if (value !== undefined) given.set(name, value)
  }
  return given
}

/** An icon of this name, else a note; nothing for names that can be neither. */
function componentFor(name: string, use: NameUse, scope: LinkScope): unknown {
  const isKnown = KNOWN_GLOBAL_NAMES.has(name)
  if (!isCapitalised(name) || (isKnown && use !== 'tag')) return undefined
  // What the icon set exports beside its icons throws when it is drawn like one.
  const sets = SET_NON_ICON_EXPORTS.includes(name) ? [] : scope.safeProxies
  const icon = sets.map((exports) => ownValue(exports, name)).find((value) => value !== undefined)
  if (icon !== undefined || isKnown) return icon
  scope.noteMiss(name, null)
  return UnresolvedImport(name)
}

import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import type { ComponentType } from 'react'

/** In the order of every menu. Rows with other ids are never shown. */
export const BLOCK_MENU_ROW_ORDER = [
  'controls',
  'fullscreen',
  'window',
  'copy',
  'download',
  'print',
  'calendar',
  'tasks',
  'chart',
  'data',
  'source',
  'hide',
  'attach_code',
  'attach_text',
  'attach_screenshot',
  'canvas',
  'versions',
] as const

export interface BlockMenuRow {
  readonly id: (typeof BLOCK_MENU_ROW_ORDER)[number]
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  /** Why it is disabled, or what it does. */
  readonly reason?: string
  /** The embedding gives it, so that no block's presentation leaves it out. */
  readonly host?: boolean
  run(): void
}

/** Always holds the row of the latest draw. */
export interface BlockMenuRowHolder {
  row?: BlockMenuRow
}

type Listener = () => void
type Stop = () => void

interface Scope {
  /** Those who hold a row, by its id. The last one counts. */
  readonly rows: Map<string, readonly BlockMenuRowHolder[]>
  readonly listeners: Set<Listener>
}

const registry = () =>
  globalSlot('quendal.rich-content.block-menu-rows', () => ({
    /** By the element around the block that the rows belong to. */
    scopes: new WeakMap<Element, Scope>(),
    /** Those who hear of all rows. */
    listeners: new Set<Listener>(),
    /** Told of an element that has become a scope while blocks were drawn in it. */
    newScopeListeners: new Set<(scope: Element) => void>(),
  }))

/** Marks the elements that rows belong to. */
const SCOPE_ATTR = 'data-block-menu'

export const blockMenuScopeAround = (element: Element | null | undefined): Element | null =>
  element?.closest(`[${SCOPE_ATTR}]`) ?? null

function scopeAt(element: Element): Scope {
  const { scopes, newScopeListeners } = registry()
  const known = scopes.get(element)
  if (known) return known
  const scope: Scope = { rows: new Map(), listeners: new Set() }
  scopes.set(element, scope)
  if (!element.hasAttribute(SCOPE_ATTR)) {
    element.setAttribute(SCOPE_ATTR, '')
    for (const tell of [...newScopeListeners]) tell(element)
  }
  return scope
}

export function tellRowsChanged(scope: Element): void {
  const listeners = [...scopeAt(scope).listeners, ...registry().listeners]
  tellEach(listeners, '[rich-content] a listener of block menus threw', (listener) => listener())
}

/** With a place, only changes of rows that apply there are told: a page may have hundreds of blocks. */
export function subscribeBlockMenuRows(listener: Listener, place?: Element): Stop {
  if (!place) return listen(registry().listeners, listener)
  const join = () => {
    const stops: Stop[] = []
    for (let scope = blockMenuScopeAround(place); scope; scope = blockMenuScopeAround(scope.parentElement)) {
      stops.push(listen(scopeAt(scope).listeners, listener))
    }
    return stops
  }
  let stops = join()
  const leave = () => {
    for (const stop of stops) stop()
  }
  const stopHearing = listen(registry().newScopeListeners, (scope) => {
    if (!scope.contains(place)) return
    leave()
    stops = join()
  })
  return () => {
    stopHearing()
    leave()
  }
}

/** Gives the rows to the element until the returned function is called. */
export function holdRows(element: Element, holders: ReadonlyMap<string, BlockMenuRowHolder>): Stop {
  const { rows } = scopeAt(element)
  for (const [id, holder] of holders) rows.set(id, [...(rows.get(id) ?? []), holder])
  tellRowsChanged(element)
  return () => {
    for (const [id, holder] of holders) rows.set(id, rows.get(id)?.filter((other) => other !== holder) ?? [])
    tellRowsChanged(element)
  }
}

/** The rows that apply to a place in the page. Of two with one id the nearer counts. */
export function collectBlockMenuRows(node: Node | null): BlockMenuRow[] {
  const { scopes } = registry()
  const found = new Map<string, BlockMenuRow>()
  let element = node instanceof Element ? node : (node?.parentElement ?? null)
  for (; element; element = element.parentElement) {
    for (const [id, holders] of scopes.get(element)?.rows ?? []) {
      const holder = holders.at(-1)
      if (!holder?.row || found.has(id)) continue
      // A menu may stay open while its block is drawn anew, as one that still arrives.
      found.set(id, { ...holder.row, run: () => holder.row?.run() })
    }
  }
  return BLOCK_MENU_ROW_ORDER.flatMap((id) => found.get(id) ?? [])
}

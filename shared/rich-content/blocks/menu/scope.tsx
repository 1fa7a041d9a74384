import { globalSlot } from '@quendal/kit/global-slot'
import { sharedContext } from '@quendal/kit/shared-context'
import { BLOCK_MENU_ROWS } from '@quendal/rich-content/contexts/block-menu-options'
import { type ReactNode, type RefObject, use, useLayoutEffect, useRef, useState } from 'react'
import { useBlockMenuOptions } from './contexts'
import { type BlockMenuRow, type BlockMenuRowHolder, holdRows, tellRowsChanged } from './rows'

type Rows = readonly (BlockMenuRow | null | undefined | false)[]

const ScopeContext = sharedContext<Element | null>('@quendal/rich-content/block-menu-scope', null)

/** Around a block's view: the rows that views inside register belong to this block. */
export function BlockMenuScope({ children }: { children?: ReactNode }) {
  const [scope, setScope] = useState<HTMLDivElement | null>(null)
  return (
    <div ref={setScope} data-block-menu="" className="contents">
      <ScopeContext value={scope}>{children}</ScopeContext>
    </div>
  )
}

const wordsOf = ({ label, disabled = false, reason = '' }: BlockMenuRow) => [label, disabled, reason].join('\0')

/** The rows that the block's presentation lets through. */
function useAllowedRows(rows: Rows): BlockMenuRow[] {
  const allowed = useBlockMenuOptions()?.menu_rows
  return rows.filter((row): row is BlockMenuRow => {
    if (!row) return false
    const governed = BLOCK_MENU_ROWS.find((id) => id === row.id)
    return !allowed || !governed || row.host === true || allowed.includes(governed)
  })
}

/** Answers what has to run after each draw, with the element that the rows belong to. */
function useHeldRows(given: Rows) {
  const rows = useAllowedRows(given)
  const holders = useRef(new Map<string, BlockMenuRowHolder>())
  /** Menus read the newest row, and hear of it when its words have changed. */
  const update = (scope: Element | null): void => {
    let isChanged = false
    for (const row of rows) {
      const holder = holders.current.get(row.id) ?? {}
      if (holder.row && wordsOf(holder.row) !== wordsOf(row)) isChanged = true
      holder.row = row
      holders.current.set(row.id, holder)
    }
    if (scope && isChanged) tellRowsChanged(scope)
  }
  const ids = rows.map(({ id }) => id).join('|')
  const hold = (scope: Element | null) => {
    if (!scope || !ids) return
    return holdRows(scope, new Map(ids.split('|').map((id) => [id, holders.current.get(id) ?? {}])))
  }
  return { update, hold, ids }
}

/** Adds rows to the menu of the block around. Their order is that of `BLOCK_MENU_ROW_ORDER`. */
export function useBlockMenuRows(rows: Rows): void {
  const scope = use(ScopeContext)
  const { update, hold, ids } = useHeldRows(rows)
  useLayoutEffect(() => update(scope))
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows with the same ids stay where they are.
  useLayoutEffect(() => hold(scope), [scope, ids])
}

export const useBlockMenuRow = (row: BlockMenuRow | null | undefined | false): void => useBlockMenuRows([row])

/** For a view that is no block but offers rows of its own: they belong to the referenced element. */
export function useBlockMenuRowsOnRef(ref: RefObject<Element | null>, rows: Rows): void {
  const [scope, setScope] = useState<Element | null>(null)
  const { update, hold, ids } = useHeldRows(rows)
  useLayoutEffect(() => {
    setScope(ref.current)
    update(scope)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows with the same ids stay where they are.
  useLayoutEffect(() => hold(scope), [scope, ids])
}

const claimedScopes = () => globalSlot('quendal.rich-content.claimed-block-menus', () => new WeakSet<Element>())

export const isClaimedScope = (scope: Element): boolean => claimedScopes().has(scope)

/** Says that a menu of the view's own shows the rows of the block around, so that no header does. */
export function useOverflowMenuClaim(isClaiming: boolean): void {
  const scope = use(ScopeContext)
  useLayoutEffect(() => {
    if (!scope || !isClaiming || isClaimedScope(scope)) return
    claimedScopes().add(scope)
    tellRowsChanged(scope)
  }, [scope, isClaiming])
}

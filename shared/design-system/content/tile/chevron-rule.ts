import { isText } from '@quendal/design-system/children'
import { ChevronDownGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { ChevronDownIcon15, ChevronRightIcon15 } from '@quendal/icons/icons-15'
import { isValidElement, type ReactNode, useEffect } from 'react'

/**
 * Our own chevrons are known by their components, since a built page has no names of functions; those of an icon set
 * are known by their names.
 */
const OWN_CHEVRONS: readonly unknown[] = [ChevronDownGlyph, ChevronRightGlyph, ChevronDownIcon15, ChevronRightIcon15]
const CHEVRON_NAME = /^(Lucide)?Chevron(Right|Down)(Icon)?$/

function isChevron(node: ReactNode): boolean {
  if (!isValidElement(node)) return false
  const { displayName, name } = Object(node.type) as { displayName?: string; name?: string }
  return OWN_CHEVRONS.includes(node.type) || CHEVRON_NAME.test(displayName ?? name ?? '')
}

/**
 * What a tile draws at its end. A chevron says that a row folds or has a menu, so a tile that leads elsewhere has none.
 */
export function useChevronRule(title: ReactNode, end: ReactNode, childRoot: ReactNode): ReactNode {
  const navigates = isValidElement<{ href?: unknown }>(childRoot) && childRoot.props.href != null
  const isRefused = navigates && isChevron(end)
  useEffect(() => {
    if (!isRefused) return
    const name = isText(title) ? title : '(tile)'
    console.error(
      `[chevron-law] Tile "${name}" navigates, so its chevron is not drawn; give the row a menu or fold instead.`,
    )
  })
  return isRefused ? null : end
}

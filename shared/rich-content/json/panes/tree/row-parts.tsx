import type { DataAttributes } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { TreeDisclosureButton } from '@quendal/design-system/disclosure'
import { formatCount } from '@quendal/kit/format'
import type { ReactNode } from 'react'
import { SubbarButton } from '../../viewer/bars'
import type { TreeRow } from './rows'

const FIRST_PX = 8
const LEVEL_PX = 14
/** What is left for a row's words however deep it stands; the tree then scrolls sideways. */
const LEAST_WORDS_PX = 280

interface TreeIndentProps extends DataAttributes {
  depth: number
  className?: string
  children: ReactNode
}

/** A row at its depth, with a thin line for each level above. */
export const TreeIndent = ({ depth, className, children, ...attributes }: TreeIndentProps) => (
  <div
    {...attributes}
    style={{ paddingInlineStart: FIRST_PX, minWidth: FIRST_PX + depth * LEVEL_PX + LEAST_WORDS_PX }}
    className={cn('flex items-start pe-1', className)}
  >
    {depth > 0 && (
      <span
        aria-hidden
        className="shrink-0 self-stretch"
        style={{
          width: depth * LEVEL_PX,
          backgroundImage: `repeating-linear-gradient(to right, transparent 0 7px, var(--color-border) 7px 8px, transparent 8px ${LEVEL_PX}px)`,
        }}
      />
    )}
    {children}
  </div>
)

/** The tree's own arrow keys do the same, so Tab passes it by. */
export const TreeToggle = ({ isOpen, onToggle }: { isOpen: boolean; onToggle(): void }) => (
  <span className="flex h-[1.55em] w-4 shrink-0 items-center justify-center">
    <TreeDisclosureButton expanded={isOpen} tabIndex={-1} className="shrink-0" onClick={onToggle} />
  </span>
)

interface TreeMoreButtonProps {
  row: TreeRow & { type: 'more' }
  isActive: boolean
  onPress(): void
}

export const TreeMoreButton = ({ row, isActive, onPress }: TreeMoreButtonProps) => (
  <TreeIndent depth={row.node.depth + 1}>
    <SubbarButton tabIndex={isActive ? 0 : -1} onClick={onPress}>
      {`Show more (${formatCount(row.left)} left)`}
    </SubbarButton>
  </TreeIndent>
)

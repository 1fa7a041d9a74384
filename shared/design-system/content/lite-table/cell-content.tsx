import { useHostJson } from '@quendal/design-system/host-json'
import { getTapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { jsonOf } from '@quendal/kit/unknown-value'
import type { ReactNode } from 'react'
import { liteCellText } from './cell-text'
import { type LiteColumn, valueIn } from './columns'

const isPlain = (value: unknown) => typeof value !== 'object' || value === null || value instanceof Date
const isTree = (value: unknown) => !isPlain(value) && !(Array.isArray(value) && value.every(isPlain))

function Tree({ value }: { value: unknown }) {
  const Viewer = useHostJson()
  // A value that holds itself would take the viewer down.
  if (!Viewer || jsonOf(value) === undefined) return liteCellText(value)
  return <Viewer value={value} readOnly defaultCollapsed maxHeight={72} />
}

function LiteLink({ href, children }: { href: string; children: ReactNode }) {
  const Link = getTapTargetLinkComponent()
  const shared = { 'data-lite-link': '', className: 'focus-ring rounded-xs hover:underline' }
  return Link ? (
    <Link href={href} prefetch={false} {...shared}>
      {children}
    </Link>
  ) : (
    <a href={href} {...shared}>
      {children}
    </a>
  )
}

interface CellContentProps<Row> {
  column: LiteColumn<Row>
  row: Row
  index: number
  /** The row's own address, in the column that leads there. */
  rowHref?: string | null
}

export function CellContent<Row>({ column, row, index, rowHref }: CellContentProps<Row>) {
  const value = column.cell ? undefined : valueIn(column, row)
  const content = column.cell ? column.cell(row, index) : isTree(value) ? <Tree value={value} /> : liteCellText(value)
  const href = safeHref((column.href ? column.href(row) : rowHref) ?? undefined)
  return href && content !== '' ? <LiteLink href={href}>{content}</LiteLink> : content
}

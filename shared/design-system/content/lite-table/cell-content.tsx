import { flag } from '@quendal/design-system/attributes'
import { useHostJson } from '@quendal/design-system/host-json'
import { getTapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { valueIn } from '@quendal/design-system/rows/column-value'
import { jsonOf } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import { type ReactNode, useState } from 'react'
import { liteCellText } from './cell-text'
import type { LiteColumn } from './columns'

const isPlain = (value: unknown) => typeof value !== 'object' || value === null || value instanceof Date
const isTree = (value: unknown) => !isPlain(value) && !(Array.isArray(value) && value.every(isPlain))

/** More of a value has no room in one line. */
const LONGEST_LINE = 200
const VIEWER_PX = 240

/** One line of the value, and the viewer with its tools once that is pressed. */
function Tree({ value }: { value: unknown }) {
  const Viewer = useHostJson()
  const [isOpen, setOpen] = useState(false)
  const text = liteCellText(value)
  // A value that holds itself would take the viewer down.
  if (!Viewer || jsonOf(value) === undefined) return text
  return (
    <>
      <button
        type="button"
        aria-expanded={isOpen}
        className="focus-ring block max-w-full truncate rounded-xs text-start hover:underline"
        onClick={() => setOpen(!isOpen)}
      >
        {wholeStart(text, LONGEST_LINE)}
      </button>
      {isOpen && <Viewer value={value} readOnly maxHeight={VIEWER_PX} />}
    </>
  )
}

interface LiteLinkProps {
  href: string
  /** It leads to the row's own address, so a press on the row follows it. */
  isRows?: boolean
  /** Nobody sees it: it only takes the row's press. */
  hidden?: boolean
  children?: ReactNode
}

function LiteLink({ href, isRows, hidden, children }: LiteLinkProps) {
  const Link = getTapTargetLinkComponent()
  const shared = {
    hidden,
    'data-lite-link': '',
    'data-lite-row-link': flag(isRows),
    className: hidden ? undefined : 'focus-ring rounded-xs hover:underline',
  }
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
  /** The row's own address, in its first cell. */
  rowHref?: string | null
}

export function CellContent<Row>({ column, row, index, rowHref }: CellContentProps<Row>) {
  const value = column.cell ? undefined : valueIn(column, row)
  // A link has no room for another control.
  const opensTree = !column.cell && isTree(value) && !column.href && !rowHref
  const content = column.cell ? column.cell(row, index) : opensTree ? <Tree value={value} /> : liteCellText(value)
  const isEmpty = content === '' || content === null || content === undefined || content === false
  const isRows = !column.href && !isEmpty
  const [toRow, shown] = [rowHref, column.href ? column.href(row) : rowHref].map((href) => safeHref(href ?? undefined))
  return (
    <>
      {shown && !isEmpty ? (
        <LiteLink href={shown} isRows={isRows}>
          {content}
        </LiteLink>
      ) : (
        content
      )}
      {toRow && !isRows && <LiteLink href={toRow} isRows hidden />}
    </>
  )
}

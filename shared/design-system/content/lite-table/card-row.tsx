import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { memo } from 'react'
import { CellContent } from './cell-content'
import { hasEndCell, type LiteRowProps } from './parts'
import { RowCheckbox, RowEnd, rowProps } from './row-parts'

function CardRow<Row>(own: LiteRowProps<Row>) {
  const { row, index, parts } = own
  const [title, ...others] = parts.drawn.filter(({ column }) => !column.mobileHidden)
  const { className, ...marks } = rowProps(own)
  return (
    <li data-mac-card="" {...marks} className={cn('flex min-w-0 flex-col gap-1 rounded-lg border p-3', className)}>
      <div className="flex min-w-0 flex-wrap items-start justify-end gap-x-2">
        {/* What stands at the row's end goes below a name that would get less room than this. */}
        <div className="flex min-w-[min(7rem,100%)] flex-1 items-center gap-2 self-stretch">
          <RowCheckbox {...own} />
          <div className="wrap-anywhere min-w-0 flex-1 font-semibold">
            {title && <CellContent column={title.column} row={row} index={index} rowHref={own.href} />}
          </div>
        </div>
        {hasEndCell(parts) && <RowEnd {...own} />}
      </div>
      {others.length > 0 && (
        <dl className="grid grid-cols-[minmax(0,auto)_minmax(0,1fr)] gap-x-3 gap-y-0.5">
          {others.map(({ id, label, column }) => (
            <div key={id} className="contents">
              <dt data-mac-card-label="" className="wrap-anywhere text-muted-foreground">
                {label}
              </dt>
              <dd
                data-mac-numeric={flag(column.align === 'right')}
                data-lite-cell-no-open={flag(column.opensRow === false)}
                className="wrap-anywhere min-w-0"
              >
                <CellContent column={column} row={row} index={index} />
              </dd>
            </div>
          ))}
        </dl>
      )}
    </li>
  )
}

export const LiteCardRow = memo(CardRow) as typeof CardRow

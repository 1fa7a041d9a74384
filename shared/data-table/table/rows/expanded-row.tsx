import { useTable } from '@quendal/data-table/model/table-model'
import { cn } from '@quendal/design-system/cn'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useLayoutEffect, useRef } from 'react'
import { cellsInRow } from './empty-body'
import { useOpenedHeights } from './opened-heights'
import { type RowBasis, useRowBasis } from './row-basis'

interface ExpandedRowProps<Row> {
  id: string
  /** With the changes that aren't saved yet. */
  row: Row
  source: Row
}

/** What a row shows below itself when it is opened out. */
export function ExpandedRow<Row>({ id, row, source }: ExpandedRowProps<Row>) {
  const { settings } = useTable<Row>()
  const basis = useRowBasis<Row>()
  const heights = useOpenedHeights()
  const element = useRef<HTMLTableRowElement>(null)
  useLayoutEffect(() => {
    const opened = element.current
    if (!opened) return
    const tell = () => heights.set(id, opened.offsetHeight)
    tell()
    const sizes = new ResizeObserver(tell)
    sizes.observe(opened)
    return () => sizes.disconnect()
  }, [heights, id])
  const { expandedRow } = settings
  return (
    <tr ref={element} data-orvek-table-expanded-detail={id}>
      <td colSpan={cellsInRow(basis as RowBasis<unknown>)} className={cn('p-0', expandedRow?.className)}>
        <div data-orvek-table-expanded-body="">
          <HostBoundary what="details of a row" part={source}>
            <Details row={row} source={source} render={expandedRow?.render} handlers={basis.handlers} />
          </HostBoundary>
        </div>
      </td>
    </tr>
  )
}

type DetailsProps<Row> = Omit<ExpandedRowProps<Row>, 'id'> & {
  render: NonNullable<ReturnType<typeof useTable<Row>>['settings']['expandedRow']>['render'] | undefined
  handlers: ReturnType<typeof useRowBasis<Row>>['handlers']
}

const Details = <Row,>({ row, source, render, handlers }: DetailsProps<Row>) =>
  render?.(row, handlers.current.buildRecordControls(source))

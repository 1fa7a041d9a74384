import { useTable } from '@quendal/data-table/table/core/table-model'
import { TableBody } from './table-body'
import { TableHead } from './table-head'

/** The head and the rows, in the box in which they scroll. */
export function TableGrid() {
  const { scrollBox } = useTable()
  return (
    <div data-orvek-table-scroll-frame="" className="relative min-w-0">
      <div ref={scrollBox} className="overflow-auto">
        <table className="w-full border-separate border-spacing-0">
          <TableHead />
          <TableBody />
        </table>
      </div>
    </div>
  )
}

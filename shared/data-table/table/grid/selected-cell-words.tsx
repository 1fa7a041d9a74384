import type { GridController } from '@quendal/data-table/model/grid/grid-controller'
import { useStored } from '@quendal/data-table/model/live/stores'

/** Says to screen readers where the selection is. */
export function SelectedCellWords({ controller }: { controller: GridController }) {
  const words = useStored(controller.marks, () => controller.words())
  return (
    <span role="status" className="sr-only">
      {words}
    </span>
  )
}

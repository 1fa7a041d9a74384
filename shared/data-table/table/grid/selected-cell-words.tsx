import { useStored } from '@quendal/data-table/model/live/stores'
import type { GridController } from '../../model/grid/grid-controller'

/** Says to screen readers where the selection is. */
export function SelectedCellWords({ controller }: { controller: GridController }) {
  const words = useStored(controller.marks, () => controller.words())
  return (
    <span role="status" className="sr-only">
      {words}
    </span>
  )
}

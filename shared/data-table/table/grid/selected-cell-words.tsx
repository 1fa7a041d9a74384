/*
 * Renders the controller's description of the selection into a visually hidden status element,
 * reading it through the marks store. The id lets another element refer to it as its description.
 */
import type { GridController } from '@quendal/data-table/model/grid/grid-controller'
import { useStored } from '@quendal/data-table/model/live/stores'

interface SelectedCellWordsProps {
  id: string
  controller: GridController
}

/** Says to screen readers where the selection is. */
export function SelectedCellWords({ id, controller }: SelectedCellWordsProps) {
  const words = useStored(controller.marks, () => controller.words())
  return (
    <span id={id} role="status" className="sr-only">
      {words}
    </span>
  )
}

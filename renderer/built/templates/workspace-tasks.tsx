/*
 * Puts MyDay above the placed sheets and checklists; only the latter get an empty text here.
 */
import { MyDay } from '@quendal/site'
import { SectionPage } from './pieces/page'
import { PlacedItems } from './pieces/placed'

export default function WorkspaceTasks() {
  return (
    <SectionPage line="What is to be done.">
      <MyDay />
      <PlacedItems icon="list-checks" empty="No sheet or checklist is here yet." />
    </SectionPage>
  )
}

/*
 * Shows the forms placed in this section, or a line saying there are none, and below them the
 * requests already sent, which add nothing while mine.lists is empty.
 */
import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { SentRequests } from './pieces/mine'
import { SectionPage } from './pieces/page'
import { PlacedItems } from './pieces/placed'

export default function Forms() {
  const mine: SiteData['mine'] = useMine()
  return (
    <SectionPage line="Ask us, tell us or send us something.">
      <PlacedItems
        icon="clipboard-list"
        empty="There is no form to fill in yet. Until there is one, just write to us."
      />
      <SentRequests lists={mine.lists} />
    </SectionPage>
  )
}

/*
 * Shows the lists of requests from useMine, with an invitation below when there are none.
 */
import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { SentRequests } from './pieces/mine'
import { Invitation, SectionPage } from './pieces/page'

export default function WorkspaceInbox() {
  const mine: SiteData['mine'] = useMine()
  // No lists at all counts as the company's view, and so does one company list among others. Only
  // lists without that scope give "What you have sent."
  const isCompanys = mine.lists.length === 0 || mine.lists.some((list) => list.scope === 'company')
  return (
    <SectionPage line={isCompanys ? 'What has come in through the company’s forms.' : 'What you have sent.'}>
      <SentRequests lists={mine.lists} />
      {mine.lists.length === 0 && (
        <Invitation icon="inbox" line="All is answered. What comes in through your forms shows here." />
      )}
    </SectionPage>
  )
}

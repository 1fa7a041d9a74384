import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { SentRequests } from './pieces/mine'
import { Invitation, SectionPage } from './pieces/page'

export default function WorkspaceInbox() {
  const mine: SiteData['mine'] = useMine()
  return (
    <SectionPage line="What has come in through the company’s forms.">
      <SentRequests lists={mine.lists} />
      {mine.lists.length === 0 && (
        <Invitation icon="inbox" line="All is answered. What comes in through your forms shows here." />
      )}
    </SectionPage>
  )
}

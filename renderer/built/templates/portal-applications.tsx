/*
 * Shows the forms a person can start an application with, then the requests already sent.
 */
import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { FormsToFillIn, SentRequests } from './pieces/mine'
import { Invitation, SectionPage } from './pieces/page'

export default function PortalApplications() {
  const mine: SiteData['mine'] = useMine()
  // Both lists draw nothing when they are empty, so the invitation keeps the page from being
  // blank. One form or one list of requests is enough to leave it out.
  return (
    <SectionPage line="Start an application, or open one you have.">
      <FormsToFillIn forms={mine.forms} />
      <SentRequests lists={mine.lists} />
      {mine.forms.length + mine.lists.length === 0 && (
        <Invitation
          icon="clipboard-check"
          line="There is nothing to apply for right now. When there is, you start here."
        />
      )}
    </SectionPage>
  )
}

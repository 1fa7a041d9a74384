/*
 * Draws a lookup, then the requests from useMine, then the contact piece. SentRequests gets the
 * lists even when there are none, and the invitation joins it below only at a length of zero.
 */
import { StatusLookup, useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { SentRequests } from './pieces/mine'
import { Invitation, SectionPage } from './pieces/page'

export default function Status() {
  const mine: SiteData['mine'] = useMine()
  return (
    <SectionPage line="Everything that you have sent us, and how far it is.">
      <StatusLookup />
      <SentRequests lists={mine.lists} />
      {mine.lists.length === 0 && (
        <Invitation icon="list-checks" line="You have sent us nothing yet. What you send shows here." />
      )}
      <Contact />
    </SectionPage>
  )
}

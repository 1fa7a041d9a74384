/*
 * Shows a person's messages, or an invitation when there are none, and then how to reach the
 * company.
 */
import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { Messages } from './pieces/mine'
import { Invitation, SectionPage } from './pieces/page'

export default function PortalMessages() {
  const mine: SiteData['mine'] = useMine()
  // Contact stands outside the choice, so its details follow in both cases, provided the company
  // has given some.
  return (
    <SectionPage line="Talk with our team.">
      {mine.messages.length > 0 ? (
        <Messages messages={mine.messages} />
      ) : (
        <Invitation
          icon="message-square"
          line="There is no message yet. Write one below anything that we share with you."
        />
      )}
      <Contact />
    </SectionPage>
  )
}

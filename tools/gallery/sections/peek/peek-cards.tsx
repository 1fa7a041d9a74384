/*
 * Lays out peek cards directly on the page, without a surface that opens them. The first example
 * draws one card for each sample record. The second starts from a single contact and varies it by
 * spreading it into new objects, so the shared record itself is not changed. One card there is
 * composed by hand from header, body and footer.
 */
import { Peek, PeekBody, PeekCard, PeekFooter, PeekHeader, PeekText } from '@quendal/design-system/peek'
import { Example } from '../../example'
import { BLOCK_RECORDS, SampleHost, tell, useContact } from '../../samples/peek-records'

export const title = 'Peek cards'

export default function PeekCards() {
  const contact = useContact()
  // Goes to the footer of the hand-built card only. The calls to tell run during rendering, and
  // what they return becomes the click handler.
  const decide = {
    yes: { label: 'Merge', onClick: tell('Merge') },
    no: { label: 'Dismiss', onClick: tell('Dismiss') },
    reviewHref: 'https://example.com/merge',
  }
  // The gallery's page is narrower than the window that a card limits itself to.
  const row = 'items-start gap-4 *:max-w-full!'
  // The loading card overrides the contact's subtitle and badge with undefined and marks its title
  // as pending, so these parts are missing although the rest of the record is there. The landscape
  // card replaces aside as a whole, with one section of two rows.
  return (
    <SampleHost>
      <Example title="Every block" className={row}>
        {BLOCK_RECORDS.map((record) => (
          <Peek key={record.id} record={record} height="content" />
        ))}
      </Example>
      <Example title="Sizes and states" note="Doors that do not fit go under More." className={row}>
        <Peek record={contact} size="xs" />
        <Peek record={{ ...contact, titlePending: true, subtitle: undefined, badge: undefined }} size="xs" loading />
        <PeekCard size="xs" height="content">
          <PeekHeader title="Merge two contacts?" subtitle="Same email address" />
          <PeekBody>
            <PeekText>Mara Lindqvist and M. Lindqvist look like one person.</PeekText>
          </PeekBody>
          <PeekFooter decide={decide} doors={[{ kind: 'chat', onClick: tell('Chat') }]} />
        </PeekCard>
        <Peek
          orientation="landscape"
          record={{
            ...contact,
            aside: [
              {
                section: 'Deals',
                rows: [
                  { text: '40 seats', tone: 'info' },
                  { text: 'Training day', tone: 'success' },
                ],
              },
            ],
          }}
        />
      </Example>
    </SampleHost>
  )
}

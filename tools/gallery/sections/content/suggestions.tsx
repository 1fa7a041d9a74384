/*
 * Shows suggestion cards on hover, in a tray and laid out in the open. They all come from one
 * local wrapper that fills in a complete sample card, and each use passes only what differs. The
 * actions call the shared sample work function, except in the hover card, where declining closes
 * the hover.
 */
import {
  AssistPeekCard,
  type AssistPeekCardProps,
  AssistPeekHover,
  AssistTray,
} from '@quendal/design-system/assist-cards'
import { Button } from '@quendal/design-system/control-button'
import { MailGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Suggestions'

/**
 * A single menu group with one entry. The same array serves the later menu, the stop-showing menu
 * and the tray's own menu, so an edit here shows in all three.
 */
const LATER = [{ items: [{ key: 'hour', label: 'In an hour', onSelect: work }] }]

/**
 * The incoming props are spread last, so they win over the defaults. An explicit null counts as
 * well: explainer={null} removes the sentence instead of falling back to it. The body text is the
 * exception, because children written between the tags take precedence over children that arrive
 * in a spread.
 */
const Assist = (props: Partial<AssistPeekCardProps>) => (
  <AssistPeekCard
    title="Pay the invoice today"
    icon={MailGlyph}
    subtitle="From your mail"
    why="It is due tomorrow, and the bank takes a day."
    evidence={{ label: 'Invoice 4711', href: '#invoice', snippet: 'Due on the 28th.', items: ['214 €', '30 days'] }}
    kindDoor={{ label: 'All invoices', href: '#invoices' }}
    explainer="Opens the payment, and sends nothing yet."
    primary={{ label: 'Open payment', onClick: work }}
    later={LATER}
    stopShowing={LATER}
    openHref="#assists"
    onNotNow={work}
    {...props}
  >
    Northwind waits for 214 €.
  </AssistPeekCard>
)

/**
 * The const assertion keeps 'fixed' as a literal type, which a layout prop of named choices needs
 * once the object is spread. In the last card the title follows this spread, though the order is
 * free there, as no title is set here.
 */
const FIXED = { layout: 'fixed', subject: 'invoice', certainty: 0.816, date: '27 Dec', details: '214 €' } as const

export default function Suggestions() {
  return (
    <>
      <Example title="On hover, and behind a reminder" className="min-h-16 justify-between">
        <AssistPeekHover label="Suggestion" side="right" align="start" trigger={<Button>1 suggestion</Button>}>
          {(close) => <Assist onNotNow={close} />}
        </AssistPeekHover>
        <AssistTray
          count={3}
          quickQuiet={{ label: 'Quiet for today', onQuiet: work }}
          menu={LATER}
          allAssists={<a href="#assists">All assists</a>}
        >
          <Assist />
          <Assist {...FIXED} />
        </AssistTray>
      </Example>
      <Example title="Cards" className="items-start gap-4">
        <Assist />
        <Assist explainer={null} closeAs="dismiss" />
        <Assist {...FIXED} />
        <Assist {...FIXED} decide={{ yes: { label: 'Pay' }, no: { label: 'No' } }} title={`Pay ${LONG_NAME}`} />
      </Example>
    </>
  )
}

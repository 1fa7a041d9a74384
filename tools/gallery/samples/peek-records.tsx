// The records that the sections of peek cards show.
import { Button } from '@quendal/design-system/control-button'
import type { PeekRecord } from '@quendal/design-system/peek'
import type { CopyControlsProps } from '@quendal/design-system/row-brivel-launcher'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import {
  BoxesGlyph,
  CircleCheckGlyph,
  FilePlusGlyph,
  InfoGlyph,
  PlayGlyph,
  TriangleAlertGlyph,
  WebhookGlyph,
} from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { type ReactNode, useImperativeHandle, useState } from 'react'
import { createPortal } from 'react-dom'

/**
 * Returns a handler and shows nothing yet, so tell('Edit') can stand in a record as plain data.
 * The message appears when the handler is called, and void drops the toast's result.
 */
export const tell = (what: string) => () => void toast.message(what)

/** The least that an app binds as its copy controls. */
function CopyControls({ data, controllerRef }: CopyControlsProps) {
  // Undefined until the controller mounts a palette. It holds the element to draw the button into
  // and, where there is one, the function that closes the palette.
  const [palette, setPalette] = useState<{ element: HTMLElement | null; close?(): void }>()
  // The owner of the ref calls mountPalette with an element to show the button there, and with
  // null to take it away. The empty list keeps one handle for the life of the component, which is
  // fine because setPalette never changes.
  useImperativeHandle(controllerRef, () => ({ mountPalette: (element, close) => setPalette({ element, close }) }), [])
  function copy() {
    // Data can be a function, which is called only now, so the copy holds the values of the moment
    // of the click. The copying is not awaited: the palette closes at once, whatever comes of it.
    void copyTextToClipboard(JSON.stringify(typeof data === 'function' ? data() : data, null, 2))
    palette?.close?.()
  }
  const row = (
    <Button variant="quiet" placement="row" onClick={copy}>
      Copy as JSON
    </Button>
  )
  // The button belongs to this component but is drawn inside the palette's element. Until there is
  // one, nothing is drawn.
  return palette?.element ? createPortal(row, palette.element) : null
}

/**
 * Kept outside the component so that the context value is the same object in each render and does
 * not make its readers draw again.
 */
const HOST = { CopyControls }

/**
 * Samples whose parts look up the copy controls in the table host have to be drawn inside this.
 */
export function SampleHost({ children }: { children: ReactNode }) {
  return <OrvekDataTableHost value={HOST}>{children}</OrvekDataTableHost>
}

/** A person whose star, stage and phone can be changed. A phone needs a digit. */
export function useContact(name = 'Mara Lindqvist'): PeekRecord {
  // The state starts from these values on each mount and is stored nowhere, so every caller of the
  // hook has a contact of its own. The name is not part of it and follows the argument.
  const [{ starred, stage, phone }, setState] = useState({ starred: true, stage: 'Proposal', phone: '+46 8 555 0142' })
  // Merges into the newest state and not into the one of the render. A phone that is saved 600 ms
  // later therefore keeps a stage that was chosen in the meantime.
  const change = (next: object) => setState((now) => ({ ...now, ...next }))
  async function savePhone(next: string | null) {
    // Both a refusal and a save are answered only after this wait, so an edit can be seen while it
    // is pending.
    await new Promise((resolve) => setTimeout(resolve, 600))
    // Answers with a text when it refuses and with undefined when it has saved, since change
    // returns nothing. "abc" is refused and the old phone stays; "555" is saved. Null and an empty
    // text skip the test for digits and clear the phone.
    return next && !/\d/.test(next) ? 'A phone number needs digits.' : change({ phone: next ?? '' })
  }
  // Built anew in each render from the state, so the values and the star's handler fit what is
  // shown.
  return {
    id: '7d1f0c52-8a3e-4b6f-9c21-5e0a4d7b9f13',
    kind: 'Contact',
    title: name,
    subtitle: 'Head of purchasing, Northwind',
    avatar: { initials: name },
    badge: { text: 'Client', tone: 'success' },
    favorite: { on: starred, onToggle: () => change({ starred: !starred }) },
    body: [
      { property: 'Email', value: 'mara@northwind.example', href: 'mailto:mara@northwind.example' },
      { property: 'Phone', value: phone, edit: { kind: 'text', onCommit: savePhone } },
      {
        property: 'Stage',
        value: stage,
        edit: { kind: 'choice', options: ['Lead', 'Proposal', 'Won'], onCommit: (next) => change({ stage: next }) },
      },
      { fact: 'Last call on Tuesday', meta: 'Asked for a quote for 40 seats', glyph: InfoGlyph },
    ],
    primary: { label: 'Write', onSelect: tell('Write') },
    doors: [
      { kind: 'chat', onClick: tell('Open in chat') },
      { kind: 'edit', onClick: tell('Edit') },
      { kind: 'duplicate', onClick: tell('Duplicate') },
    ],
    href: 'https://example.com/contacts/mara',
  }
}

/**
 * The label is also the id and the text of the toast, so the labels of one record's choices must
 * differ.
 */
const choice = (label: string, layout: string, color: string, dashed = false) => ({
  id: label,
  label,
  onSelect: tell(label),
  diagram: { layout, color, dashed },
})

/**
 * Each record brings out other blocks and states of the card, and its handlers only show toasts.
 * Some values are chosen to pass a limit: four tasks with a limit of 3, three items with a limit
 * of 2, and a title of 8 times 63, which is 504 characters without a space to break at. The
 * photo's address holds no real image, so it cannot load. Keep such values when editing, or the
 * case they show is gone.
 */
export const BLOCK_RECORDS: readonly PeekRecord[] = [
  {
    id: 'release',
    kind: 'Project',
    title: 'Spring release',
    subtitle: 'Two days late',
    subtitleTone: 'warning',
    glyph: BoxesGlyph,
    stepper: { index: 0, count: 3, onStep: tell('Step') },
    body: [
      {
        section: 'Summary',
        text: 'The new checkout goes to all shops once the last two payment tests pass. Support has read the notes, the translations are in, and the rollback was rehearsed on Monday.',
        clamp: 2,
        expandable: true,
        tags: ['Checkout', 'Payments', 'Q2'],
      },
      {
        section: 'Tasks',
        limit: 3,
        rows: [
          {
            text: 'Payment tests',
            detail: 'Jonas',
            tone: 'danger',
            status: { text: 'Failing', tone: 'danger' },
            doors: [{ kind: 'peek', onClick: tell('Peek') }],
          },
          {
            text: 'Release notes',
            tone: 'success',
            href: 'https://example.com/notes',
            status: { text: 'Done', tone: 'success' },
          },
          { text: 'Announce to shops', tone: 'neutral', onSelect: tell('Announce') },
          { text: 'Close the old checkout' },
        ],
      },
      { section: 'Risk', glyph: TriangleAlertGlyph, tone: 'warning', text: 'The bank freezes changes on Friday.' },
    ],
    primary: { label: 'Open', onSelect: tell('Open'), href: 'https://example.com/release' },
    doors: [
      {
        kind: 'action',
        id: 'run',
        label: 'Run',
        icon: PlayGlyph,
        menu: [
          {
            label: 'Run on',
            items: ['Staging', 'Production'].map((label) => ({ key: label, label, onSelect: tell(label) })),
          },
          { items: [{ key: 'stop', label: 'Stop all runs', tone: 'danger', onSelect: tell('Stop') }] },
        ],
      },
    ],
  },
  {
    id: 'c0ffee00-1111-4222-8333-444455556666',
    kind: 'Webhook',
    title: 'Order created',
    glyph: WebhookGlyph,
    showId: true,
    body: [{ section: 'Variable', token: '{{order.total}}' }],
    tabs: [
      {
        id: 'payload',
        label: 'Payload',
        blocks: [
          {
            section: '',
            code: { json: { order: 1042, total: 89.5, paid: true }, language: 'json', caption: 'order.created' },
          },
        ],
      },
      {
        id: 'steps',
        label: 'Steps',
        count: 2,
        blocks: [
          { section: '', numbered: true, rows: [{ text: 'Check the signature' }, { text: 'Write the invoice' }] },
        ],
      },
      {
        id: 'links',
        label: 'Links',
        blocks: [
          { section: 'Read on', links: [{ text: 'How webhooks are signed', href: 'https://example.com/signing' }] },
        ],
      },
    ],
    onSettings: tell('Settings'),
    doors: [{ kind: 'download', busy: true }],
  },
  {
    id: 'survey',
    kind: 'Form',
    title: 'Visitor survey',
    glyph: FilePlusGlyph,
    badge: { text: 'Draft', tone: 'violet' },
    copyData: false,
    body: [
      { section: 'How did you travel?', choices: { options: ['On foot', 'Bike', 'Bus', 'Train'], picked: ['Bike'] } },
      { section: 'Newsletter', toggle: { on: true } },
      { section: 'Your name', field: { placeholder: 'First and last name' } },
      { section: 'Ticket', field: { drop: true, placeholder: 'Drop a file' } },
      { property: 'Closes on', value: '', missing: 'No end date' },
    ],
  },
  {
    id: 'link',
    kind: 'Suggestion',
    title: 'Link these two tables?',
    callout: {
      title: 'They share a column',
      glyph: CircleCheckGlyph,
      text: 'Every order names a customer.',
      lines: [{ text: '1,204 of 1,204 rows match' }],
    },
    choices: [
      choice('Nest', 'under', '#7c5cf0'),
      choice('Refer', 'beside', '#1f9d6b'),
      choice('Suggest', 'beside', '#d9822b', true),
    ],
    body: [
      {
        section: 'What changes',
        items: ['Orders get a customer column', 'Customers list their orders', 'Nothing is deleted'],
        limit: 2,
      },
    ],
    actionsAt: 'top',
    primary: { label: 'See both', href: '#both' },
    onClose: tell('Close'),
  },
  {
    id: 'photo',
    kind: 'File',
    title: 'Storefront.jpg',
    failure: { what: 'its comments', message: 'The server did not answer.', onRetry: tell('Try again') },
    media: { alt: 'The shop from across the street', aspect: '16:9', src: 'data:image/png,missing' },
    doors: [{ kind: 'download', href: '#download' }],
  },
  {
    id: 'hostile',
    kind: 'Contact',
    title: 'Unbroken'.repeat(63),
    subtitle: 'ليلى عبد الرحمن',
    avatar: { initials: '👩🏽‍🚀' },
    badge: { text: 'A badge with a long text' },
    body: [
      { property: 'Roles', value: '', chips: ['Owner', 'Billing'] },
      { fact: 'Never signed in', muted: true },
    ],
    primary: { label: 'Invite', onSelect: tell('Invite') },
    onClose: tell('Close'),
  },
]
